// A line of text at the bottom left of what can be seen of the picture, for two and a half seconds.
#pragma once
#include "frontend/layout.h"
#include "runtime/machine/cpu.h"

[[gnu::format(printf, 1, 2)]] void host_osd_message(const char *format, ...);
void host_osd_draw(u32 *picture, int width, int height, const pixel_rectangle &seen); // on each that is presented
