// People of 56 x 48 pixels, drawn from the angles of their joints.
#pragma once
#include "tests/disc/areas/drawing.h"

constexpr int figure_width = 56, figure_height = 48; // it stands on the last line, in the middle

struct look {
    u32 skin, hair, shirt, trousers, shoes;
    u32 hat = key;
    double size = 1;
};

// In degrees: 0 hangs down, 90 points ahead, 180 up. Who turns, turns as a whole.
struct limb {
    double upper, lower;
};
enum class weapon { none, blade, pipe };
constexpr u32 blade_colour = 0xD8E0F0; // of nothing else
struct pose {
    limb near_leg, far_leg, near_arm, far_arm;
    double lean = 0, turn = 0, above_ground = 0;
    enum weapon weapon = weapon::none;
    bool from_behind = false;
};

drawing person(const look &look, const pose &pose, int width = figure_width,
               int height = figure_height); // looking right
