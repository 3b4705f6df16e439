#include "tests/disc/main_game/module.h"

// Many numbers lead to one case, and some to another.
static void put_cases(module_part &code, u32 table, u32 count, u32 common_case,
                      std::initializer_list<std::pair<int, u32>> others) {
    numbers cases(count, common_case);
    for (const auto &[number, place] : others) cases[number - 1] = place;
    code.jump_table(table, cases);
}

static const main_game_share story([](game_module &game) {
    constexpr u32 happens_once = 0x16FA4, event_follows = 0x16E14, makes_stronger = 0x16D9C;
    put_cases(game.code, 0x16CC0, 110, happens_once,
              {
                  {1,  event_follows },
                  {2,  event_follows },
                  {3,  event_follows },
                  {4,  event_follows },
                  {21, makes_stronger},
                  {88, makes_stronger},
                  {89, makes_stronger},
                  {90, makes_stronger},
                  {77, 0x16DAC       },
                  {78, 0x16DC2       },
                  {79, 0x16DD8       },
                  {80, 0x16DEE       },
                  {53, 0x16E14       },
                  {54, 0x16E14       },
                  {23, 0x16E14       },
                  {56, 0x16F72       },
                  {49, event_follows },
                  {60, 0x16F58       }
    });
    constexpr u32 nothing = 0x17372;
    put_cases(game.code, 0x17074, 84, nothing,
              {
                  {1,  0x1715E},
                  {2,  0x17132},
                  {3,  0x1711C},
                  {4,  0x17148},
                  {23, 0x17326},
                  {53, 0x173B0},
                  {54, 0x173B8},
                  {49, 0x173F8}
    });

    // News of four people
    game.code.text(0x17884, "%s%s%s");
    const auto texts = [&](u32 at, std::initializer_list<const char *> lines) {
        numbers places;
        for (const char *line : lines) places.push_back(game.add_text(line));
        game.point_to_code(at, places);
    };
    texts(0x4E16, {"They say that ", "Somebody has seen ", "On the wall it says: ", "A bird tells you that ",
                   "You dream that ", "You feel stronger. ", "You have learned something. ", "The ground shakes. "});
    texts(0x4E36, {" is in the valley.", " at the lake.", " was here.", " looks for you.", " is on the way.",
                   " smiles.", " would be proud.", " is free!"});
    texts(0x4E56, {"Clara", "Hugo", "Ada", "Bruno"});

    game.code.text(0x17624, "You have %s.");
    game.code.text(0x17776, "You get %d points.");
    game.code.text(0x1A348, "EDDA");
    game.code.text(0x1A356, "FABIO");
    game.code.text(0x1A365, "GRETA");
});
