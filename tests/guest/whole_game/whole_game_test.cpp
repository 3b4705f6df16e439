// The whole game, as somebody plays it who has no disc yet.
#include <gtest/gtest.h>

#include "guest/abi/global.h"
#include "guest/launcher/shared.h"
#include "tests/disc/areas/backdrop.h"
#include "tests/disc/flight/pictures.h"
#include "tests/support/fresh_machine.h"
#include "tests/support/journey.h"
#include "tests/support/recorded_run.h"
#include "tests/support/seen_picture.h"

// The frame around the play field says where the player is.
static bool is_in_hall() {
    constexpr int number = 28, first_row = 180, last_row = 236;
    static const location &hall = *std::ranges::find(valley.locations, number, &location::number);
    static const picture around = backdrop(valley, hall);
    return distance_to(around, first_row, last_row) < 7;
}
static bool is_thanked() {
    static const picture last_film = valley_with_ball(thanks);
    return distance_to(last_film, 0, frame_height) < 7;
}

constexpr global<pointer<shared_game_block>, 0x12A> shared; // the flight's
static bool has_happened(u32 n) { return shared->record.story[(n - 1) / 8] & 0x80 >> (n - 1) % 8; }

TEST(WholeGame, LeadsFromItsFirstPictureToAnEnding) {
    fresh_machine_with_game();
    main_loop_active = skip_render = true;
    const recorded_run run = record([] {
        play(joined({open_the_game(), cross_the_valley(), save_and_load(), fly_to_the_lake(), dive_for_the_ball(),
                     fly_back()}));
        play_until("He stands where he left the valley", nothing, is_in_hall);
        play(bring_the_ball_back());
        play_until("The valley thanks him", nothing, is_thanked);
    });

    constexpr u32 game_is_won = 48, rubble_is_gone = 93;
    for (const u32 n : {u32{ball_is_back}, game_is_won, rubble_is_gone}) EXPECT_TRUE(has_happened(n)) << n;
    EXPECT_EQ(shared->record.lives, 9);
    EXPECT_EQ(shared->record.points, 2000);
    EXPECT_EQ(shared->record.area_number, valley.number);

    const double seconds = static_cast<double>(run.files.at("sound.wav").size()) / (44100 * 4);
    EXPECT_NEAR(seconds, static_cast<double>(run.hand.size()) / 60, 1) << "pictures were lost, or sound";

    const auto press_on = [] {
        play_until(
            "A press ends the credits, and the program", button, [] { return false; }, 5000);
    };
    EXPECT_EXIT(press_on(), testing::ExitedWithCode(0), "");
}
