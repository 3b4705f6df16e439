// What can be found in the world. Kinds have numbers, and so has each single thing.
#pragma once
#include <vector>

#include "tests/disc/areas/drawing.h"

enum kind : u8 {
    apple = 1,
    loaf,
    mushroom,
    odd_drink,
    herbs,
    knife = 7,
    rope_ladder,
    little_key,
    iron_bar,
    lucky_coin,
    lantern,
    old_letter,
    shell,
    pearl,
    whistle,
    golden_ball,
    silver_coin,
    gold_coin,
    hands = 255
};
constexpr int kinds = 122; // the game has texts for that many
constexpr int thing_pixels = 16;

// Its names, then its descriptions
std::vector<const char *> texts_of_things();
drawing thing(int kind);
