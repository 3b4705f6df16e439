/*
 * Puts scenes and figures made of pixels and runs into guest memory, lets the game's drawing
 * routines work on them and compares the memory afterwards. set_tables writes the addresses and
 * edges that the routines look up, so each run's setup calls it before they start.
 */
#include <gtest/gtest.h>

#include "guest/main_game/tribes.h"
#include "tests/support/guest_run.h"

// The areas lie end to end: 320 x 160 pixels of background are 0xC800 bytes, the field's two
// planes 0x19000 with 0x400 to spare, and the 56 x 48 pixels under a figure 0xA80.
constexpr u32 background = scratch, field = scratch + 0xC800, frame = field + 0x19400, covered = frame + 0x800,
              edges = covered + 0xA80;

static u32 seed;
// Takes the upper 16 bits of seed, as the lower ones of such a sequence repeat too soon. below
// must not be 0.
static u32 random(u32 below) { return (seed = seed * 1664525 + 1013904223) / 65536 % below; }

static void set_field(u32 x, u32 y, u8 colour) {
    *ram_at(field + 640 * y + x) = *ram_at(field + 640 * y + 320 + x) = *ram_at(background + 320 * y + x) = colour;
}

static void set_tables() {
    for (u32 row = 0; row < 30; row++) {
        tribes_background_rows[row] = 2560 * row;
        tribes_field_rows[row] = 5120 * row;
    }
    tribes_frame_table[0] = frame;
    tribes_background_buffer = background;
    tribes_sprite_save = covered;
    tribes_field_buffer = field;
    // A figure of 56 pixels begins three cells of 8 pixels left of its feet. At cell 1 the first
    // table gives the 16 pixels beyond the left edge, at cell 39 the second gives the 32 that fit
    // before column 320.
    for (i32 cell = 0; cell < 40; cell++) {
        *ram_at(edges + cell) = cell < 3 ? 24 - 8 * cell : 0;
        *ram_at(edges + 40 + cell) = cell > 36 ? 56 - 8 * (cell - 36) : 56;
        *ram_at(edges + 80 + cell) = cell < 5 ? 40 - 8 * cell : 0;
    }
    for (u32 table = 0; table < 3; table++) store(data_area + 0x55E6 + 6 * table, edges + 40 * table);
}

// A figure comes into both planes and goes again, turned to one side and then to the other.
constexpr function<void(i32 x, i32 y)> visit{tribes + 0x21400};

GUEST_FUNCTION(visit, i32 x, i32 y)
BEGIN:
    // What was drawn last is taken away first, and the plain figure is gone before the mirrored
    // one comes.
    await(draw_figure(0, x, y, 320));
    await(draw_on_background(0, x, y));
    await(restore_background());
    await(restore_figure(320));
    await(draw_figure_mirrored(0, x, y, 320));
    await(draw_on_background_mirrored(0, x, y));
    await(restore_background_mirrored());
    await(restore_figure_mirrored(320));
END

TEST(Figures, LeaveNoTrace) {
    // The first stands clear; the second reaches over the left and lower edges, the third over the
    // right and upper ones.
    const std::pair<i32, i32> feet[] = {
        {20, 10},
        {0,  19},
        {39, 2 },
    };
    for (const auto &[x, y] : feet) {
        std::vector<u8> scene;
        const guest_run after = run_guest(visit.address, [&, x = x, y = y] {
            seed = 1;
            set_tables();
            for (u32 i = 0; i < 320 * 160; i++) set_field(i % 320, i / 320, random(256));
            u32 at = frame;
            // A byte that is not 0 is a pixel; 0 and a length skip that many. random(57 - pixel)
            // cannot go past the row's 56 pixels, but it may give a length of 0.
            for (u32 row = 0; row < 48; row++)
                for (u32 pixel = 0, run; pixel < 56; pixel += run)
                    if (random(3) == 0) run = 1, *ram_at(at++) = 209 + random(16);
                    else run = random(57 - pixel), *ram_at(at++) = 0, *ram_at(at++) = run;
            scene.assign(ram_at(background), ram_at(frame));
            cpu.d[0] = x, cpu.d[1] = y;
        });
        EXPECT_TRUE(std::equal(scene.begin(), scene.end(), after.memory.begin() + background)) << x << ", " << y;
    }
}

// 1,000 pixels and 150 runs on open ground, but for a few pixels of scenery at the figure's upper left corner.
static guest_run draw(u32 routine, const std::vector<u8> &scenery = {}) {
    return run_guest(routine, [&] {
        set_tables();
        for (u32 x = 0; x < scenery.size(); x++) set_field(56 + x, 40, scenery[x]);
        u32 at = frame;
        for (u32 row = 0; row < 48; row++) {
            // 40 x 21 + 8 x 20 = 1,000 pixels and 6 x 4 + 42 x 3 = 150 runs. A row's first run
            // fills it up to 56: in row 0, 21 pixels, a run of 32 and three of 1.
            const u32 pixels = row < 40 ? 21 : 20, runs = row < 6 ? 4 : 3;
            for (u32 i = 0; i < pixels; i++) *ram_at(at++) = 210;
            for (u32 i = 0; i < runs; i++) *ram_at(at++) = 0, *ram_at(at++) = i ? 1 : 57 - pixels - runs;
        }
        cpu.d[0] = 0, cpu.d[1] = 10;
        push(0), push(9);
    });
}
// Feet at cell 10 and row 9 put the corner at 10 x 8 - 24 = 56 and (9 + 2) x 8 - 48 = 40.
constexpr u32 corner = field + 640 * 40 + 56;

TEST(Figures, StandBehindSomeOfTheScenery) {
    EXPECT_EQ(draw(draw_figure.address).cpu.guest_clock, 12131) << "the 68000's time for it";

    // Scenery of 96, 127 and 192 hides the figure's colour 210; 95, 128 and 191 are covered by it.
    const std::vector<u8> scenery = {95, 96, 127, 128, 191, 192}, seen = {210, 96, 127, 210, 210, 192};
    const guest_run hidden = draw(draw_figure.address, scenery);
    EXPECT_TRUE(std::equal(seen.begin(), seen.end(), &hidden.memory[corner]));
}

TEST(Figures, AreTurnedAndChangeTheirColours) {
    const guest_run drawn = draw(draw_figure.address), mirrored = draw(draw_figure_mirrored.address),
                    shifted = draw(draw_figure_shifted.address);
    for (u32 y = 0; y < 48; y++)
        for (u32 x = 0; x < 56; x++) {
            const u8 pixel = drawn.at(corner + 640 * y + x);
            // Column 0 lands in column 55 and the other way round.
            ASSERT_EQ(mirrored.at(corner + 640 * y + 55 - x), pixel);
            ASSERT_EQ(shifted.at(corner + 640 * y + x), pixel ? pixel - 77 : 0);
        }
    EXPECT_EQ(shifted.at(frame), 210 - 77) << "the frame itself has changed";
}
