// Makes pictures twice as large along their edges: what was a staircase becomes a line.
#pragma once
#include "hd/rectangle.h"

constexpr int scale2x_widest = 768;

// Scales what depends on the changed part of a picture, and returns where that lies in the result. The width is a multiple
// of 8.
rectangle hd_scale2x(const u32 *from, int width, int height, u32 *to, const rectangle &changed);
