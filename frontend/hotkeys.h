// What the hotkeys do, between two fields; each tells the player in a message on the picture.
#pragma once
#include "runtime/machine/cpu.h"

void host_hotkeys();

[[gnu::format(printf, 1, 2)]] void host_osd_message(const char *format, ...);
inline int osd_frames; // pictures on which the message is still to be drawn
void host_osd_draw(u32 *picture, int width, int height);
