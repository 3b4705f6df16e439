#include "hd/block_search.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "tests/disc/test_pictures.h"

constexpr int width = 768, height = 240;

static picture scrolled(const picture &from, int dx, int dy) {
    picture to(from.size());
    for (int y = 0; y < height; y++)
        for (int x = 0; x < width; x++)
            to[y * width + x] = from[std::clamp(y - dy, 0, height - 1) * width + std::clamp(x - dx, 0, width - 1)];
    return to;
}

static picture between(const picture &a, const picture &b, float moment) {
    picture result(a.size());
    hd_block_render(result.data(), a.data(), b.data(), moment);
    return result;
}

TEST(BlockSearch, MovesWhatMovesAsAWhole) {
    picture a = photograph();
    for (std::size_t i = 0; i < a.size(); i++)
        a[i] ^= i * 0x9E3779B1 >> 27; // some grain, by which blocks are known again
    const picture b = scrolled(a, 8, 2);
    hd_block_motion(a.data(), b.data());
    EXPECT_TRUE(between(a, b, 0) == a);
    EXPECT_TRUE(between(a, b, 1) == b);

    const picture middle = between(a, b, 0.5f), expected = scrolled(a, 4, 1);
    int wrong = 0;
    for (int y = 16; y < height - 16; y++)
        for (int x = 32; x < width - 32; x++) wrong += middle[y * width + x] != expected[y * width + x];
    EXPECT_EQ(wrong, 0);
}

TEST(BlockSearch, LeavesStandingWhatItCannotFollow) {
    const picture scene = photograph();
    picture dot_before = scene, dot_after = scene;
    for (int y = 100; y < 106; y++) {
        std::fill_n(&dot_before[y * width + 300], 12, 0xFFFFFF);
        std::fill_n(&dot_after[y * width + 308], 12, 0xFFFFFF);
    }
    const struct {
        const char *what;
        picture a, b;
    } cases[] = {
        {"nothing changes",       scene,      scene         },
        {"too little moves",      dot_before, dot_after     },
        {"another scene follows", scene,      line_drawing()},
    };
    for (const auto &[what, a, b] : cases) {
        hd_block_motion(a.data(), b.data());
        EXPECT_TRUE(between(a, b, 0.25f) == a) << what;
        EXPECT_TRUE(between(a, b, 0.75f) == a) << what;
    }
}
