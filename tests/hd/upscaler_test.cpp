#include "hd/upscaler.h"

#include <algorithm>
#include <cstdlib>
#include <random>
#include <gtest/gtest.h>

#include "hd/cartoon.h"
#include "hd/worker_pool.h"
#include "tests/disc/test_pictures.h"

// The upscaler as it is described, one pixel after the other.
namespace plain {

struct canvas {
    int width, height;
    picture pixels;

    canvas(int width, int height) : width(width), height(height), pixels(width * height) {}
    u32 &operator()(int x, int y) { return pixels[y * width + x]; }
    u32 at(int x, int y) const { return pixels[std::clamp(y, 0, height - 1) * width + std::clamp(x, 0, width - 1)]; }
};

int channel(u32 pixel, int i) { return pixel >> 8 * i & 0xFF; }
int luma(u32 pixel) { return (77 * channel(pixel, 2) + 150 * channel(pixel, 1) + 29 * channel(pixel, 0)) >> 8; }

template <class Function> u32 each_channel(const Function &function) {
    return static_cast<u32>(function(0) | function(1) << 8 | function(2) << 16);
}

struct sample {
    u32 rgb;
    int y, u, v;
};
sample sampled(u32 rgb) {
    const int r = channel(rgb, 2), g = channel(rgb, 1), b = channel(rgb, 0);
    return {rgb, (299 * r + 587 * g + 114 * b) / 1000, (500 * b - 331 * g - 169 * r) / 1000,
            (500 * r - 419 * g - 81 * b) / 1000};
}
int distance(const sample &p, const sample &q) {
    return 48 * std::abs(p.y - q.y) + 7 * std::abs(p.u - q.u) + 6 * std::abs(p.v - q.v);
}

u32 blend(u32 p, u32 q, int quarters) {
    return each_channel([&](int i) { return channel(p, i) + quarters * (channel(q, i) - channel(p, i)) / 4; });
}

canvas scale2x(const canvas &from) {
    canvas to(2 * from.width, 2 * from.height);
    std::vector<sample> samples;
    for (const u32 pixel : from.pixels) samples.push_back(sampled(pixel));
    for (int y = 0; y < from.height; y++) {
        for (int x = 0; x < from.width; x++) {
            u32 n[] = {from.at(x, y), from.at(x, y), from.at(x, y), from.at(x, y)};
            for (int turn = 0; turn < 4; turn++) {
                const auto p = [&](int dx, int dy) {
                    const int turned[][2] = {
                        {dx,  dy },
                        {-dy, dx },
                        {-dx, -dy},
                        {dy,  -dx}
                    };
                    const int px = std::clamp(x + turned[turn][0], 0, from.width - 1);
                    return samples[std::clamp(y + turned[turn][1], 0, from.height - 1) * from.width + px];
                };
                const sample e = p(0, 0), b = p(0, -1), c = p(1, -1), d = p(-1, 0), f = p(1, 0), g = p(-1, 1),
                             h = p(0, 1);
                const sample i = p(1, 1), f4 = p(2, 0), i4 = p(2, 1), h5 = p(0, 2), i5 = p(1, 2);
                const int along =
                    distance(e, c) + distance(e, g) + distance(i, f4) + distance(i, h5) + 4 * distance(h, f);
                const int across =
                    distance(h, d) + distance(h, i5) + distance(f, i4) + distance(f, b) + 4 * distance(e, i);
                if (along >= across) continue;
                const u32 px = distance(e, f) <= distance(e, h) ? f.rgb : h.rgb;
                const int ke = distance(f, g), ki = distance(h, c);
                const bool left = ki >= 2 * ke && g.rgb != e.rgb && g.rgb != d.rgb,
                           up = ke >= 2 * ki && c.rgb != e.rgb && c.rgb != b.rgb;
                u32 &corner = n[std::array{3, 2, 0, 1}[turn]];
                u32 &left_cell = n[std::array{2, 0, 1, 3}[turn]], &up_cell = n[std::array{1, 3, 2, 0}[turn]];
                corner = blend(corner, px, left != up ? 3 : 2);
                if (left && !up) left_cell = blend(left_cell, px, 1);
                if (up && !left) up_cell = blend(up_cell, px, 1);
            }
            for (int i = 0; i < 4; i++) to(2 * x + i % 2, 2 * y + i / 2) = n[i];
        }
    }
    return to;
}

canvas cartoon(const canvas &from) {
    canvas outline = from, result = from;
    for (int y = 0; y < from.height; y++) {
        for (int x = 0; x < from.width; x++) {
            int sum = 0;
            for (int i = 0; i < 25; i++) sum += luma(from.at(x + i % 5 - 2, y + i / 5 - 2));
            const int darker = sum / 25 - luma(from.at(x, y));
            if (darker <= 10) continue;
            const int factor = 256 - std::min(3 * darker - 30, 77);
            outline(x, y) = each_channel([&](int i) { return channel(from.at(x, y), i) * factor >> 8; });
        }
    }
    for (int y = 0; y < from.height; y++) {
        for (int x = 0; x < from.width; x++) {
            const u32 centre = outline.at(x, y);
            const u32 around[] = {outline.at(x, y - 1), outline.at(x, y + 1), outline.at(x - 1, y),
                                  outline.at(x + 1, y)};
            const auto [darkest, brightest] =
                std::minmax({luma(around[0]), luma(around[1]), luma(around[2]), luma(around[3])});
            const int strength = std::max(1, 6 - (brightest - darkest) / 32);
            result(x, y) = darkest == brightest ? centre : each_channel([&](int i) {
                int mean = 0;
                for (const u32 neighbour : around) mean += channel(neighbour, i);
                return std::clamp(channel(centre, i) + (channel(centre, i) - (mean >> 2)) * strength / 16, 0, 255);
            });
        }
    }
    return result;
}

canvas upscale(const picture &from, bool half_width) {
    canvas first(half_width ? 384 : 768, half_width ? 240 : 480);
    for (int y = 0; y < first.height; y++)
        for (int x = 0; x < first.width; x++) first(x, y) = from[half_width ? y * 768 + 2 * x : y / 2 * 768 + x];
    return scale2x(half_width ? scale2x(first) : first);
}

} // namespace plain

static picture upscale(picture from, int mode) {
    const hd_picture result = hd_upscale_frame(from.data(), 768, 240, mode);
    EXPECT_EQ(result.width, hd_width);
    EXPECT_EQ(result.height, hd_height);
    return {result.pixels, result.pixels + hd_width * hd_height};
}

static picture noise_of_half_width() {
    std::mt19937 random(1);
    picture result(768 * 240);
    for (int i = 0; i < 768 * 240; i++) result[i] = i & 1 ? result[i - 1] : random() & 0xFFFFFF;
    return result;
}

TEST(Upscaler, EqualsItsPlainVersion) {
    const struct {
        const char *name;
        picture from;
        bool half_width;
    } cases[] = {
        {"photograph",   photograph(),          false},
        {"line drawing", line_drawing(),        true },
        {"noise",        noise_of_half_width(), true },
    };
    for (const auto &[name, from, half_width] : cases) {
        SCOPED_TRACE(name);
        const plain::canvas scaled = plain::upscale(from, half_width);
        const picture cartoon = plain::cartoon(scaled).pixels;
        hd_upscale_init();
        EXPECT_TRUE(upscale(from, 1) == scaled.pixels) << "Cartoon HD";
        EXPECT_TRUE(upscale(from, 2) == cartoon) << "Cartoon HD+";
        hd_upscale_init();
        pool_threads = 1;
        EXPECT_TRUE(upscale(from, 2) == cartoon) << "on one thread";
    }
}

// Seams would show where only a part is scaled again.
TEST(Upscaler, ScalesChangedPartsAsIfAllWereNew) {
    std::mt19937 random(2);
    const auto below = [&](int n) { return static_cast<int>(random() % n); };
    for (const bool half_width : {false, true}) {
        picture now = half_width ? line_drawing() : photograph();
        hd_upscale_init();
        upscale(now, 2);
        for (int change = 0; change < 12; change++) {
            const int x0 = below(768), y0 = below(240), x1 = std::min(x0 + 1 + below(90), 768),
                      y1 = std::min(y0 + 1 + below(40), 240);
            for (int y = y0; y < y1; y++)
                for (int x = x0; x < x1; x++)
                    now[y * 768 + x] = half_width && x & 1 ? now[y * 768 + x - 1] : random() & 0xFFFFFF;
            now[below(2) * 239 * 768 + below(2) * 766] ^= half_width ? 0 : 0xFFFFFF; // and a corner
            const picture in_parts = upscale(now, 2);
            hd_upscale_init();
            ASSERT_TRUE(in_parts == upscale(now, 2)) << x0 << "," << y0 << " to " << x1 << "," << y1;
        }
    }
}

TEST(Upscaler, RecognisesPicturesOfHalfWidth) {
    const picture detailed = photograph(), doubled = line_drawing();
    hd_upscale_init();
    const picture as_half = upscale(doubled, 1);
    const picture as_full = upscale(detailed, 1);
    for (int i = 1; i < 30; i++) ASSERT_FALSE(upscale(doubled, 1) == as_half) << i;
    EXPECT_TRUE(upscale(doubled, 1) == as_half);
    EXPECT_TRUE(upscale(detailed, 1) == as_full);
}

TEST(Upscaler, ReturnsWhatItDoesNotScale) {
    hd_upscale_init();
    picture from(1536 * 960);
    for (const auto &[width, height, mode] : {
             std::array{768,  240, 0},
             {384,  240, 2},
             {1536, 960, 1}
    }) {
        const hd_picture result = hd_upscale_frame(from.data(), width, height, mode);
        EXPECT_EQ(result.pixels, from.data());
        EXPECT_EQ(result.width, width);
        EXPECT_EQ(result.height, height);
    }
}
