// Instructions for the tables that the display runs: a field table at the start of every field, a line table line by line.
#pragma once
#include "runtime/drivers/codes.h"
#include "runtime/machine/cpu.h"

constexpr u32 send_line_signal = 0x60000000;
constexpr u32 line_start(u32 address) { return 0x40000000 | (address & 0xFFFFFF); }
constexpr u32 colour(i32 n, u32 rgb) { return 0x80000000 | n << 24 | rgb; } // of 64 in the bank
constexpr u32 colour_bank(i32 n) { return 0xC3000000 | n; }

// A plane's weight is how bright it is.
constexpr i32 full_weight = 63;
constexpr u32 weight_a(i32 weight) { return 0xDB000000 | (weight & 63); }
constexpr u32 weight_b(i32 weight) { return 0xDC000000 | (weight & 63); }

// When a plane is transparent. Where neither is, the one in front is seen, or the sum of both, each by its weight.
enum transparency { always, by_colour, by_colour_or_flag = 5, never = 8 };
constexpr u32 one_plane(transparency a, transparency b) { return 0xC1800000 | b << 8 | a; }
constexpr u32 both_planes(transparency a, transparency b) { return 0xC1000000 | b << 8 | a; }
constexpr u32 a_in_front = 0xC2000000, b_in_front = 0xC2000001;

// Up to eight regions divide the lines. From x on, out of 768, one sets or clears the flag of the transparency, and can
// change plane B's weight.
enum region_effect { no_effect, clear_flag = 8, set_flag, clear_flag_and_weigh = 14, set_flag_and_weigh };
constexpr u32 region(i32 n, region_effect effect, i32 x, i32 weight = 0) {
    return 0xD0000000 | n << 24 | effect << 20 | (weight & 63) << 10 | x;
}
