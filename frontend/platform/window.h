// The window: where pictures go, and where keys and pads come from. It reports keys to frontend/input.h and shows what it
// is told to.
#pragma once
#include "frontend/layout.h"
#include "runtime/machine/cpu.h"

struct pad_state;

int platform_screen_height();
bool platform_open_window(const char *title, window_size size); // the size is that of its inside
window_size platform_window_size();                             // 0 x 0 while nobody could see a picture
void platform_set_title(const char *title);
void platform_set_fullscreen(bool fullscreen);

void platform_pump_events();
bool platform_read_pad(pad_state &pad); // the first of the pads; false when there is none

// Two ways to show a picture. The first can fail at any time.
bool platform_start_direct3d();
bool platform_show_by_direct3d(const u32 *picture, int width, int height, const picture_layout &layout, int filter);
void platform_show_by_gdi(const u32 *picture, int width, int height, const pixel_rectangle &place);
void platform_change_to_gdi(const u32 *picture, int width, int height, const pixel_rectangle &place); // for good
