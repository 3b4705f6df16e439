// The player's hand on the pointer, while a whole program runs from its disc.
#pragma once
#include <gtest/gtest.h>

#include <functional>
#include <vector>

#include "frontend/main_loop.h"
#include "runtime/machine/host.h"

constexpr pointer_input to_left{-6, 0, 0, 0}, to_right{6, 0, 0, 0}, upwards{0, -6, 0, 0}, downwards{0, 6, 0, 0},
    button{0, 0, 1, 0}, other_button{0, 0, 0, 1}, nothing{};

struct stage {
    const char *what;
    pointer_input hand;
    bool (*is_over)();
};
using stages = std::vector<stage>;

// Who records what is played, or disturbs it, takes the machine's place here.
inline std::function<void()> one_field = host_run_field;

inline void run_field(pointer_input hand) {
    host_pointer_input = hand;
    one_field();
}

// Buttons are pushed again and again, and the pointer is led without a stop. Before the next stage the hand rests.
inline void play_until(const char *what, pointer_input hand, const std::function<bool()> &has_come,
                       int patience = 1000) {
    constexpr int rest = 8; // fields
    const bool pushes_button = hand.button1 || hand.button2;
    for (int field = 0; !has_come(); field++) {
        ASSERT_LT(field, patience) << what;
        run_field(pushes_button && field / rest % 2 ? nothing : hand);
    }
    for (int field = 0; field < rest; field++) run_field(nothing);
}

inline void play(const stages &stages) {
    for (const stage &stage : stages) {
        play_until(stage.what, stage.hand, stage.is_over, 5000);
        if (testing::Test::HasFatalFailure()) return;
    }
}

// A key is down for so many fields, and then it rests.
inline void tap(pointer_input hand, int fields, int rest) {
    for (int i = 0; i < fields; i++) run_field(hand);
    for (int i = 0; i < rest; i++) run_field(nothing);
}
