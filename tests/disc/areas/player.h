// The player's figure, in whatever it can do.
#pragma once
#include "tests/disc/areas/person.h"

constexpr int player_images = 77;
drawing image_of_player(int number);
