#include "frontend/layout.h"

#include <algorithm>

#include "frontend/settings.h"

picture_layout host_layout(window_size window, int aspect) {
    const double width = window.width, height = window.height;
    const picture_quad by_width = {width, width * 3 / 4}, by_height = {height * 4 / 3, height};
    const bool wide = by_height.width < width; // wider than 4:3
    const picture_quad &inside = wide ? by_height : by_width, &covering = wide ? by_width : by_height;

    if (aspect == stretch_to_fill)
        return {
            false, {      },
             { width, height}
        };
    if (aspect == zoom_to_fill) return {false, {}, covering};

    // The backdrop shows what the window sees of the covering picture.
    const double part_width = width / covering.width, part_height = height / covering.height;
    const picture_quad backdrop = {width, height, (1 - part_width) / 2, (1 - part_height) / 2, part_width, part_height};
    return {aspect == blurred_sides && width - inside.width >= 1, backdrop, inside};
}

window_rectangle host_fit(window_size window) {
    const bool wide = window.width * 3 / 4 > window.height;
    const int width = wide ? window.height * 4 / 3 : window.width, height = wide ? window.height : window.width * 3 / 4;
    return {(window.width - width) / 2, (window.height - height) / 2, width, height};
}
