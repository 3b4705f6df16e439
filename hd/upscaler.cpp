#include "hd/upscaler.h"

#include <algorithm>
#include <cstdlib>
#include <utility>

#include "hd/cartoon.h"
#include "hd/scale2x.h"
#include "hd/worker_pool.h"

constexpr int width = 768, height = 240;

static u32 upscale_half_src[height][width / 2];
static u32 upscale_stage1[2 * height][width];
static u32 upscale_stage2[hd_height][hd_width];
static u32 cartoon_out[hd_height][hd_width];
static u32 upscale_out[hd_height][hd_width]; // a copy, for the caller to draw on

// Many pictures have half the width: every pixel comes twice. They are scaled from one of the two.
enum picture_kind { no_picture = -1, half_width, full_width };

// The last picture, of which all the above was made.
static struct {
    u32 upscale_prev_input[height][width];
    picture_kind upscale_kind;
    int upscale_low_fields; // pictures without detail since the last one that had full width for certain
    int upscale_last_mode;
} last;

void hd_upscale_init() {
    hd_pool_start();
    last.upscale_kind = no_picture;
    last.upscale_low_fields = 0;
}

// Detail shows at once that a picture has full width. Only half a second without detail shows that it has not.
static picture_kind recognise(const u32 *picture) {
    constexpr int pairs = width * height / 2, fields_without_detail = 30;
    int unequal = 0;
    for (int i = 0; i < pairs; i++) unequal += picture[2 * i] != picture[2 * i + 1];

    if (unequal * 250 >= pairs) {
        last.upscale_low_fields = 0;
        return full_width;
    }
    if (last.upscale_kind == no_picture) return half_width;
    if (unequal * 1000 >= pairs) return last.upscale_kind;
    return ++last.upscale_low_fields < fields_without_detail ? last.upscale_kind : half_width;
}

static void hd_upscale_region(const u32 *picture, const rectangle &part, picture_kind kind, int mode) {
    constexpr u32 rgb = 0xFFFFFF;
    rectangle doubled;
    if (kind == full_width) {
        doubled = {part.x0, 2 * part.y0, part.x1, 2 * part.y1};
        for (int y = doubled.y0; y < doubled.y1; y++)
            for (int x = part.x0; x < part.x1; x++) upscale_stage1[y][x] = picture[y / 2 * width + x] & rgb;
    } else {
        const rectangle half = {part.x0 / 2, part.y0, (part.x1 + 1) / 2, part.y1};
        for (int y = half.y0; y < half.y1; y++)
            for (int x = half.x0; x < half.x1; x++) upscale_half_src[y][x] = picture[y * width + 2 * x] & rgb;
        doubled = hd_scale2x(upscale_half_src[0], width / 2, height, upscale_stage1[0], half);
    }
    const rectangle scaled = hd_scale2x(upscale_stage1[0], width, 2 * height, upscale_stage2[0], doubled);
    if (mode == 2) hd_cartoon_post(upscale_stage2[0], cartoon_out[0], scaled);
}

// Changes are looked for in bands of rows.
constexpr int band = 16;

struct columns {
    int x0, x1; // x1 is 0 when there are none
};
static columns changed_columns(const u32 *picture, int top) {
    columns changed{width, 0};
    for (int y = top; y < top + band; y++) {
        const u32 *const now = picture + y * width, *const before = last.upscale_prev_input[y];
        if (std::equal(now, now + width, before)) continue;
        int x0 = 0, x1 = width;
        while (now[x0] == before[x0]) x0++;
        while (now[x1 - 1] == before[x1 - 1]) x1--;
        changed = {std::min(changed.x0, x0), std::max(changed.x1, x1)};
    }
    return changed;
}

// Changed bands that follow each other are one part.
template <class Scale> static void for_changed_parts(const u32 *picture, const Scale &scale) {
    constexpr rectangle nothing{width, 0, 0, 0};
    rectangle part = nothing;
    for (int top = 0; top < height; top += band) {
        const auto [x0, x1] = changed_columns(picture, top);
        if (x1) part = {std::min(part.x0, x0), part.y1 ? part.y0 : top, std::max(part.x1, x1), top + band};
        const bool ends = !x1 || top + band == height;
        if (part.y1 && ends) scale(std::exchange(part, nothing));
    }
}

hd_picture hd_upscale_frame(u32 *frame, int frame_width, int frame_height, int mode) {
    if (mode == 0 || frame_width != width || frame_height != height) return {frame, frame_width, frame_height};

    static const bool upscale_full_always = std::getenv("VX_UPSCALE_FULL");
    const picture_kind kind = recognise(frame);
    const auto scale = [&](const rectangle &part) { hd_upscale_region(frame, part, kind, mode); };
    if (kind != last.upscale_kind || mode != last.upscale_last_mode || upscale_full_always)
        scale({0, 0, width, height});
    else for_changed_parts(frame, scale);

    std::copy_n(frame, width * height, last.upscale_prev_input[0]);
    last.upscale_kind = kind;
    last.upscale_last_mode = mode;

    const auto &result = mode == 2 ? cartoon_out : upscale_stage2;
    hd_parallel_for(hd_height, [&](int first, int end) { std::copy(result[first], result[end], upscale_out[first]); });
    return {upscale_out[0], hd_width, hd_height};
}
