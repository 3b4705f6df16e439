/*
 * Computes two test pictures pixel by pixel, with no state kept between calls, so the same moment
 * gives the same picture. One follows a ray per pixel to a floor or a ball, the other decides by
 * distances from curves.
 */
#include "tests/support/test_pictures.h"

#include <algorithm>
#include <cmath>

constexpr int width = 768, height = 240;

struct vector {
    double x, y, z;
};
static vector operator+(vector a, vector b) { return {a.x + b.x, a.y + b.y, a.z + b.z}; }
static vector operator*(vector a, double f) { return {a.x * f, a.y * f, a.z * f}; }
static double dot(vector a, vector b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
static vector unit(vector a) { return a * (1 / std::sqrt(dot(a, a))); }

static u32 pixel(vector colour) {
    const auto channel = [](double c) { return static_cast<u32>(std::clamp(c, 0.0, 1.0) * 255); };
    return channel(colour.x) << 16 | channel(colour.y) << 8 | channel(colour.z);
}

picture photograph(int moment) {
    const struct {
        vector centre, colour;
    } balls[] = {
        {{-1.2 + 0.02 * moment, 0, 5},   {0.9, 0.3, 0.2}},
        {{0.6, -0.2, 4 + 0.02 * moment}, {0.2, 0.6, 0.9}},
        {{2.2, 0.1, 6},                  {0.9, 0.8, 0.3}},
    };
    const vector light = unit({-1, 2, -1.5});
    picture result(width * height);
    for (int y = 0; y < height; y++) {
        for (int x = 0; x < width; x++) {
            // The eye is at the origin and looks along z. Pixels are half as wide as high, hence
            // 300 to the unit across and 150 down.
            const vector ray = unit({(x - width / 2) / 300.0, (height / 2 - y) / 150.0, 1});
            vector colour = vector{0.5, 0.7, 0.9} * (0.6 + ray.y);
            double nearest = 1e9;
            if (ray.y < 0) {
                // The floor lies at y = -1: a ray with y = -0.5 meets it at distance 2.
                nearest = -1 / ray.y;
                const vector at = ray * nearest;
                const bool light_tile = (static_cast<int>(std::floor(at.x) + std::floor(at.z)) & 1) != 0;
                colour = vector{1, 0.95, 0.9} * ((light_tile ? 0.8 : 0.3) / (1 + 0.05 * nearest));
            }
            for (const auto &ball : balls) {
                // The 1 is the squared radius. For a centre at {0, 0, 5} straight ahead, along is
                // 5 and inside 1, so the ball is met at 4. A negative inside is a miss.
                const double along = dot(ray, ball.centre), inside = along * along - dot(ball.centre, ball.centre) + 1;
                const double distance = along - std::sqrt(std::max(inside, 0.0));
                if (inside < 0 || distance > nearest) continue;
                nearest = distance;
                // Already of length 1, as the radius is 1.
                const vector normal = ray * distance + ball.centre * -1;
                const double shade = std::max(dot(normal, light), 0.0);
                // Some light everywhere, more towards the lamp, and a small white gleam, since the
                // 40th power leaves only shades close to 1.
                colour = ball.colour * (0.15 + 0.8 * shade) + vector{1, 1, 1} * std::pow(shade, 40);
            }
            result[y * width + x] = pixel(colour);
        }
    }
    return result;
}

picture line_drawing(int moment) {
    picture result(width * height);
    for (int y = 0; y < height; y++) {
        for (int x = 0; x < width; x++) {
            const double u = x / 2, v = y; // every pixel twice
            // Rows count downwards, so a v greater than hill is ground. The figure moves one u,
            // two pixels, with each moment.
            const double hill = 150 + 25 * std::sin(u / 40), head = std::hypot(u - 120 - moment, v - 90);
            // Negative inside a cone that widens downwards: at v = 160 it reaches 21 to either
            // side. Later lines paint over earlier ones, so the head covers the body's tip.
            const double body = std::abs(u - 120 - moment) - (v - 100) * 0.35;
            u32 colour = v > hill ? 0x4C9A3F : 0x9CC8F0;
            if (std::abs(v - hill) < 1.5) colour = 0x202020;
            if (v > 100 && v < 165 && body < 0) colour = body > -2 || v > 163 ? 0x101010 : 0xC03028;
            if (head < 22) colour = head > 20 ? 0x101010 : 0xF0C8A0;
            if (std::hypot(u - 113 - moment, v - 86) < 2 || std::hypot(u - 128 - moment, v - 86) < 2) colour = 0x101010;
            if (std::abs(u - 300 - (v - 60) * 0.5) < 0.7 && v > 30 && v < 120) colour = 0x101010;
            result[y * width + x] = colour;
        }
    }
    return result;
}
