#include "tests/disc/test_pictures.h"

#include <algorithm>
#include <cmath>
#include <cstring>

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
            const vector ray = unit({(x - width / 2) / 300.0, (height / 2 - y) / 150.0, 1});
            vector colour = vector{0.5, 0.7, 0.9} * (0.6 + ray.y);
            double nearest = 1e9;
            if (ray.y < 0) {
                nearest = -1 / ray.y;
                const vector at = ray * nearest;
                const bool light_tile = (static_cast<int>(std::floor(at.x) + std::floor(at.z)) & 1) != 0;
                colour = vector{1, 0.95, 0.9} * ((light_tile ? 0.8 : 0.3) / (1 + 0.05 * nearest));
            }
            for (const auto &ball : balls) {
                const double along = dot(ray, ball.centre), inside = along * along - dot(ball.centre, ball.centre) + 1;
                const double distance = along - std::sqrt(std::max(inside, 0.0));
                if (inside < 0 || distance > nearest) continue;
                nearest = distance;
                const vector normal = ray * distance + ball.centre * -1;
                const double shade = std::max(dot(normal, light), 0.0);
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
            const double hill = 150 + 25 * std::sin(u / 40), head = std::hypot(u - 120 - moment, v - 90);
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

// ---- lettering: strokes on a grid of 4 x 6, as places (column, row) one after the other, a blank between strokes

static const char *strokes_of(char c) {
    static constexpr const char *letters[] = {
        "062046 1434",
        "000636454433413000 0333",
        "4130100105163645",
        "00063645413000",
        "40000646 0333",
        "400006 0333",
        "413010010516364543 4323",
        "0006 4046 0343",
        "2026",
        "4045361605",
        "0006 400346",
        "000646",
        "0600234046",
        "06004640",
        "100105163645413010",
        "06003041423303",
        "100105163645413010 2446",
        "06003041423303 2346",
        "413010010213334445361605",
        "0040 2026",
        "000516364540",
        "002640",
        "0016233640",
        "0046 4006",
        "002340 2326",
        "00400646",
    };
    static constexpr const char *digits[] = {
        "100105163645413010 1432",     "112026",   "01103041420646",
        "0110304142334445361605 1333", "36300444", "400003334445361605",
        "4130100105163645443303",      "004016",   "100102133342413010 1304051636454433",
        "051636454130100102133343",
    };
    if (c >= 'A' && c <= 'Z') return letters[c - 'A'];
    if (c >= '0' && c <= '9') return digits[c - '0'];
    if (c == '.') return "2626";
    if (c == ',') return "2617";
    if (c == ':') return "2323 2626";
    return "";
}

// How far a place is from the nearest stroke of a text, all in picture lines. Letters are 6 lines high.
static double distance_to_text(const char *text, double x, double y) {
    constexpr double advance = 6;
    double nearest = 1e9;
    const int first = std::clamp(static_cast<int>(x / advance) - 1, 0, static_cast<int>(std::strlen(text)));
    for (int i = first; text[i] && i < first + 3; i++) {
        const char *stroke = strokes_of(text[i]);
        for (; stroke[0] && stroke[1]; stroke += stroke[2] == ' ' ? 3 : 2) {
            if (!stroke[2] || stroke[2] == ' ') continue;
            const double ax = stroke[0] - '0' + i * advance, ay = stroke[1] - '0';
            const double dx = stroke[2] - '0' + i * advance - ax, dy = stroke[3] - '0' - ay;
            const double along =
                std::clamp(((x - ax) * dx + (y - ay) * dy) / std::max(dx * dx + dy * dy, 1e-9), 0.0, 1.0);
            nearest = std::min(nearest, std::hypot(x - ax - along * dx, y - ay - along * dy));
        }
    }
    return nearest;
}

static u32 blend(u32 from, u32 to, double share) {
    u32 result = 0;
    for (int shift : {16, 8, 0}) {
        const double a = from >> shift & 255, b = to >> shift & 255;
        result |= static_cast<u32>(a + (b - a) * std::clamp(share, 0.0, 1.0)) << shift;
    }
    return result;
}

// Bright letters with a dark edge. A line is as high as 2.4 pixels are wide. On the key there are no blends with it.
void write(picture &to, const char *text, double left, double top, double size, u32 upper, u32 lower) {
    const double scale = size / 6, stroke = 0.45, edge = stroke + 1.6 / scale;
    for (int y = std::max(top - 3.0, 0.0); y < std::min<double>(top + size + 3, height); y++) {
        for (int x = 0; x < width; x++) {
            u32 &pixel = to[y * width + x];
            const double v = (y - top) / scale;
            const double distance = distance_to_text(text, (x / 2.4 - left) / scale, v);
            const double inside = (stroke - distance) * scale + 0.5, around = (edge - distance) * scale + 0.5;
            if (pixel != key) pixel = blend(pixel, 0x181028, around * 0.8);
            else if (around > 0.5) pixel = 0x181028;
            if (inside > 0) pixel = blend(pixel, blend(upper, lower, v / 6), inside);
        }
    }
}
