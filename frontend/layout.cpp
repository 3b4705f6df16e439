/*
 * Two centred 4:3 rectangles are compared, one as wide as the window and one as high. The smaller
 * lies inside it, the larger covers it, and the aspect setting chooses between them. Where the
 * larger one overhangs, host_seen_part turns the overhang back into pixels of the picture.
 */
#include "frontend/layout.h"

#include <cmath>

#include "frontend/settings.h"

picture_layout host_layout(window_size window, int aspect) {
    const double width = window.width, height = window.height;
    const auto centred = [&](double w, double h) { return picture_quad{(width - w) / 2, (height - h) / 2, w, h}; };
    const picture_quad by_width = centred(width, width * 3 / 4), by_height = centred(height * 4 / 3, height);
    const bool wide = by_height.width < width; // wider than 4:3
    const picture_quad &inside = wide ? by_height : by_width, &covering = wide ? by_width : by_height;

    if (aspect == stretch_to_fill) return {window, centred(width, height), {}};
    if (aspect == zoom_to_fill) return {window, covering, {}};
    // In a window no wider than 4:3 the difference is 0, and there are no sides to fill.
    if (aspect == plain_sides || width - inside.width < 1) return {window, inside, {}};

    picture_quad left = {0, 0, inside.left, height};
    // A window of 1920 by 1080 has sides 240 wide and a covering picture of 1920 by 1440 at top
    // -180: part_top is 180 / 1440 = 0.125 and part_width 240 / 1920 = 0.125.
    left.part_top = -covering.top / covering.height;
    left.part_width = left.width / covering.width;
    left.part_height = left.height / covering.height;
    picture_quad right = left;
    right.left = width - right.width;
    right.part_left = 1 - right.part_width;
    return {
        window, inside, {left, right}
    };
}

pixel_rectangle host_seen_part(const picture_layout &layout, int width, int height) {
    const auto beyond = [](double edge, double size, int pixels) { // the window's, on either side
        // Rounded up, so that a row or column partly hidden does not count as seen.
        return edge < 0 ? static_cast<int>(std::ceil(-edge / size * pixels)) : 0;
    };
    const int left = beyond(layout.picture.left, layout.picture.width, width);
    const int top = beyond(layout.picture.top, layout.picture.height, height);
    return {left, top, width - 2 * left, height - 2 * top};
}

pixel_rectangle host_fit(window_size window) {
    const bool wide = window.width * 3 / 4 > window.height;
    const int width = wide ? window.height * 4 / 3 : window.width, height = wide ? window.height : window.width * 3 / 4;
    return {(window.width - width) / 2, (window.height - height) / 2, width, height};
}
