#include "frontend/screen.h"

void host_window_init() {}
void host_update_title() {}
void host_toggle_fullscreen() {}
void host_show(const u32 *, int, int) {}
