// The window: where pictures go, and where keys and pads come from. It reports to frontend/input.h.
#pragma once
#include "runtime/machine/cpu.h"

bool platform_open_window(int width, int height); // 0, 0: as large as suits the screen
void platform_pump_events();
void platform_set_title(const char *title);
void platform_set_fullscreen(bool fullscreen);
