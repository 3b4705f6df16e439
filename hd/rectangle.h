// A part of a picture.
#pragma once
#include <algorithm>

#include "hd/lanes.h"

struct rectangle {
    int x0, y0, x1, y1; // the ends lie behind the last pixels
};

// What depends on a part when every pixel depends on those around it. Its columns are those of whole lanes.
inline rectangle grown(const rectangle &r, int reach, int width, int height) {
    return {std::max(r.x0 - reach, 0) / lane_count * lane_count, std::max(r.y0 - reach, 0),
            std::min((r.x1 + reach + lane_count - 1) / lane_count * lane_count, width), std::min(r.y1 + reach, height)};
}
