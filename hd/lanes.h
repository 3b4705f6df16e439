// Eight 16-bit numbers that are worked on at once: one number of each of eight neighbouring pixels. They take the
// operators of plain numbers; comparisons give all bits or none.
#pragma once
#include "runtime/machine/cpu.h"

using lanes = i16 __attribute__((vector_size(16)));
constexpr int lane_count = 8;

inline lanes load_lanes(const i16 *from) {
    lanes values;
    std::memcpy(&values, from, sizeof values);
    return values;
}
inline void store_lanes(i16 *to, lanes values) { std::memcpy(to, &values, sizeof values); }

// For numbers up to 65,535.
using unsigned_lanes = u16 __attribute__((vector_size(16)));
inline unsigned_lanes as_unsigned(lanes values) { return (unsigned_lanes)values; }

inline lanes larger(lanes a, lanes b) { return a > b ? a : b; }
inline lanes smaller(lanes a, lanes b) { return a < b ? a : b; }
inline lanes difference(lanes a, lanes b) { return larger(a - b, b - a); }

inline bool any(lanes mask) {
    u64 halves[2];
    std::memcpy(halves, &mask, sizeof halves);
    return halves[0] | halves[1];
}

// The colours of eight pixels, each 0 to 255.
struct colours {
    lanes channels[3]; // blue, green, red, as they lie in a pixel
};

inline colours load_colours(const u32 *pixels) {
    const i16 *halves = reinterpret_cast<const i16 *>(pixels);
    const lanes first = load_lanes(halves), second = load_lanes(halves + lane_count);
    const lanes low = __builtin_shufflevector(first, second, 0, 2, 4, 6, 8, 10, 12, 14);
    const lanes high = __builtin_shufflevector(first, second, 1, 3, 5, 7, 9, 11, 13, 15);
    return {
        {low & 0xFF, low >> 8 & 0xFF, high & 0xFF}
    };
}

inline void store_colours(u32 *pixels, const colours &c) {
    i16 *halves = reinterpret_cast<i16 *>(pixels);
    const lanes low = c.channels[1] << 8 | c.channels[0], high = c.channels[2];
    store_lanes(halves, __builtin_shufflevector(low, high, 0, 8, 1, 9, 2, 10, 3, 11));
    store_lanes(halves + lane_count, __builtin_shufflevector(low, high, 4, 12, 5, 13, 6, 14, 7, 15));
}
