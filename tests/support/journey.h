// Somebody plays the game that a newcomer finds, from its first picture to an ending. He meets the gardener, dives for the
// golden ball, and takes it back to the tower.
#pragma once
#include "tests/support/hand.h"

stages whole_journey();
void begin_in_the_valley(); // a new game, as far as the player can move
void meet_the_gardener();   // who walks to and fro in the next location, at the player's left

// Its parts, in this order
stages open_the_game(), cross_the_valley(), save_and_load(), fly_to_the_lake(), dive_for_the_ball(), fly_back(),
    bring_the_ball_back(), watch_the_last_film();

// What else there is on the way. The first picks the game up at its start, each other one where the last ends.
stages skip_the_opening(), watch_the_demonstration(), save_without_room(), lose_a_life(), see_the_credits();
stages fall_into_the_cave(); // from the meadow

inline stages joined(const std::vector<stages> &parts) {
    stages all;
    for (const stages &part : parts) all.insert(all.end(), part.begin(), part.end());
    return all;
}
