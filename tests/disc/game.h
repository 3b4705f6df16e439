// The game on discs of our own.
#pragma once
#include "tests/disc/test_disc.h"

const test_disc &game_programs(); // without anything that they play
test_disc game_disc();            // what a newcomer plays who has no disc yet
