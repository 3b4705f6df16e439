#include "tests/disc/areas/sounds.h"
#include "tests/disc/main_game/module.h"

static const main_game_share disc([](game_module &game) {
    game.code.text(0x9842, "advice");
    game.code.text(0x984B, "noises");
    game.code.text(0x9856, "comments");
    game.code.text(0xA1E4, "chapters");
    game.code.text(0x105B0, "font");
    game.code.text(0x128B4, "The disc cannot be read.");

    // Two of the seven areas are on this disc. Each has a file of its own and one with its films.
    constexpr const char *names[][2] = {
        {"town",     "town_film"    },
        {"cellar",   "cellar_film"  },
        {"valley",   "valley_film"  },
        {"tower",    "tower_film"   },
        {"moor",     "moor_film"    },
        {"lake",     "lake_film"    },
        {"mountain", "mountain_film"}
    };
    constexpr u32 places[][2] = {
        {0x10C86, 0x10C90},
        {0x10C9C, 0x10CA6},
        {0x10CB2, 0x10CBD},
        {0x10CCA, 0x10CD5},
        {0x10CE2, 0x10CEA},
        {0x10CF4, 0x10CFD},
        {0x10D08, 0x10D14},
    };
    for (int i = 0; i < 7; i++)
        for (int file : {0, 1}) game.code.text(places[i][file], names[i][file]);
    numbers areas;
    for (const int number : {2, 0, 5, 3, 1, 4, 6}) areas.push_back(0x10D56 + 14 + 28 * number);
    game.code.jump_table(0x10D56, areas);

    const auto clips = [&](u32 table, int count) {
        for (int i = 1; i <= count; i++) game.data.longs(table + 8 * static_cast<u32>(i), {0, clip_channel(i)});
    };
    clips(0x45E2, 58);
    clips(0x4282, 108);
    clips(0x47BA, 114);
    for (u32 i = 1; i <= chapters; i++) game.data.longs(0x4B7E + 4 * i, {chapter_sector(static_cast<int>(i))});
    game.data.words(0x4F12, groups_of_effects());
    game.data.words(0x4F44, {1}); // no effect is to be heard

    numbers fading_levels;
    for (int i = 0; i < 28; i++) fading_levels.push_back(2 * i);
    game.data.bytes(0x4B66, fading_levels);
});
