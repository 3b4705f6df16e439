// The two-stage upscaler: 768 x 240 to 1536 x 960.
#pragma once
#include "runtime/machine/cpu.h"

struct hd_picture {
    u32 *pixels;
    int width, height;
};

void hd_upscale_init(); // starts the worker pool too

// In mode 1 or 2, Cartoon HD or Cartoon HD+. The caller can draw on the result. Mode 0 gives the frame itself.
hd_picture hd_upscale_frame(u32 *frame, int width, int height, int mode);
