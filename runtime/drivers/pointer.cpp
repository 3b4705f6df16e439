#include "runtime/drivers/video.h"
#include "runtime/machine/devices.h"
#include "runtime/machine/os9.h"

int ptr_getstat(u32) { return os9_unknown_service; }
int ptr_setstat(u32) { return os9_unknown_service; }
void video_draw_cursor(u32 *, const cursor_overlay &) {}
