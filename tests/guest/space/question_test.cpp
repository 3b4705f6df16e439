#include <gtest/gtest.h>

#include "guest/space/plays.h"
#include "tests/support/guest_run.h"

constexpr u32 answers_of_zones = space + 0x2F1C, draw_answers = space + 0x3486;
constexpr i32 asked = 17;

static void push_and_press() {
    if (!memory->hand.waiting) memory->hand.waiting = pushes_right | presses_1 << 4;
}

TEST(Question, IsAnsweredWhereThePlayerPresses) {
    stand_in(draw_answers, "");
    stand_in(wait_for_release, "");
    stand_in(wait_frames, "");
    stand_in(play_effect, "");
    stand_in<push_and_press>(poll_pointer);
    for (const i32 answer : {0, 1}) {
        const guest_run run = run_guest(ask_question.address, [=] {
            store<u8>(data_area + 0x2827, asked);
            encounter = asked;
            memory = pointer<flight_memory>(scratch);
            constexpr i32 behind_table = 12, size_of_code = 6;
            for (i32 zone = 0; zone < 6; zone++)
                store<u16>(answers_of_zones + 2 * zone, behind_table + size_of_code * (zone == 2 ? answer : !answer));
        });
        EXPECT_EQ(run.cpu.d[0], answer);
    }
}
