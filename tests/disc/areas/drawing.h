// Small pictures made of strokes, with light from the upper left.
#pragma once
#include "tests/disc/coded_pictures.h"

struct point {
    double x, y;
};
constexpr point operator+(point a, point b) { return {a.x + b.x, a.y + b.y}; }
constexpr point operator-(point a, point b) { return {a.x - b.x, a.y - b.y}; }
constexpr point operator*(point a, double f) { return {a.x * f, a.y * f}; }

struct drawing {
    int width, height;
    pixels colours; // `key` where nothing has been drawn

    drawing(int width, int height) : width(width), height(height), colours(width * height, key) {}
    u32 &at(int x, int y) { return colours[y * width + x]; }
    bool has(int x, int y) const { return x >= 0 && y >= 0 && x < width && y < height; }
};

u32 lit(u32 colour, double light); // 1 leaves it as it is

// From one place to another, round at both ends
void stroke(drawing &to, point from, point end, double from_radius, double end_radius, u32 colour, double shade = 0.3);
inline void ball(drawing &to, point centre, double radius, u32 colour) {
    stroke(to, centre, centre, radius, radius, colour);
}
void box(drawing &to, point corner, point opposite_corner, u32 colour);
void outline(drawing &to, u32 colour); // one pixel around all that has been drawn
drawing mirrored(const drawing &from);
drawing part(const drawing &from, int x, int y, int width, int height);
void put(drawing &to, const drawing &what, point corner);
picture doubled(const drawing &from); // every pixel twice
