#include <gtest/gtest.h>

#include "guest/space/plays.h"
#include "tests/support/guest_run.h"

constexpr u32 answers_of_zones = space + 0x2F1C, draw_answers = space + 0x3486;
constexpr i32 asked = 17;

static u32 deeds; // of the player's hand, as it keeps them
static void push_and_press() {
    if (!memory->hand.waiting) memory->hand.waiting = deeds;
}

// Only one of the six zones stands for this answer, and all pushes begin in the first.
static i32 answer_to(i32 answer, i32 its_zone) {
    const guest_run run = run_guest(ask_question.address, [=] {
        store<u8>(data_area + 0x2827, asked);
        encounter = asked;
        memory = pointer<flight_memory>(scratch);
        constexpr i32 behind_table = 12, size_of_code = 6;
        for (i32 zone = 0; zone < 6; zone++)
            store<u16>(answers_of_zones + 2 * zone,
                       behind_table + size_of_code * (zone == its_zone ? answer : !answer));
    });
    return run.cpu.d[0];
}

TEST(Question, IsAnsweredWhereThePlayerPresses) {
    stand_in(draw_answers, "");
    stand_in(wait_for_release, "");
    stand_in(wait_frames, "");
    stand_in(play_effect, "");
    stand_in<push_and_press>(poll_pointer);
    for (const i32 answer : {0, 1}) {
        deeds = pushes_right | presses_1 << 4;
        EXPECT_EQ(answer_to(answer, 2), answer);
        deeds = pushes_right | pushes_down << 4 | presses_1 << 8;
        EXPECT_EQ(answer_to(answer, 5), answer);
        deeds = pushes_down | pushes_right << 4 | presses_1 << 8;
        EXPECT_EQ(answer_to(answer, 4), answer);
    }
}
