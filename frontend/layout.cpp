#include "frontend/layout.h"

#include "frontend/settings.h"

picture_layout host_layout(window_size window, int aspect) {
    const double width = window.width, height = window.height;
    const picture_quad whole = {width, height}, by_width = {width, width * 3 / 4}, by_height = {height * 4 / 3, height};
    const bool wide = by_height.width < width; // wider than 4:3
    const picture_quad &inside = wide ? by_height : by_width, &covering = wide ? by_width : by_height;

    if (aspect == stretch_to_fill) return {window, whole, {}};
    if (aspect == zoom_to_fill) return {window, covering, {}};
    if (aspect == plain_sides || width - inside.width < 1) return {window, inside, {}};

    picture_quad backdrop = whole; // shows what the window sees of the covering picture
    backdrop.part_width = width / covering.width;
    backdrop.part_height = height / covering.height;
    backdrop.left = (1 - backdrop.part_width) / 2;
    backdrop.top = (1 - backdrop.part_height) / 2;
    return {window, inside, backdrop};
}

window_rectangle host_fit(window_size window) {
    const bool wide = window.width * 3 / 4 > window.height;
    const int width = wide ? window.height * 4 / 3 : window.width, height = wide ? window.height : window.width * 3 / 4;
    return {(window.width - width) / 2, (window.height - height) / 2, width, height};
}
