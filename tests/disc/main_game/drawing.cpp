#include <algorithm>

#include "tests/disc/main_game/module.h"

static const main_game_share drawing([](game_module &game) {
    // The part of a figure that the edges leave, by the cell under its feet. It reaches three columns to both sides and
    // five rows up.
    numbers first_columns, column_limits, first_rows;
    for (int x = 0; x < 40; x++) {
        first_columns.push_back(8 * std::max(3 - x, 0));
        column_limits.push_back(8 * std::min(43 - x, 7));
    }
    for (int y = 0; y < 20; y++) first_rows.push_back(8 * std::max(5 - y, 0));
    constexpr u32 first_column = 0x6374, column_limit = 0x639C, first_row = 0x63C4;
    game.code.bytes(first_column, first_columns);
    game.code.bytes(column_limit, column_limits);
    game.code.bytes(first_row, first_rows);

    // The module's jumps lead to far places. These three lead to the same tables, the next to who may be hit.
    for (u32 slot = 0x55E4; const u32 table : {first_column, column_limit, first_row}) {
        game.data.words(slot, {0x4EF9});
        game.point_to_code(slot + 2, {table});
        slot += 6;
    }
    game.data.words(0x557E, {0x4EF9});
    game.point_to_code(0x5580, {0x53B6});

    // Each byte once, in an order without a pattern
    numbers random;
    for (int i = 0, value = 83; i < 256; i++) random.push_back(value = (value * 141 + 57) % 256);
    game.code.bytes(0x6876, random);
});
