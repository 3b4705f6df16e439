#include "hd/cartoon.h"

#include "hd/worker_pool.h"

// Rows go on at both ends with the outermost pixel.
constexpr int margin = lane_count;
static i16 cartoon_box[hd_height][hd_width]; // the brightness of five pixels in a row
static u32 cartoon_outline[hd_height][margin + hd_width + margin];

static lanes luma(const colours &c) {
    const auto [blue, green, red] = c.channels;
    return (lanes)((77 * as_unsigned(red) + 150 * as_unsigned(green) + 29 * as_unsigned(blue)) >> 8);
}

static void hd_box_row(const u32 *pixels, i16 *box, int x0, int x1) {
    i16 row[margin + hd_width + margin];
    i16 *const brightness = row + margin;
    for (int x = std::max(x0 - margin, 0); x < std::min(x1 + margin, hd_width); x += lane_count)
        store_lanes(brightness + x, luma(load_colours(pixels + x)));
    if (x0 == 0) std::fill_n(row, margin, brightness[0]);
    if (x1 == hd_width) std::fill_n(brightness + hd_width, margin, brightness[hd_width - 1]);

    for (int x = x0; x < x1; x += lane_count) {
        lanes sum{};
        for (int dx = -2; dx <= 2; dx++) sum += load_lanes(brightness + x + dx);
        store_lanes(box + x, sum);
    }
}

// What is darker than the 25 pixels around it becomes darker still.
static void hd_outline_row(const u32 *pixels, int y, int x0, int x1) {
    u32 *const outline = cartoon_outline[y] + margin;
    for (int x = x0; x < x1; x += lane_count) {
        lanes sum{};
        for (int dy = -2; dy <= 2; dy++) sum += load_lanes(&cartoon_box[std::clamp(y + dy, 0, hd_height - 1)][x]);
        colours c = load_colours(pixels + x);
        const lanes darker = sum / 25 - luma(c);
        const lanes factor = 256 - smaller(3 * larger(darker, lanes{} + 10) - 30, lanes{} + 77);
        for (lanes &channel : c.channels) channel = (lanes)(as_unsigned(channel) * as_unsigned(factor) >> 8);
        store_colours(outline + x, c);
    }
    if (x0 == 0) outline[-1] = outline[0];
    if (x1 == hd_width) outline[hd_width] = outline[hd_width - 1];
}

// Every pixel moves away from the mean of its four neighbours, the less the more they differ themselves.
static void hd_sharpen_row(u32 *result, int y, int x0, int x1) {
    const u32 *const centre = cartoon_outline[y] + margin;
    const u32 *const above = cartoon_outline[std::max(y - 1, 0)] + margin;
    const u32 *const below = cartoon_outline[std::min(y + 1, hd_height - 1)] + margin;
    for (int x = x0; x < x1; x += lane_count) {
        const colours up = load_colours(above + x), down = load_colours(below + x);
        const colours left = load_colours(centre + x - 1), right = load_colours(centre + x + 1);
        const lanes u = luma(up), d = luma(down), l = luma(left), r = luma(right);
        const lanes contrast = larger(larger(u, d), larger(l, r)) - smaller(smaller(u, d), smaller(l, r));
        const lanes strength = (contrast != 0) & larger(6 - contrast / 32, lanes{} + 1);

        colours c = load_colours(centre + x);
        for (int i = 0; i < 3; i++) {
            const lanes mean = (up.channels[i] + down.channels[i] + left.channels[i] + right.channels[i]) >> 2;
            const lanes sharper = c.channels[i] + (c.channels[i] - mean) * strength / 16;
            c.channels[i] = smaller(larger(sharper, lanes{}), lanes{} + 255);
        }
        store_colours(result + x, c);
    }
}

void hd_cartoon_post(const u32 *picture, u32 *result, const rectangle &changed) {
    const auto for_rows = [](const rectangle &area, const auto &work) {
        hd_parallel_for(area.y1 - area.y0, [&](int first, int end) {
            for (int y = area.y0 + first; y < area.y0 + end; y++) work(y, area.x0, area.x1);
        });
    };
    const rectangle outlined = grown(changed, 2, hd_width, hd_height);
    const rectangle sharpened = grown(outlined, 1, hd_width, hd_height);
    for_rows({outlined.x0, changed.y0, outlined.x1, changed.y1},
             [&](int y, int x0, int x1) { hd_box_row(picture + y * hd_width, cartoon_box[y], x0, x1); });
    for_rows(outlined, [&](int y, int x0, int x1) { hd_outline_row(picture + y * hd_width, y, x0, x1); });
    for_rows(sharpened, [&](int y, int x0, int x1) { hd_sharpen_row(result + y * hd_width, y, x0, x1); });
}
