// What the player sees, beside the picture that was put on the disc. Their colours differ a little, since the disc's coding
// loses some.
#pragma once
#include <cstdlib>

#include "runtime/drivers/video.h"
#include "tests/disc/test_pictures.h"
#include "tests/support/hand.h"

// In the rows where nothing else is shown: the sum of the colours' differences, on average
inline int distance_to(const picture &wanted, int first_row, int last_row) {
    skip_render = false;
    run_field(nothing);
    skip_render = true;
    i64 sum = 0;
    for (int i = first_row * frame_width; i < last_row * frame_width; i++)
        for (const int colour : {0, 1, 2})
            sum +=
                std::abs(component(frame_buffer[i], colour) - component(wanted[static_cast<std::size_t>(i)], colour));
    return static_cast<int>(sum / ((last_row - first_row) * frame_width));
}
