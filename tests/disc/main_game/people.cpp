#include "tests/disc/main_game/module.h"

static const main_game_share people([](game_module &game) {
    // How far each manner of fighting reaches, and whether a blow at the right moment ends it
    game.code.jump_table(0x4268, {0x4288, 0x42E0, 0x4274, 0x42C0, 0x4304, 0x429E});

    // Whose story is over, by the area
    game.code.jump_table(0x5EA8, {0x5EB6, 0x5EFE, 0x60CC, 0x617C, 0x6190, 0x6340, 0x61E4});

    game.code.text(0x53A0, "Your poker breaks!");
    game.code.text(0x572A, "That does not hurt.");
    game.code.text(0x5982, "You have won.");
});
