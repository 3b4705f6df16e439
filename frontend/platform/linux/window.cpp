// This host shows no window.
#include "frontend/platform/window.h"

bool platform_open_window(int, int) { return false; }
void platform_pump_events() {}
void platform_set_title(const char *) {}
void platform_set_fullscreen(bool) {}
