// What the player sees, beside the picture that was put on the disc. Their colours differ a little, since the disc's coding
// loses some.
#pragma once
#include <cstdlib>

#include "runtime/drivers/video.h"
#include "tests/disc/test_pictures.h"
#include "tests/support/hand.h"

// Of a colour component, on average, where nothing else is shown
inline double difference(const picture &wanted, int first_row = 0, int end_row = frame_height) {
    i64 sum = 0;
    for (int i = first_row * frame_width; i < end_row * frame_width; i++)
        for (const int colour : {0, 1, 2})
            sum += std::abs(component(frame_buffer[i], colour) - component(wanted[i], colour));
    return static_cast<double>(sum) / (3 * (end_row - first_row) * frame_width);
}

// The same while no pictures are drawn: this one is.
inline double distance_to(const picture &wanted, int first_row, int end_row) {
    skip_render = false;
    run_field(nothing);
    skip_render = true;
    return difference(wanted, first_row, end_row);
}
