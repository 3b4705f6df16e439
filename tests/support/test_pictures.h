// Pictures of 768 x 240 pixels in the manner of those that the machine shows, to try on what works on pictures.
#pragma once
#include <vector>

#include "runtime/machine/cpu.h"

using picture = std::vector<u32>; // 0x00RRGGBB, the top row first

picture photograph(int moment = 0);   // three lit balls on a chequered floor, in fine shades; they move
picture line_drawing(int moment = 0); // black curves and flat colours, every pixel twice; the figure walks
