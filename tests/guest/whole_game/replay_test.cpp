// A player saves wherever he likes, and what he loads goes on as if nothing had happened. Nor does the game notice that the
// HD edition looks into its future. Here somebody plays, and then the same hand plays again while the machine is disturbed.
#include <gtest/gtest.h>

#include <utility>

#include "frontend/runahead.h"
#include "frontend/save_state.h"
#include "frontend/settings.h"
#include "runtime/machine/log.h"
#include "tests/support/fresh_machine.h"
#include "tests/support/journey.h"
#include "tests/support/recorded_run.h"
#include "tests/support/whole_file.h"

// In fields. No picture is taken while the machine looks ahead.
constexpr int from_picture_to_picture = 32, from_save_to_save = 61, from_look_to_look = 6 * from_picture_to_picture;

static void run_in_peace() {
    skip_render = hd_real_fields++ % from_picture_to_picture != 0;
    host_run_field();
}

// The player saves, loads what he saved the last time, plays on there, and comes back. So all that the machine holds has
// been overwritten, and the game's functions have been at work elsewhere.
static save_stream here, elsewhere;
static void visit_last_save() {
    ASSERT_EQ(save_snapshot_mem(here), 0);
    if (!elsewhere.data.empty()) {
        runahead_shadow = skip_render = true; // what he does there leaves no traces outside of the machine
        ASSERT_EQ(save_restore_mem(elsewhere), 0);
        for (int i = 0; i < 3; i++) host_run_field();
        runahead_shadow = false;
        ASSERT_EQ(save_restore_mem(here), 0);
    }
    std::swap(here, elsewhere);
}
static void run_with_saves() {
    if (hd_real_fields % from_save_to_save == 0) visit_last_save();
    run_in_peace();
}

// Several turns in a row, for a look ahead can take more than one.
static void run_with_looks() {
    const i64 turn = hd_real_fields % from_look_to_look;
    if (turn < 1 || turn > 5) return run_in_peace();
    if (turn == 1) hd_reset_key_frames();
    hd_runahead_field();
    skip_render = true; // what it has drawn is still to come
}

static void play_thrice(const stages &way, std::size_t taken_nvram = 0) {
    hd_settings = {.runahead = 2, .interpolation = true, .upscaler = 0};
    const auto begin = [=] {
        fresh_machine_with_game();
        write_file(saves_dir + "/nvr_data", bytes(taken_nvram));
        main_loop_active = true;
        hd_real_fields = 0;
        elsewhere = {};
    };
    begin();
    const recorded_run run = record([&] { play(way); }, run_in_peace);
    for (const auto &[what, run_it] : {
             std::pair{"saves",       &run_with_saves},
             {"looks ahead", &run_with_looks}
    }) {
        SCOPED_TRACE(what);
        begin();
        const auto play_again = [&] {
            for (const pointer_input &hand : run.hand) run_field(hand);
        };
        const recorded_run again = record(play_again, run_it);
        EXPECT_TRUE(again.pictures == run.pictures);
        expect_same_end(run, again);
    }
}

TEST(WholeGame, GoesOnWhateverTheMachineDoesBetweenFields) { play_thrice(whole_journey()); }

TEST(WholeGame, DoesSoOffTheStraightWayToo) {
    play_thrice(
        joined({skip_the_opening(), watch_the_demonstration(), save_without_room(), lose_a_life(), see_the_credits()}),
        7700);
}
