// What the main game needs to start: names of what it links and opens, and where its figure stands first in each area.
#include "tests/disc/main_game/module.h"

static const main_game_share start([](game_module &game) {
    game.code.text(0x7028, "line_event");
    constexpr u32 free_place = 0x1DF80;
    game.code.text(free_place, "shared_game_block");
    game.point_to_code(0x423A, {free_place});

    constexpr u32 up_on_the_left = 0x793E, up_in_the_middle = 0x7950, in_the_middle = 0x795C, at_the_foot = 0x7968,
                  in_water = 0x7974, low_in_the_middle = 0x798C;
    game.code.jump_table(
        0x7930, {at_the_foot, low_in_the_middle, in_water, up_on_the_left, in_the_middle, in_water, up_in_the_middle});
});
