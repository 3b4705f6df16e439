// What is to be heard: short sounds that the area brings along, and clips that play from the disc.
#pragma once
#include "tests/disc/test_disc.h"

std::vector<u8> sound_effects(); // one after the other
std::vector<i64> groups_of_effects();

// A file of clips has 16 of them side by side, each in a channel of its own. The game has more numbers for them.
constexpr int clips_in_file = 16;
constexpr int clip_channel(int number) { return (11 * number + 5) % clips_in_file; }

constexpr int chapters = 4;
constexpr int chapter_sector(int chapter) { return (chapters - chapter) * 6 * clips_in_file; }

void add_clips(test_disc &disc);
void add_film(test_disc &disc, const std::string &name);
