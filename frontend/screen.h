// The player's screen: the window, its title, and how a picture gets into it.
#pragma once
#include <optional>
#include <string>

#include "frontend/layout.h"
#include "runtime/machine/cpu.h"

inline int asked_width, asked_height;        // --size: the inside of the window; 0 for what suits the screen
inline std::optional<bool> asked_fullscreen; // --fullscreen, --windowed
inline bool gdi_only;                        // --gdi

void host_window_init(); // without a window the program runs on unseen
void host_toggle_fullscreen();
void host_update_title();
std::string host_title(bool direct3d);
pixel_rectangle host_seen_part(int width, int height); // of a picture of that size
void host_show(const u32 *picture, int width, int height);
bool host_direct3d_is_too_slow(double begun, double done); // with a picture, in seconds
