#include <gtest/gtest.h>

#include "guest/library/devices.h"
#include "guest/space/picture.h"
#include "runtime/drivers/video_state.h"
#include "tests/support/guest_run.h"
#include "tests/support/space_display.h"

TEST(FlightDisplay, ForgetsTheRegionsOfTheAreas) {
    run_guest(wait_frames.address, [] {
        start_space_display();
        for (const i32 n : {0, 1, 2}) video.regs.regions[n] = region(n, set_flag_and_weigh, 100 * n, 0) & 0xFFFFFF;
        set_up_display();
        cpu.d[0] = 2;
    });
    for (const u32 word : video.regs.regions) EXPECT_EQ(word >> 20 & 15, no_effect) << "it would weigh plane B";
}
