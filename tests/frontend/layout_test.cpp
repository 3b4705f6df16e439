/*
 * Checks where a 4:3 picture lands in windows of other shapes. host_layout gives the picture's
 * place and, for blurred_sides, the two strips beside it; host_seen_part takes that layout and
 * says which pixels of the picture remain visible. host_fit is tested apart from them, as it works
 * in whole pixels. Expected values follow from the window's size alone, so no window is opened.
 */
#include "frontend/layout.h"

#include <gtest/gtest.h>

#include "frontend/settings.h"

TEST(Layout, EveryAspectModePlacesThePicture) {
    // Fitting 1280 x 720 by height gives 720 * 4 / 3 = 960 in width. Zooming fits the other way,
    // 1280 * 3 / 4 = 960 in height, and lets the rest hang over. Sides exist only for
    // blurred_sides in a window wider than 4:3, for which one pixel more is enough.
    const struct {
        window_size window;
        aspect_mode aspect;
        double width, height;
        bool has_sides;
    } cases[] = {
        {{1280, 720}, blurred_sides,   960,  720, true },
        {{1280, 720}, plain_sides,     960,  720, false},
        {{1280, 720}, stretch_to_fill, 1280, 720, false},
        {{1280, 720}, zoom_to_fill,    1280, 960, false},
        {{600, 900},  blurred_sides,   600,  450, false}, // higher than 4:3
        {{600, 900},  plain_sides,     600,  450, false},
        {{600, 900},  zoom_to_fill,    1200, 900, false},
        {{800, 600},  blurred_sides,   800,  600, false},
        {{801, 600},  blurred_sides,   800,  600, true },
    };
    for (const auto &expected : cases) {
        const picture_layout layout = host_layout(expected.window, expected.aspect);
        SCOPED_TRACE(testing::Message() << expected.window.width << " x " << expected.window.height << ", "
                                        << host_aspect_name(expected.aspect));
        EXPECT_DOUBLE_EQ(layout.picture.width, expected.width);
        EXPECT_DOUBLE_EQ(layout.picture.height, expected.height);
        EXPECT_EQ(!layout.sides.empty(), expected.has_sides);
    }
}

TEST(Layout, TheSidesShowWhatAPictureBehindWouldShowThere) {
    // The picture behind is the zoomed one, 1280 x 960, with 120 cut off at the top. A strip of
    // 160 therefore shows 160 / 1280 = 0.125 of its width, from 120 / 960 = 0.125 down, and 720 /
    // 960 = 0.75 of its height.
    const picture_layout layout = host_layout({1280, 720}, blurred_sides);
    EXPECT_DOUBLE_EQ(layout.picture.left, 160);
    ASSERT_EQ(layout.sides.size(), 2u);
    for (const picture_quad &side : layout.sides) {
        // Compares addresses, so the loop must go by reference; a copy would never be the first
        // element.
        const bool is_left = &side == &layout.sides[0];
        EXPECT_DOUBLE_EQ(side.left, is_left ? 0 : 1120);
        EXPECT_DOUBLE_EQ(side.top, 0);
        EXPECT_DOUBLE_EQ(side.width, 160);
        EXPECT_DOUBLE_EQ(side.height, 720);
        EXPECT_DOUBLE_EQ(side.part_left, is_left ? 0 : 0.875);
        EXPECT_DOUBLE_EQ(side.part_top, 0.125);
        EXPECT_DOUBLE_EQ(side.part_width, 0.125);
        EXPECT_DOUBLE_EQ(side.part_height, 0.75);
    }
}

TEST(Layout, WhatOfThePictureIsSeenDependsOnTheWindow) {
    // Zoomed into 600 x 900 the picture is 1200 wide and loses 300 on either side, which is 300 /
    // 1200 * 1536 = 384 pixels. A window without any size counts as seeing everything.
    const struct {
        window_size window;
        aspect_mode aspect;
        pixel_rectangle expected; // of 1536 x 960
    } cases[] = {
        {{1280, 720}, blurred_sides,   {0, 0, 1536, 960}  },
        {{1280, 720}, stretch_to_fill, {0, 0, 1536, 960}  },
        {{1280, 720}, zoom_to_fill,    {0, 120, 1536, 720}},
        {{600, 900},  zoom_to_fill,    {384, 0, 768, 960} },
        {{0, 0},      zoom_to_fill,    {0, 0, 1536, 960}  }, // minimised
    };
    for (const auto &[window, aspect, expected] : cases) {
        const pixel_rectangle seen = host_seen_part(host_layout(window, aspect), 1536, 960);
        SCOPED_TRACE(testing::Message() << window.width << " x " << window.height << ", " << host_aspect_name(aspect));
        EXPECT_EQ(seen.left, expected.left);
        EXPECT_EQ(seen.top, expected.top);
        EXPECT_EQ(seen.width, expected.width);
        EXPECT_EQ(seen.height, expected.height);
    }
}

TEST(Layout, TheSimplePresenterFitsWholePixels) {
    // Fractions are cut off: 601 * 3 / 4 is 450 and leaves (900 - 450) / 2 = 225 above. In a
    // window of one pixel the height becomes 0, which callers have to expect.
    const struct {
        window_size window;
        pixel_rectangle expected;
    } cases[] = {
        {{1280, 720}, {160, 0, 960, 720}},
        {{601, 900},  {0, 225, 601, 450}},
        {{800, 600},  {0, 0, 800, 600}  },
        {{1, 1},      {0, 0, 1, 0}      },
    };
    for (const auto &[window, expected] : cases) {
        const pixel_rectangle place = host_fit(window);
        EXPECT_EQ(place.left, expected.left);
        EXPECT_EQ(place.top, expected.top);
        EXPECT_EQ(place.width, expected.width);
        EXPECT_EQ(place.height, expected.height);
    }
}
