#include "frontend/hotkeys.h"

void host_hotkeys() {}
void host_osd_message(const char *, ...) {}
void host_osd_draw(u32 *, int, int) {}
