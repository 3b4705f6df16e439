#include "tests/disc/areas/landscape.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <numbers>

#include "tests/disc/areas/games.h"
#include "tests/disc/main_game/module.h"

constexpr int width = grid_columns * cell_size, height = grid_rows * cell_size;

static u32 mix(u32 from, u32 to, double share) {
    u32 result = 0;
    for (int i : {0, 1, 2})
        result |= static_cast<u32>(component(from, i) * (1 - share) + component(to, i) * share) << 8 * i;
    return result;
}

static double wave(double of, double length) { return std::sin(2 * std::numbers::pi * of / length); }

// At the right edge it begins again, as the next location does.
static u32 far_away(const area &area, const location &location, int x, int y) {
    constexpr u32 haze = 0xA0C8E8;
    switch (location.surroundings) {
    case open_air:
        if (y > 104 + 9 * wave(x, 160)) return mix(area.colours.grass, haze, 0.3 - y / 8 * 0.01);
        if (y > 80 + 14 * wave(x + 40, 320) + 6 * wave(x, 80)) return mix(area.colours.grass, haze, 0.6);
        return mix(0x5090D8, 0xC8E4F8, y / 4 / 25.0);
    case indoors: return lit(mix(area.colours.bricks, 0xE8D8B0, 0.6), x / 8 % 2 ? 0.7 : 0.75);
    case underground: return lit(area.colours.stone, 0.3 + 0.04 * wave(x + 2 * y, 16));
    case under_water: return cell(cell_code('.', x / 8, y / 8, 0), area.colours).at(x % 8, y % 8);
    }
    return 0;
}

drawing landscape(const area &area, const location &location) {
    drawing result(width, height);
    for (int y = 0; y < height; y++)
        for (int x = 0; x < width; x++) result.at(x, y) = far_away(area, location, x, y);
    if (location.surroundings == open_air) {
        for (const point cloud : {
                 point{72,  28},
                 {252, 46}
        }) {
            for (const point puff : {
                     point{-6, -4},
                     {5,  -7},
                     {14, -3}
            })
                ball(result, cloud + puff, 7, 0xD8E4F0);
            stroke(result, cloud - point{14, 0}, cloud + point{24, 0}, 3, 3, 0xD8E4F0);
        }
    }

    draw_board(result, location.game, area.colours.wood);

    const auto each = [&](const char *signs, auto paint) {
        for (int row = 0; row < grid_rows; row++)
            for (int column = 0; column < grid_columns; column++)
                if (std::strchr(signs, location.cells[1 + row * (grid_columns + 1) + column]))
                    paint(point{8.0 * column, 8.0 * row});
    };
    const u32 wood = area.colours.wood;
    each("wABCo", [&](point at) {
        for (int y = 0; y < 8; y++)
            for (int x = 0; x < 8; x++)
                result.at(static_cast<int>(at.x) + x, static_cast<int>(at.y) + y) =
                    lit(mix(area.colours.bricks, 0xE8D8B0, 0.5), y % 4 == 3 || x == (y < 4 ? 3 : 7) ? 0.7 : 0.9);
    });
    each("T", [&](point at) {
        stroke(result, at + point{4, 8}, at + point{4, -40}, 5, 3, lit(wood, 0.7));
        for (const point leaves : {
                 point{-14, -44},
                 {18,  -46},
                 {4,   -62},
                 {-4,  -50},
                 {12,  -54}
        })
            ball(result, at + leaves, 15, lit(area.colours.grass, 0.6 + 0.004 * (leaves.x + 40)));
    });
    each("ABC", [&](point at) { // its lowest cell is the door itself
        for (int n = 1; n < 6; n++) put(result, cell(cell_code('A', 0, 0, 0), area.colours), at - point{0, 8.0 * n});
        box(result, at - point{0, 42}, at + point{8, -40}, lit(wood, 0.5));
    });
    each("o", [&](point at) {
        box(result, at + point{-6, -6}, at + point{14, 14}, lit(wood, 0.6));
        for (const point pane : {
                 point{-4, -4},
                 {5,  -4},
                 {-4, 5 },
                 {5,  5 }
        })
            box(result, at + pane, at + pane + point{7, 7}, location.surroundings == indoors ? 0xA8D8F8 : 0xF8E8A0);
    });
    return result;
}

void for_each_cell(const location &location, const std::function<void(int column, int row, int code)> &visit) {
    if (std::strlen(location.cells) != grid_rows * (grid_columns + 1))
        fail(source_line::current(), std::string(location.name) + " does not have 20 lines of 40 cells");
    for (int row = 0, run = 0; row < grid_rows; row++) {
        const char *line = location.cells + 1 + row * (grid_columns + 1);
        for (int column = 0; column < grid_columns; column++) {
            run = column && line[column] == line[column - 1] ? run + 1 : 0;
            visit(column, row, cell_code(line[column], column, row, run));
        }
    }
}
