#include "tests/disc/main_game/module.h"

static const main_game_share world([](game_module &game) {
    game.code.text(0x7028, "line_event");
    game.point_to_code(0x423A, {game.add_text("shared_game_block")});

    // Where the figure stands first, in each area
    constexpr u32 up_on_the_left = 0x793E, up_in_the_middle = 0x7950, in_the_middle = 0x795C, at_the_foot = 0x7968,
                  in_water = 0x7974, low_in_the_middle = 0x798C;
    game.code.jump_table(0x7930, {low_in_the_middle, up_on_the_left, in_the_middle, at_the_foot, up_in_the_middle,
                                  in_water, at_the_foot});

    game.code.text(0x8222, "Stand before somebody first.");
    game.code.text(0x8243, "They keep their mouths shut.");
    game.code.text(0x8261, "They look at your hands, and turn away.");
    game.code.text(0x8E42, "They do not want it.");
    game.code.text(0x8E83, "You get %s.");
    game.code.text(0x8E90, "Hands up!");
    game.code.text(0x8E9A, "You have had %s already.");
    game.code.text(0x9176, "That makes %d points.");
    game.code.text(0xEE5C, "It was too much for you. You fall asleep.");
});
