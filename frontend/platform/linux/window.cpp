// This host shows no window and has no pads.
#include "frontend/platform/window.h"

int platform_screen_height() { return 0; }
bool platform_open_window(const char *, window_size) { return false; }
// With no window nobody can see a picture, and 0 x 0 is how that is told.
window_size platform_window_size() { return {}; }
void platform_set_title(const char *) {}
void platform_set_fullscreen(bool) {}
void platform_pump_events() {}
// The pad's state is left unwritten, so a caller has to look at the result first.
bool platform_read_pad(pad_state &) { return false; }
bool platform_start_direct3d() { return false; }
bool platform_show_by_direct3d(const u32 *, int, int, const picture_layout &, int) { return false; }
void platform_show_by_gdi(const u32 *, int, int, const pixel_rectangle &) {}
void platform_change_to_gdi(const u32 *, int, int, const pixel_rectangle &) {}
