// Cartoon HD+: what the upscaler made becomes a drawing with strong outlines and sharp edges.
#pragma once
#include "hd/rectangle.h"

constexpr int hd_width = 1536, hd_height = 960;

void hd_cartoon_post(const u32 *picture, u32 *result, const rectangle &changed);
