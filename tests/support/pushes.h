// What the player does with the pointer, for screens that wait for one push after the other. It is written as a text: u, d,
// l and r are pushes, a and b the buttons. Behind the last one he presses button 2 until the screen is left.
#pragma once
#include "guest/main_game/tribes.h"
#include "tests/support/guest_run.h"

inline text &next_push() { return record<text>(scratch_end - 0x100); }

inline i32 pushed_key() {
    constexpr std::pair<char, i32> keys[] = {
        {'u', key_up   },
        {'d', key_down },
        {'l', key_left },
        {'r', key_right},
        {'a', button_1 }
    };
    const char push = *next_push();
    if (push) next_push()++;
    const auto *its = std::ranges::find(keys, push, &std::pair<char, i32>::first);
    last_key = static_cast<u8>(its == std::end(keys) ? +button_2 : its->second);
    return last_key;
}

// While the machine is prepared
inline void push_pointer(const std::string &pushes) { next_push() = put_text(scratch_end - 0xF0, pushes); }

inline void be_silent() {}
void hide(const auto &...functions) { (stand_in<be_silent>(functions.address), ...); }
