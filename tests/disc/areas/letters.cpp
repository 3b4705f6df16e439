#include "tests/disc/areas/letters.h"

#include "frontend/letters.h"
#include "tests/disc/main_game/module.h"

// The small letters follow those of the sheet for messages on the screen. They reach two lines deeper.
constexpr int height = glyph_height + 2, small_first = 'a', last = 'z', count = last - first_glyph + 1;

// clang-format off
constexpr char small_letters[][13 * glyph_pitch + 1] = {
    // a     b     c     d     e     f     g     h     i     j     k     l     m
    "      #               #         ##        #       #      #  #      ##         ",
    "      #               #        #          #                 #       #         ",
    " ###  ####   ###   ####  ###  ####   #### ####   ##     ##  #  #    #   ## #  ",
    "    # #   # #   # #   # #   #  #    #   # #   #   #      #  # #     #   # # # ",
    " #### #   # #     #   # #####  #    #   # #   #   #      #  ##      #   # # # ",
    "#   # #   # #   # #   # #      #    #   # #   #   #      #  # #     #   # # # ",
    " #### ####   ###   ####  ###   #     #### #   #  ###     #  #  #   ###  # # # ",
    "                                        #             #  #                    ",
    "                                     ###               ##                     ",
    // n     o     p     q     r     s     t     u     v     w     x     y     z
    "                                     #                                        ",
    "                                     #                                        ",
    "####   ###  ####   #### # ##   #### ####  #   # #   # #   # #   # #   # ##### ",
    "#   # #   # #   # #   # ##    #      #    #   # #   # # # #  # #  #   #    #  ",
    "#   # #   # #   # #   # #      ###   #    #   # #   # # # #   #   #   #   #   ",
    "#   # #   # #   # #   # #         #  #    #   #  # #  # # #  # #  #   #  #    ",
    "#   #  ###  ####   #### #     ####    ##   ####   #    # #  #   #  #### ##### ",
    "            #         #                                               #       ",
    "            #         #                                            ###        ",
};
// clang-format on

static bool is_ink(int letter, int x, int y) {
    const auto on = [=](const auto &sheet, int n, int in_a_row, int rows) {
        return y < rows && sheet[n / in_a_row * rows + y][n % in_a_row * glyph_pitch + x] == '#';
    };
    const int code = letter + first_glyph;
    if (code >= small_first) return on(small_letters, code - small_first, 13, height);
    return code <= last_glyph && on(font, letter, glyphs_in_a_row, glyph_height);
}

// All letters side by side, each in two bytes: a line of pixels goes through the whole alphabet.
std::vector<u8> message_font() {
    constexpr u32 header_place = 64, positions = 32, widths = positions + 2 * count, glyphs = widths + 4 * count;
    constexpr u32 row_size = 2 * count;
    module_part file(3 * 2048);
    file.longs(48, {header_place});
    file.words(header_place + 4, {height});
    file.words(header_place + 12, {first_glyph, last});
    file.longs(header_place + 16, {row_size, positions, widths, glyphs});
    for (u32 i = 0; i < count; i++) {
        file.words(header_place + positions + 2 * i, {16 * i});
        file.bytes(header_place + widths + 4 * i, {2 * glyph_width});
        for (u32 y = 0; y < height; y++) {
            u32 row = 0;
            for (int x = 0; x < glyph_width; x++) row |= is_ink(i, x, y) ? 0xC000 >> 2 * x : 0;
            file.words(header_place + glyphs + y * row_size + 2 * i, {row});
        }
    }
    return file.content;
}

// Here each letter has its lines together, a byte each.
std::vector<u8> list_font() {
    constexpr u32 starts = 52, widths = starts + 2 * count, glyphs = widths + 2 * count;
    module_part block(2048);
    block.longs(8, {height});
    block.longs(24, {first_glyph, last, count});
    for (u32 i = 0; i < count; i++) {
        block.words(starts + 2 * i, {i * height});
        block.words(widths + 2 * i, {glyph_width});
        for (u32 y = 0; y < height; y++) {
            u32 row = 0;
            for (int x = 0; x < glyph_width; x++) row |= is_ink(i, x, y) ? 0x80 >> x : 0;
            block.bytes(glyphs + i * height + y, {row});
        }
    }
    return block.content;
}
