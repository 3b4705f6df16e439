// The player's hand, where the pointer leads from one thing to the next: on the flight's panel and on the main game's screens.
// A push is one step, however short it is, and whoever holds it takes another one after a moment.
//
// Somebody looks at the hand in every field, also while a screen is drawn. What it has done waits until it is asked for.
#pragma once
#include <bit>

#include "runtime/machine/memory.h"

enum hand_deed { rests, presses_1, presses_2, presses_both, pushes_up, pushes_down, pushes_left, pushes_right };

// What waits in a number until it is asked for, so many bits for each, the oldest in the lowest. When it is full, no more is heard.
template <int bits> void add_waiting(auto &all, i32 one) {
    if (all >> (32 - bits) == 0) all |= one << (std::bit_width(+all) + bits - 1) / bits * bits;
}
template <int bits> i32 take_oldest(auto &all) {
    const i32 oldest = all & ((1 << bits) - 1);
    all >>= bits;
    return oldest;
}

constexpr i32 pointer_middle_x = 360, pointer_middle_y = 225; // where it is put back to

struct players_hand : in_guest_memory {
    i32 field;   // in which it was seen last
    u32 waiting; // deeds that nobody has asked for yet, four bits for each
    u8 deed;     // what it does now
    u8 held;     // fields since that has counted
    u8 is_watched;
    u8 is_known;           // `deed` has been seen, and a change of it counts
    u8 has_chosen;         // with a button, and does not see yet what comes of it
    i8 gently_x, gently_y; // how far it has gone without saying clearly where to
};

bool is_another_field(players_hand &hand); // since it was seen last. The pointer moves once in each.

struct pointer_movement {
    i32 buttons, x, y; // right and down
};
pointer_movement read_movement(i32 path); // since the last time. The pointer is put back to the middle.

void watch_hand(players_hand &hand); // from now on. What it does already does not count.
void look_at_hand(players_hand &hand, i32 path);
i32 next_deed(players_hand &hand);
