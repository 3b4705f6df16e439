#include "tests/disc/areas/things.h"

constexpr u32 wood = 0xA87840, iron = 0x98A0B0, gold = 0xE8C040, leaf = 0x50A040, paper = 0xE8E0C0, red = 0xD84838,
              white = 0xF0F0F0, glass = 0x70B8D8, skin = 0xE8B088;

struct line {
    point from, to;
    double from_radius, to_radius;
    u32 colour;
};

// clang-format off
static const struct {
    u8 kind;
    const char *name, *description;
    std::vector<line> lines;
} things[] = {
    {apple, "an apple", "It is red and smells of summer.",
        {{{8, 10}, {8, 10}, 5, 5, red}, {{8, 6}, {9, 3}, .7, .7, wood}, {{10, 4}, {13, 3}, 1.2, .5, leaf}}},
    {loaf, "a loaf of bread", "Still warm.",
        {{{5, 10}, {11, 10}, 4, 4, 0xC88840}, {{6, 8}, {7, 10}, .6, .6, paper}, {{10, 8}, {11, 10}, .6, .6, paper}}},
    {mushroom, "a mushroom", "Red, with white dots. Better ask somebody.",
        {{{8, 9}, {8, 13}, 1.8, 2.4, paper}, {{5, 8}, {11, 8}, 3, 3, red}, {{8, 4}, {8, 7}, 2, 4, red},
         {{6, 7}, {6, 7}, .9, .9, white}, {{10, 6}, {10, 6}, .9, .9, white}}},
    {odd_drink, "an odd drink", "It bubbles when nobody looks.",
        {{{8, 3}, {8, 8}, 1.4, 1.6, glass}, {{8, 11}, {8, 11}, 4, 4, 0x9050B0}, {{8, 2}, {8, 2}, 1.5, 1.5, wood}}},
    {herbs, "a bunch of herbs", "Good for everything, the gardener says.",
        {{{8, 14}, {4, 4}, 1, 2, leaf}, {{8, 14}, {8, 3}, 1, 2, leaf}, {{8, 14}, {12, 5}, 1, 2, leaf}, {{7, 11},
         {9, 11}, 1, 1, red}}},
    {knife, "a bread knife", "For bread, mostly.",
        {{{7, 8}, {14, 2}, 1.6, .6, iron}, {{2, 13}, {6, 9}, 1.5, 1.5, wood}}},
    {rope_ladder, "a rope with a hook", "It holds wherever there is a ring.",
        {{{4, 12}, {12, 12}, 1.5, 1.5, 0xC8A468}, {{4, 9}, {12, 9}, 1.5, 1.5, 0xC8A468}, {{8, 7},
         {11, 2}, 1, 1, iron}, {{11, 2}, {13, 5}, .8, .6, iron}}},
    {little_key, "a little key", "It is not for the house.",
        {{{4, 8}, {4, 8}, 2.8, 2.8, gold}, {{6, 8}, {14, 8}, .9, .9, gold}, {{12, 8}, {12, 11}, .8, .8, gold}}},
    {iron_bar, "an iron bar", "Heavy. Things give way to it.",
        {{{3, 13}, {12, 4}, 1.3, 1.3, iron}, {{12, 4}, {13, 7}, 1.2, .8, iron}}},
    {lucky_coin, "a lucky coin", "Heads on both sides.",
        {{{8, 8}, {8, 8}, 5, 5, gold}, {{8, 6}, {8, 10}, .8, .8, 0xA07820}}},
    {lantern, "a lantern", "It has oil for a night.",
        {{{5, 13}, {11, 13}, 1.2, 1.2, iron}, {{8, 9}, {8, 9}, 3.4, 3.4, 0xF8E890}, {{5, 5}, {11, 5}, 1, 1, iron},
         {{8, 2}, {8, 4}, 1, 1, iron}}},
    {old_letter, "an old letter", "\"...behind the bricks in the loft is gold. The key\" - the rest is torn off.",
        {{{4, 5}, {12, 5}, 2, 2, paper}, {{4, 11}, {12, 11}, 2, 2, paper}, {{4, 8}, {12, 8}, 2, 2, paper}, {{4, 5},
         {8, 9}, .5, .5, wood}, {{12, 5}, {8, 9}, .5, .5, wood}}},
    {shell, "a shell", "You hear the lake in it.",
        {{{8, 13}, {4, 6}, 1, 2, 0xF0C8B0}, {{8, 13}, {8, 5}, 1, 2, 0xF0D8C0}, {{8, 13}, {12, 6}, 1, 2, 0xF0C8B0}}},
    {pearl, "a pearl", "It shines by itself.",
        {{{8, 9}, {8, 9}, 3, 3, white}}},
    {whistle, "a whistle", "Whoever blows it is gone.",
        {{{6, 9}, {6, 9}, 3.4, 3.4, iron}, {{6, 7}, {13, 7}, 1.4, 1.4, iron}}},
    {golden_ball, "the golden ball", "It shines, and is warm.",
        {{{8, 8}, {8, 8}, 6, 6, gold}, {{6, 6}, {6, 6}, 2, 2, 0xFFF8C0}}},
    {silver_coin, "a silver coin", "Somebody forgot it at the table.",
        {{{8, 8}, {8, 8}, 5, 5, iron}, {{8, 6}, {8, 10}, .8, .8, 0x606878}}},
    {gold_coin, "a gold coin", "Worth a try at the fair.",
        {{{8, 8}, {8, 8}, 5, 5, gold}, {{6, 8}, {10, 8}, .8, .8, 0xA07820}}},

    // The player's hands, and on the panel his lives and both sides' energy, full and spent
    {78, "", "", {{{5, 12}, {4, 5}, 2, 1.6, skin}, {{11, 12}, {12, 5}, 2, 1.6, skin}, {{7, 9}, {7, 7}, .8, .8, skin},
                  {{9, 9}, {9, 7}, .8, .8, skin}}},
    {20, "", "", {{{5, 6}, {8, 11}, 2.8, .8, red}, {{11, 6}, {8, 11}, 2.8, .8, red}}},
    {79, "", "", {{{4, 10}, {12, 10}, 2.4, 2.4, leaf}}},
    {80, "", "", {{{4, 10}, {12, 10}, 2.4, 2.4, iron}}},
    {81, "", "", {{{4, 10}, {12, 10}, 2.4, 2.4, red}}},
    {82, "", "", {{{4, 10}, {12, 10}, 2.4, 2.4, iron}}},
};
// clang-format on

std::vector<const char *> texts_of_things() {
    std::vector<const char *> texts(2 * kinds, "");
    for (const auto &thing : things) {
        texts[thing.kind - 1] = thing.name;
        texts[kinds + thing.kind - 1] = thing.description;
    }
    return texts;
}

drawing thing(int kind) {
    drawing result(thing_pixels, thing_pixels);
    for (const auto &thing : things)
        if (thing.kind == kind)
            for (const line &line : thing.lines)
                stroke(result, line.from, line.to, line.from_radius, line.to_radius, line.colour);
    outline(result, 0x181420);
    return result;
}
