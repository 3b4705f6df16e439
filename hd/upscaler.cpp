#include "hd/upscaler.h"

void hd_upscale_init() {}
hd_picture hd_upscale_frame(u32 *frame, int width, int height, int) { return {frame, width, height}; }
