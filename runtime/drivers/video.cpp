#include "runtime/drivers/video.h"

#include "runtime/machine/devices.h"
#include "runtime/machine/os9.h"

void video_init() {}
int video_getstat(u32) { return os9_unknown_service; }
int video_setstat(u32) { return os9_unknown_service; }
void video_field() {}
void video_state_io(save_stream &) {}
void video_dump_state() {}
u32 video_clut_rgb(int) { return 0; }
