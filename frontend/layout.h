// Where the picture stands in the window. Whatever its number of pixels, it is meant to be seen at 4:3.
#pragma once
#include <vector>

struct window_size {
    int width, height;
    bool operator==(const window_size &) const = default;
};

// A rectangle in the window, at times larger than it, and the part of the picture that fills it.
struct picture_quad {
    double left, top, width, height; // in the window's pixels
    double part_left = 0, part_top = 0, part_width = 1, part_height = 1;
};
struct picture_layout {
    window_size window;
    picture_quad picture;
    std::vector<picture_quad> sides; // beside it: the same picture, covering the window, blurred
};
picture_layout host_layout(window_size window, int aspect);

struct pixel_rectangle {
    int left, top, width, height;
};
pixel_rectangle host_fit(window_size window);                                        // the largest of 4:3
pixel_rectangle host_seen_part(const picture_layout &layout, int width, int height); // of a picture of that size
