#include <gtest/gtest.h>

#include "guest/main_game/tribes.h"
#include "tests/support/guest_run.h"

constexpr u32 picture = scratch, glyphs = scratch + 0x1000, line = scratch + 0x1100;

// Three letters, two rows high: A has one pixel, B eight, C nine, of which the fourth is paper.
static void set_font() {
    tribes_font_height = 2;
    tribes_font_first = 'A';
    tribes_font_row_size = 4;
    tribes_font_data = glyphs;
    const u8 widths[] = {1, 8, 9}, row[] = {0x80, 0xFF, 0xEF, 0x80};
    for (i32 i = 0; i < 3; i++) {
        tribes_font_widths[i].pixels = widths[i];
        tribes_font_positions[i] = 8 * i + 3; // a letter starts at a whole byte all the same
    }
    store_bytes(glyphs, row, 4), store_bytes(glyphs + 4, row, 4);
    tribes_text_plane = picture;
    tribes_text_stride = 384;
}

static guest_run draw(const std::string &text, u32 second_ink = 0) {
    return run_guest(draw_text.address, [&] {
        set_font();
        std::memset(ram_at(picture), 0x77, 384 * 4);
        cpu.d[0] = 2, cpu.d[1] = 1; // x and y
        push(second_ink), push(put_text(line, text).address);
    });
}

TEST(Text, IsDrawnLetterByLetterInTwoInks) {
    const guest_run drawn = draw("AB%C%A");
    const std::vector<u8> expected = {0x77, 0x77, 0x17, 0x11, 0x11, 0x11, 0x11, 0x77,
                                      0x22, 0x20, 0x22, 0x22, 0x27, 0x17, 0x77};
    for (const u32 row : {1, 2}) {
        const auto start = drawn.memory.begin() + picture + row * 384;
        EXPECT_EQ(std::vector<u8>(start, start + expected.size()), expected) << "row " << row;
    }
    EXPECT_EQ(drawn.at(picture + 2), 0x77);
    EXPECT_EQ(drawn.at(picture + 3 * 384 + 2), 0x77);

    EXPECT_EQ(draw("A", 0xFF000000).at(picture + 384 + 2), 0x27);
    EXPECT_EQ(draw("%A", 0xFF000000).at(picture + 384 + 2), 0x17);
    EXPECT_EQ(draw("BB").cpu.guest_clock - draw("B").cpu.guest_clock, 28 + 2 * (7 + 1 + 8 * 6))
        << "the 68000's time for a letter";
}

TEST(Text, IsMeasuredByARuleOfItsOwn) {
    const auto width = [](const std::string &text) {
        return run_guest(text_width.address,
                         [&] {
                             set_font();
                             cpu.d[0] = put_text(line, text).address;
                         })
            .cpu.d[0];
    };
    EXPECT_EQ(width(""), 0u);
    EXPECT_EQ(width("%%"), 0u);
    EXPECT_EQ(width("B"), 4u);
    EXPECT_EQ(width("C%B"), 10u);
    EXPECT_EQ(width("BC"), 9u) << "the order of the letters counts";
}

TEST(Font, MovesInPieces) {
    const guest_run moved = run_guest(copy_bytes.address, [] {
        for (u32 i = 0; i < 3500; i++) *ram_at(scratch + i) = static_cast<u8>(i / 7);
        cpu.d[0] = scratch + 0x2000, cpu.d[1] = scratch;
        push(0xABCD0000 + 3456);
    });
    const auto from = moved.memory.begin() + scratch;
    EXPECT_TRUE(std::equal(from, from + 3456, from + 0x2000));
    EXPECT_EQ(moved.at(scratch + 0x2000 + 3456), 0);
    EXPECT_EQ(moved.cpu.guest_clock / 100, 69) << "two instructions a byte";
    EXPECT_EQ(moved.interruptions, 3);
}
