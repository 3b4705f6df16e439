#include "tests/disc/areas/cells.h"

#include <algorithm>
#include <cstdlib>
#include <cstring>

// From 0 to 1, without a pattern
static double grain(int x, int y, int seed = 0) {
    u32 n = static_cast<u32>(x) * 374761393 + static_cast<u32>(y) * 668265263 + static_cast<u32>(seed) * 1274126177;
    n = (n ^ n >> 13) * 1274126177;
    return (n >> 16 & 255) / 255.0;
}

// ---- how each sort looks, pixel by pixel

struct spot {
    int x, y, variant;
    const scenery &colours;
};

static u32 rough(u32 colour, const spot &at) { return lit(colour, 0.8 + 0.35 * grain(at.x / 2, at.y / 2, at.variant)); }

static u32 earth(const spot &at) { return rough(at.colours.earth, at); }
static u32 ground(const spot &at) {
    const double grass = 2 + 2.5 * grain(at.x, at.variant);
    return at.y < grass ? lit(at.colours.grass, 1.3 - 0.15 * at.y + 0.2 * grain(at.x, at.y, at.variant)) : earth(at);
}
static u32 rock(const spot &at) {
    return lit(rough(at.colours.stone, at), (at.x + 2 * at.y + 3 * at.variant) % 11 ? 1 : 0.7);
}
static u32 flagstones(const spot &at) { return at.y < 2 ? lit(at.colours.stone, 1.5 - 0.2 * at.y) : rock(at); }
static u32 bricks(const spot &at) {
    if (at.y % 4 == 3 || at.x == (at.y < 4 ? 3 : 7)) return lit(at.colours.stone, 1.2);
    return lit(at.colours.bricks, 0.9 + 0.2 * grain(at.y / 4, at.x > 3, at.variant));
}
static u32 planks(const spot &at) {
    const bool gap = at.y % 4 == 3 || at.x == (at.y < 4 ? 0 : 4);
    return lit(at.colours.wood, at.y == 0 ? 1.35 : gap ? 0.6 : 0.95 + 0.1 * grain(at.x / 3, at.y, at.variant));
}
static u32 ladder(const spot &at) { // left, middle, right
    const int rail = at.variant == 0 ? at.x - 2 : at.variant == 2 ? 5 - at.x : 3;
    const double light = rail < 0 ? 0.4 : rail < 3 ? 1.3 - 0.2 * rail : at.y % 4 < 2 ? 1 - 0.3 * (at.y % 4) : 0.4;
    return lit(at.colours.wood, light);
}
static u32 ivy(const spot &at) {
    const bool is_stem = at.x == 3 + (at.y / 4) % 2;
    return is_stem ? lit(at.colours.wood, 0.8) : lit(at.colours.grass, 0.4 + 0.7 * grain(at.x / 2, at.y / 2));
}
static u32 rope_ladder(const spot &at) {
    return at.x == 1 || at.x == 6 || at.y % 4 == 2 ? lit(0xC8A468, at.y % 2 ? 1 : 0.7) : key;
}
static u32 steps(const spot &at) { return lit(at.colours.stone, 1.5 - 0.2 * (at.y % 4)); }
static u32 log(const spot &at) { return lit(at.colours.wood, 1.3 - 0.12 * at.y + 0.1 * grain(at.x / 4, at.y)); }
static u32 boards(const spot &at) { return lit(at.colours.wood, at.x == 7 ? 0.5 : 1.1 - 0.05 * (at.x % 3)); }

static u32 arrows(int height) { return height % 4 < 2 ? 0xE8C860 : 0x403840; }
static u32 lift_up(const spot &at) { return arrows(at.y - std::abs(2 * at.x - 7) / 2 + 8); }
static u32 lift_down(const spot &at) { return arrows(at.y + std::abs(2 * at.x - 7) / 2); }
static u32 lift(const spot &at) { return at.y < 4 ? lift_up(at) : lift_down(at); }

static u32 slope(const spot &at, int below_edge) {
    return below_edge >= 0 && below_edge < 2 ? 0xD8E8F0 : lit(rough(at.colours.stone, at), below_edge < 0 ? 1.2 : 0.9);
}
static u32 slide_left(const spot &at) { return slope(at, at.y - 7 + at.x); }
static u32 slide_right(const spot &at) { return slope(at, at.y - at.x); }

static u32 water(const spot &at) { return lit(0x3890C8, 1 - 0.1 * at.variant); }
static u32 waves(const spot &at) { return wave_colours[(at.x + 2 * at.variant + (at.y + at.x / 3) % 4) % 4]; }

static u32 blades(const spot &at) {
    const double height = 8 * grain(at.x, at.variant) - 2 * (at.x % 2);
    return 7 - at.y < height ? lit(at.colours.grass, 0.7 + 0.08 * (7 - at.y)) : key;
}
static u32 flowers(const spot &at) {
    const int blossom = std::abs(at.x - 2 - at.variant) + std::abs(at.y - 2 - at.variant % 2);
    return blossom == 0 ? 0xF8E060 : blossom == 1 ? 0xE86880 : blades(at);
}
static u32 post(const spot &at) { return at.x < 2 || at.x > 5 ? key : lit(at.colours.wood, 1.4 - 0.2 * (at.x - 2)); }
static u32 ring(const spot &at) {
    const int distance = std::abs(2 * at.x - 7) + std::abs(2 * at.y - 9);
    return distance > 3 && distance < 9 ? 0xC8D0D8 : rock(at);
}

// ---- the sorts, by their first codes. Those from 128 on are only to look at. What has no sign comes into being later.

constexpr int first_water = 128, first_in_front = 132;
constexpr struct {
    char sign;
    int first, variants;
    u32 (*colour_at)(const spot &);
} sorts[] = {
    {'=',  1,   8, ground     },
    {'+',  9,   8, flagstones },
    {'#',  32,  8, earth      },
    {'%',  40,  8, rock       },
    {'@',  48,  2, bricks     },
    {'.',  50,  7, water      },
    {'H',  64,  3, ladder     },
    {'S',  79,  1, steps      },
    {'|',  80,  1, ivy        },
    {0,    85,  1, rope_ladder},
    {'-',  87,  1, log        },
    {'_',  88,  4, planks     },
    {'A',  96,  3, boards     },
    {'B',  99,  3, boards     },
    {'C',  102, 3, boards     },
    {'^',  105, 1, lift_up    },
    {'v',  106, 1, lift_down  },
    {':',  107, 1, lift       },
    {'/',  112, 1, slide_left },
    {'\\', 114, 1, slide_right},
    {'x',  123, 1, ring       },
    {'~',  128, 4, waves      },
    {',',  132, 4, blades     },
    {'*',  136, 4, flowers    },
    {'!',  140, 1, post       },
};

int cell_code(char sign, int column, int row, int column_in_run) {
    const int depth = std::max(0, row - 6) / 2; // of water, which is darker there
    const int variant = sign == '.' ? depth : std::strchr("HABC", sign) ? column_in_run : column + 3 * row;
    for (const auto &sort : sorts)
        if (sort.sign == sign) return sort.first + variant % sort.variants;
    return 0;
}

drawing cell(int code, const scenery &colours) {
    drawing result(cell_size, cell_size);
    for (const auto &sort : sorts) {
        const int variant = code - sort.first;
        if (variant < 0 || variant >= sort.variants) continue;
        for (int y = 0; y < cell_size; y++)
            for (int x = 0; x < cell_size; x++) result.at(x, y) = sort.colour_at({x, y, variant, colours});
    }
    return result;
}

bool is_in_front(int code) { return code >= first_in_front; }
bool is_water(int code) { return code >= first_water && code < first_in_front; }
