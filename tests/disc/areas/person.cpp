#include "tests/disc/areas/person.h"

#include <algorithm>
#include <cmath>
#include <numbers>

static point at_angle(double degrees, double length) {
    const double angle = degrees * std::numbers::pi / 180;
    return {std::sin(angle) * length, std::cos(angle) * length};
}

constexpr double thigh = 8.5, shin = 8.5, foot = 3.5, back = 12.5, upper_arm = 6.5, forearm = 6.5, head = 4.6;

drawing person(const look &look, const pose &pose, int width, int height) {
    const double size = look.size;
    const auto bone = [&](double degrees, double length) { return at_angle(degrees + pose.turn, length * size); };

    // Seen from the hip; then the lowest part of the body is put on the ground.
    struct {
        point knee, ankle, toe;
    } legs[2];
    double lowest = 0;
    for (int i : {0, 1}) {
        const limb &leg = i ? pose.far_leg : pose.near_leg;
        auto &[knee, ankle, toe] = legs[i];
        knee = bone(leg.upper, thigh);
        ankle = knee + bone(leg.lower, shin);
        toe = ankle + bone(leg.lower + (pose.from_behind ? 0 : 80), pose.from_behind ? 1 : foot);
        lowest = std::max({lowest, knee.y, ankle.y, toe.y});
    }
    const point neck = bone(180 - pose.lean, back), crown = neck + bone(180 - pose.lean, head + 1);
    lowest = std::max({lowest + 2 * size, neck.y + 3 * size, crown.y + head * size, 4 * size});
    const point hip = {width / 2.0 - neck.x * 0.3, height - 1 - lowest - pose.above_ground};

    drawing result(width, height);
    const auto part = [&](point from, point to, double from_radius, double to_radius, u32 colour) {
        stroke(result, hip + from, hip + to, from_radius * size, to_radius * size, colour);
    };
    const auto draw_leg = [&](int i, double light) {
        const auto &[knee, ankle, toe] = legs[i];
        part({0, 0}, knee, 2.9, 2.4, lit(look.trousers, light));
        part(knee, ankle, 2.4, 1.8, lit(look.trousers, light));
        part(ankle, toe, 1.8, 1.5, lit(look.shoes, light));
    };
    const point shoulder = neck * 0.88;
    const auto draw_arm = [&](const limb &arm, double light, enum weapon weapon) {
        const point elbow = shoulder + bone(arm.upper, upper_arm), hand = elbow + bone(arm.lower, forearm);
        if (weapon == weapon::blade)
            stroke(result, hip + hand, hip + hand + bone(arm.lower + 25, 8), 1.1, 0.5, blade_colour, 0);
        if (weapon == weapon::pipe) part(hand, hand + bone(arm.lower, 5), 1.3, 1.1, 0x505868);
        part(shoulder, elbow, 2.2, 1.9, lit(look.shirt, light));
        part(elbow, hand, 1.8, 1.5, lit(look.skin, light));
    };

    draw_arm(pose.far_arm, pose.from_behind ? 1 : 0.7, weapon::none);
    draw_leg(1, pose.from_behind ? 1 : 0.7);
    draw_leg(0, 1);
    part({0, 0}, shoulder, 3.2, 3.6, look.shirt);
    part(neck, crown, 1.8, 1.8, look.skin);
    part(crown, crown, head, head, look.skin);
    const auto on_head = [&](double degrees, double length) { return crown + bone(degrees - pose.lean, length); };
    if (pose.from_behind) {
        part(crown, crown, head, head, look.hair);
    } else {
        part(on_head(-150, 2), on_head(-95, 2), 3.4, 2.6, look.hair);
        part(on_head(160, 3.2), on_head(-150, 3.2), 1.8, 2.2, look.hair);
        part(on_head(95, 2.8), on_head(95, 2.8), 0.8, 0.8, 0x201830);
        part(on_head(85, 5), on_head(85, 5), 1, 1, look.skin);
    }
    if (look.hat != key) {
        part(on_head(120, 6), on_head(-120, 6), 1, 1, look.hat);
        part(on_head(180, 3.4), on_head(180, 5), 3.4, 2.6, look.hat);
    }
    draw_arm(pose.near_arm, 1, pose.weapon);
    outline(result, 0x181420);
    return result;
}
