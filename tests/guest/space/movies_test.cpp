#include <gtest/gtest.h>

#include "guest/space/plays.h"
#include "tests/support/guest_run.h"
#include "tests/support/space_display.h"

constexpr u32 blend = inside(play_movie, 1);

static i64 time_to_blend(u32 bytes_of_next) {
    return run_guest(blend,
                     [=] {
                         start_space_display();
                         memory->pair[1].byte_count = bytes_of_next;
                         cpu.d[0] = plane_b;
                         cpu.d[1] = 4;
                     })
        .cpu.guest_clock;
}

TEST(FlightMovies, BlendTheirPicturesUntilTheNextComes) {
    constexpr i64 second = guest_clock_rate;
    EXPECT_NEAR(time_to_blend(2000), second, second / 20);
    EXPECT_LT(time_to_blend(92000), second / 60);
}
