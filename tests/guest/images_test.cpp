/*
 * Draws one image of 16 by 16 pixels into a prepared field and compares single pixels, and the
 * time taken, with what was put into the sheet.
 */
#include <gtest/gtest.h>

#include "guest/main_game/tribes.h"
#include "tests/support/guest_run.h"

constexpr u32 field = scratch, sheet = scratch + 0x19400;

// The four quarters of image 17 in colours 1 to 4, each with a hole, at column 5 and row 3 of the field's right half.
TEST(Images, HaveHolesAndStandBehindScenery) {
    const guest_run drawn = run_guest(draw_image.address, [] {
        for (u32 row = 0; row < 30; row++) tribes_field_rows[row] = 5120 * row;
        tribes_field_buffer = field;
        tribes_tile_sheet = sheet;
        const u32 quarters[] = {0, 64, 2048, 2112};
        for (u32 i = 0; i < 4; i++) {
            // Each quarter is 64 bytes, 8 by 8 pixels, so its byte 9 is the hole at column 1 of
            // row 1. Colours 97 to 100 arrive in the field as 1 to 4.
            std::memset(ram_at(sheet + 4096 + 128 + quarters[i]), 97 + i, 64);
            *ram_at(sheet + 4096 + 128 + quarters[i] + 9) = 0;
        }
        *ram_at(field + 320 + 640 * 16 + 40) = 96;
        cpu.d[0] = 17, cpu.d[1] = 5;
        push(320), push(3);
    });
    const auto pixel = [&](u32 x, u32 y) { return drawn.at(field + 320 + 640 * (16 + y) + 40 + x); };
    EXPECT_EQ(pixel(7, 0), 1);
    EXPECT_EQ(pixel(8, 0), 2);
    EXPECT_EQ(pixel(7, 8), 3);
    EXPECT_EQ(pixel(15, 15), 4);
    EXPECT_EQ(pixel(1, 1), 0);
    EXPECT_EQ(pixel(9, 9), 0);
    EXPECT_EQ(pixel(0, 0), 96);
    // Of 256 pixels 4 are holes and 1 lies behind scenery, which leaves 251.
    EXPECT_EQ(drawn.cpu.guest_clock, 138 + 251 * 11 + 4 * 9 + 7) << "the 68000's time for it";
}
