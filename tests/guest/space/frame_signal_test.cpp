#include <gtest/gtest.h>

#include "guest/space/plays.h"
#include "tests/support/guest_run.h"
#include "tests/support/space_display.h"

static guest_run after_frames(u32 frames) {
    return run_guest(wait_frames.address, [=] {
        start_space_display();
        idle_frames = 35998;
        brightness = full_weight;
        frame_has_ended = 7;
        cpu.d[0] = frames;
    });
}

TEST(FrameSignal, IsWhatWaitsCount) {
    const guest_run none = after_frames(0), three = after_frames(3);
    EXPECT_LT(none.cpu.guest_clock, 200) << "no frames take no time";
    EXPECT_EQ(none.at<i32>(data_area + 0x13A8), 7);
    EXPECT_EQ(three.cpu.guest_clock / 5916, 3) << "three frames end with the third signal";
    EXPECT_EQ(three.at<i32>(data_area + 0x2130), full_weight - 4) << "after ten minutes the picture darkens";
}

TEST(FrameSignal, TurnsTheDiscsSignalsIntoFlags) {
    const struct {
        i32 signal;
        u16 status;
        i16 play_signal, play_end, triggers, failed;
    } signals[] = {
        {400, 0x0110, 1, 1, 1, 0}, // the play has finished, with a trigger
        {400, 0x8000, 1, 1, 0, 1}, // it has failed
        {400, 0x0080, 1, 1, 0, 0}, // the end of the file
        {400, 0x0001, 1, 0, 0, 0}, // the end of a record
        {3,   0,      0, 1, 0, 0}, // it was stopped
        {500, 0x8110, 0, 0, 0, 0}, // not the disc's signal
    };
    for (const auto &s : signals) {
        const guest_run run = run_guest(on_signal.address, [&] {
            memory = pointer<flight_memory>(scratch);
            store<u16>(scratch, s.status);
            cpu.d[0] = s.signal;
        });
        SCOPED_TRACE(testing::Message() << "signal " << s.signal << ", status " << std::hex << s.status);
        EXPECT_EQ(run.cpu.d[0], 0u);
        EXPECT_EQ(run.at<i16>(data_area + 0x12EA), s.play_signal);
        EXPECT_EQ(run.at<i16>(data_area + 0x12EC), s.play_end);
        EXPECT_EQ(run.at<i16>(data_area + 0x12E4), s.triggers);
        EXPECT_EQ(run.at<i32>(data_area + 0x2128), s.failed);
    }
}
