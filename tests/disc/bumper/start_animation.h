// The stream that the game's start-up animation plays: a sun that rises, with a melody, then balls under a moon.
#pragma once
#include "guest/bumper/bumper.h"
#include "tests/disc/test_disc.h"

std::vector<disc_sector> start_animation(const bumper_edition &edition = ntsc_edition);
void add_start_animation(test_disc &disc); // for both televisions
