#include "frontend/runahead.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "frontend/main_loop.h"
#include "frontend/settings.h"
#include "runtime/machine/host.h"
#include "tests/disc/test_pictures.h"
#include "tests/support/journey.h"
#include "tests/support/recorded_run.h"

static void prepare(int runahead, bool interpolation) {
    skip_render = false;
    hd_settings.runahead = runahead;
    hd_settings.interpolation = interpolation;
    hd_settings.upscaler = 0;
    hd_reset_key_frames();
    hd_real_fields = 0;
}

static void start(int runahead, bool interpolation) {
    begin_in_the_valley();
    prepare(runahead, interpolation);
}

// What the player sees in a number of turns, while he does nothing or, after some time, this.
static std::vector<picture> shown(int turns, pointer_input hand = nothing, int rest = 0) {
    std::vector<picture> pictures;
    for (int i = 0; i < turns; i++) {
        host_pointer_input = i < rest ? nothing : hand;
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
        pressed[runahead > 0] = shown(30, button, 7);
    }
    EXPECT_TRUE(std::equal(unpressed[1].begin(), unpressed[1].end() - 3, unpressed[0].begin() + 3));
    const auto reaction = [&](int i) {
        return std::ranges::mismatch(unpressed[i], pressed[i]).in1 - unpressed[i].begin();
    };
    EXPECT_EQ(reaction(1), reaction(0) - 3);
}

// Where the figure goes, its picture changes. This is as far to the right as it does; 0 when it was held.
static int edge_of_change(const picture &before, const picture &now) {
    constexpr int first_row = 14, end_row = 174;
    int edge = 0;
    for (int i = first_row * frame_width; i < end_row * frame_width; i++)
        if (now[i] != before[i]) edge = std::max(edge, i % frame_width);
    return edge;
}

// The figure walks to the right. It is drawn anew every 6 fields, or every 11 when the hand is slow: farther than one turn
// looks ahead.
TEST(RunAhead, FillsHeldPicturesWithOnesBetween) {
    constexpr int turns = 80, at_first = 12;
    const struct {
        bool interpolation;
        i32 speed;
        int fewest_steps, most_steps, longest_step;
    } cases[] = {
        {false, 6, 10, 13, 26},
        {true,  6, 66, 68, 12},
        {true,  2, 50, 68, 12},
    };
    for (const auto &[interpolation, speed, fewest_steps, most_steps, longest_step] : cases) {
        SCOPED_TRACE("speed " + std::to_string(speed) + (interpolation ? " with interpolation" : ""));
        start(1, interpolation);
        const std::vector<picture> pictures = shown(turns, {speed, 0, 0, 0});
        int steps = 0, longest = 0, before = 0;
        for (int i = at_first; i < turns; i++) {
            const int edge = edge_of_change(pictures[i - 1], pictures[i]);
            if (!edge) continue;
            if (steps++) longest = std::max(longest, edge - before);
            before = edge;
        }
        EXPECT_GE(steps, fewest_steps);
        EXPECT_LE(steps, most_steps);
        EXPECT_LE(longest, longest_step);
    }
}

// The game draws them in turn. In between both go on, though each stands still for three of its pictures, or more.
TEST(RunAhead, KeepsThePlayerMovingWhileSomebodyElseWalks) {
    constexpr int turns = 100, at_first = 12, farthest_of_gardener = 240;
    begin_in_the_valley();
    meet_the_gardener();
    prepare(1, true);
    const std::vector<picture> pictures = shown(turns, to_right);
    int still = 0, longest = 0;
    for (int i = at_first; i < turns; i++) {
        const bool moves = edge_of_change(pictures[i - 1], pictures[i]) > farthest_of_gardener;
        still = moves ? 0 : still + 1;
        longest = std::max(longest, still);
    }
    EXPECT_LE(longest, 2);
}
