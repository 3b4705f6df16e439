#include "tests/disc/areas/drawing.h"

#include <algorithm>
#include <cmath>

u32 lit(u32 colour, double light) {
    u32 result = 0;
    for (int i : {0, 1, 2}) result |= static_cast<u32>(std::clamp(component(colour, i) * light, 0.0, 255.0)) << 8 * i;
    return result;
}

void stroke(drawing &to, point from, point end, double from_radius, double end_radius, u32 colour, double shade) {
    const point way = end - from;
    const double length_2 = way.x * way.x + way.y * way.y;
    for (int y = 0; y < to.height; y++) {
        for (int x = 0; x < to.width; x++) {
            const point here = point{x + 0.5, y + 0.5} - from;
            const double along = length_2 ? std::clamp((here.x * way.x + here.y * way.y) / length_2, 0.0, 1.0) : 0;
            const double radius = from_radius + along * (end_radius - from_radius);
            const point aside = here - way * along;
            if (std::hypot(aside.x, aside.y) > radius) continue;
            to.at(x, y) = lit(colour, 1 - shade * (aside.x + aside.y) / radius);
        }
    }
}

void box(drawing &to, point corner, point opposite_corner, u32 colour) {
    for (int y = 0; y < to.height; y++)
        for (int x = 0; x < to.width; x++)
            if (x >= corner.x && x < opposite_corner.x && y >= corner.y && y < opposite_corner.y) to.at(x, y) = colour;
}

void outline(drawing &to, u32 colour) {
    const drawing inside = to;
    const auto is_drawn = [&](int x, int y) { return inside.has(x, y) && inside.colours[y * inside.width + x] != key; };
    for (int y = 0; y < to.height; y++)
        for (int x = 0; x < to.width; x++)
            if (!is_drawn(x, y) &&
                (is_drawn(x - 1, y) || is_drawn(x + 1, y) || is_drawn(x, y - 1) || is_drawn(x, y + 1)))
                to.at(x, y) = colour;
}

drawing mirrored(const drawing &from) {
    drawing result = from;
    for (int y = 0; y < from.height; y++)
        std::reverse(result.colours.begin() + y * from.width, result.colours.begin() + (y + 1) * from.width);
    return result;
}

drawing part(const drawing &from, int x, int y, int width, int height) {
    drawing result(width, height);
    for (int row = 0; row < height; row++)
        std::copy_n(from.colours.begin() + (y + row) * from.width + x, width, result.colours.begin() + row * width);
    return result;
}

picture doubled(const drawing &from) {
    picture result;
    for (const u32 colour : from.colours) result.insert(result.end(), 2, colour);
    return result;
}

void put(drawing &to, const drawing &what, point corner) {
    for (int y = 0; y < what.height; y++)
        for (int x = 0; x < what.width; x++)
            if (const u32 colour = what.colours[y * what.width + x]; colour != key)
                to.at(static_cast<int>(corner.x) + x, static_cast<int>(corner.y) + y) = colour;
}
