#include <gtest/gtest.h>

#include "guest/main_game/drawing/buffers.h"
#include "tests/support/guest_run.h"

constexpr u32 the_field = scratch, behind_field = scratch + 161 * 640, the_background = behind_field + 64;

static u8 pixel(u32 x, u32 y) { return static_cast<u8>(x + 3 * y + x / 256); }

// The two halves show different pictures, and the background a third one.
static void prepare() {
    field_buffer = the_field;
    background_buffer = the_background;
    for (u32 y = 0; y < 161; y++)
        for (u32 x = 0; x < 640; x++) *ram_at(the_field + 640 * y + x) = pixel(x, y);
    std::memset(ram_at(the_background), 200, 320 * 160);
}

// What lies at a place of the field's left and right half and of the background.
static std::array<int, 3> at(const guest_run &run, u32 x, u32 y) {
    return {run.at(the_field + 640 * y + x), run.at(the_field + 640 * y + 320 + x),
            run.at(the_background + 320 * y + x)};
}

TEST(Field, IsCopiedByHalves) {
    enum { left, right, back };
    constexpr struct {
        u32 function, argument;
        int shows[3];
        i64 time;
    } copies[] = {
        {copy_right_to_left.address, the_field, {right, right, back}, 7047 },
        {copy_left_to_right.address, the_field, {left, left, back},   7047 },
        {save_background.address,    0,         {left, right, left},  6887 },
        {save_background.address,    320,       {left, right, right}, 6887 },
        {swap_background.address,    0,         {back, right, left},  14886},
    };
    for (const auto &copy : copies) {
        const guest_run run = run_guest(copy.function, [&] {
            prepare();
            cpu.d[0] = copy.argument;
        });
        for (const auto &[x, y] : {
                 std::pair{0,   0  },
                 {319, 159},
                 {77,  100}
        }) {
            const int before[] = {pixel(x, y), pixel(x + 320, y), 200};
            for (int i = 0; i < 3; i++)
                EXPECT_EQ(at(run, x, y)[i], before[copy.shows[i]]) << copy.function << ": " << i;
        }
        EXPECT_EQ(run.at(the_field + 640 * 160), pixel(0, 160));
        EXPECT_EQ(run.cpu.guest_clock, copy.time) << "the 68000's time for it";
    }
}
