// Somebody plays the game that a newcomer finds, from its first picture to an ending. He meets the gardener, dives for the
// golden ball, and takes it back to the tower.
#pragma once
#include <vector>

#include "tests/support/hand.h"

using stages = std::vector<stage>;
stages whole_journey(); // until the last film begins

// Its parts, in this order
stages open_the_game(), cross_the_valley(), save_and_load(), fly_to_the_lake(), dive_for_the_ball(), fly_back(),
    bring_the_ball_back();

inline stages joined(const std::vector<stages> &parts) {
    stages all;
    for (const stages &part : parts) all.insert(all.end(), part.begin(), part.end());
    return all;
}
