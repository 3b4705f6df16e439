// The whole game, as somebody plays it who has no disc yet.
#include <gtest/gtest.h>

#include "guest/abi/global.h"
#include "guest/launcher/shared.h"
#include "tests/disc/areas/backdrop.h"
#include "tests/disc/flight/pictures.h"
#include "tests/disc/test_sounds.h"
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

// Pauses of some milliseconds amid a loud sound
static int count_dropouts(const std::vector<stereo_frame> &sound) {
    constexpr int shortest = 40, longest = 500, around = 60, loud = 3000; // frames, and the height of a wave
    const auto is_silent = [](const stereo_frame &frame) { return frame.left == 0; };
    const auto has_loud = [](auto from, auto to) {
        return std::any_of(from, to, [](const stereo_frame &frame) { return std::abs(frame.left) > loud; });
    };
    int count = 0;
    for (auto from = sound.begin() + around, to = from; sound.end() - to > around;) {
        from = std::find_if(to, sound.end() - around, is_silent);
        to = std::find_if_not(from, sound.end() - around, is_silent);
        const bool is_pause = to - from >= shortest && to - from <= longest;
        count += is_pause && has_loud(from - around, from) && has_loud(to, to + around);
    }
    return count;
}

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

    EXPECT_EQ(count_dropouts(read_wav(saves_dir + "/sound.wav")), 0);
    const double seconds = static_cast<double>(run.files.at("sound.wav").size()) / (44100 * 4);
    EXPECT_NEAR(seconds, static_cast<double>(run.hand.size()) / 60, 1) << "pictures were lost, or sound";

    const auto press_on = [] {
        play_until(
            "A press ends the credits, and the program", button, [] { return false; }, 5000);
    };
    EXPECT_EXIT(press_on(), testing::ExitedWithCode(0), "");
}
