// Pictures of 768 x 240 pixels in the manner of those that the machine shows, to try on what works on pictures.
#pragma once
#include <vector>

#include "runtime/machine/cpu.h"

using picture = std::vector<u32>; // 0x00RRGGBB, the top row first

constexpr int component(u32 colour, int index) { return colour >> 8 * index & 255; } // blue, green, red

picture photograph(int moment = 0);   // three lit balls on a chequered floor, in fine shades; they move
picture line_drawing(int moment = 0); // black curves and flat colours, every pixel twice; the figure walks

// Writes in strokes: capitals, digits, and . , : of the signs; places and sizes are in lines, colours those of the letters' upper and lower
// ends. What has the key colour stays so, without blends: display programs can make it transparent.
constexpr u32 key = 0xFF00FF;
void write(picture &to, const char *text, double left, double top, double size, u32 upper, u32 lower);
