#include "frontend/runahead.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <map>

#include "frontend/main_loop.h"
#include "frontend/settings.h"
#include "runtime/machine/host.h"
#include "tests/support/recorded_run.h"
#include "tests/disc/test_pictures.h"

static void start(int runahead, bool interpolation) {
    start_walk();
    hd_settings.runahead = runahead;
    hd_settings.interpolation = interpolation;
    hd_settings.upscaler = 0;
    hd_reset_key_frames();
    hd_real_fields = 0;
}

// What the player sees in a number of turns.
static std::vector<picture> shown(int turns, int button1_from = 1000, bool button2 = false) {
    std::vector<picture> pictures;
    for (int i = 0; i < turns; i++) {
        host_pointer_input = {0, 0, i >= button1_from, button2};
        hd_runahead_field();
        pictures.emplace_back(std::begin(present_buffer), std::end(present_buffer));
    }
    return pictures;
}

TEST(RunAhead, ChangesNothingButWhatIsShown) {
    constexpr int turns = 150;
    start(0, false);
    const recorded_run plain = record([] { walk_about(turns); });
    const std::pair<int, bool> settings[] = {
        {2, false},
        {0, true },
        {4, true },
    };
    for (const auto &[runahead, interpolation] : settings) {
        SCOPED_TRACE(std::to_string(runahead) + (interpolation ? " with interpolation" : ""));
        start(runahead, interpolation);
        const recorded_run ahead = record([] { walk_about(turns); }, [] { ASSERT_EQ(hd_runahead_field(), 1); });
        expect_same_end(plain, ahead);
    }
}

TEST(RunAhead, ShowsTheEffectOfInputEarlier) {
    std::vector<picture> unpressed[2], pressed[2];
    for (const int runahead : {0, 3}) {
        start(runahead, false);
        unpressed[runahead > 0] = shown(30);
        start(runahead, false);
        pressed[runahead > 0] = shown(30, 7);
    }
    EXPECT_TRUE(std::equal(unpressed[1].begin(), unpressed[1].end() - 3, unpressed[0].begin() + 3));
    const auto reaction = [&](int i) {
        return std::ranges::mismatch(unpressed[i], pressed[i]).in1 - unpressed[i].begin();
    };
    EXPECT_EQ(reaction(1), reaction(0) - 3);
}

// The figure goes 4 pixels, which are 8 in the picture, every 4 fields, or every 12: farther than one turn looks ahead.
TEST(RunAhead, FillsHeldPicturesWithOnesBetween) {
    const auto figure_at = [](const picture &p) {
        const auto row = p.begin() + 100 * frame_width;
        return std::find_if(row, row + frame_width, [](u32 pixel) { return (pixel >> 16) > 0xA0; }) - row;
    };
    const struct {
        bool interpolation, slow;
        int fewest_short_steps, most_long_steps;
    } cases[] = {
        {false, false, 0,  9},
        {true,  false, 30, 1}, // after the step at which it writes a file, which cannot be foreseen
        {true,  true,  16, 0},
    };
    for (const auto &[interpolation, slow, fewest_short_steps, most_long_steps] : cases) {
        SCOPED_TRACE(slow ? "slow" : "fast");
        start(1, interpolation);
        const std::vector<picture> pictures = shown(slow ? 70 : 40, 1000, slow);
        std::map<long, int> steps;
        for (std::size_t i = slow ? 17 : 5; i < pictures.size(); i++)
            steps[figure_at(pictures[i]) - figure_at(pictures[i - 1])]++;
        EXPECT_GE(steps[2], fewest_short_steps);
        EXPECT_LE(steps[8], most_long_steps);
    }
}
