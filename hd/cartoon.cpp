#include "hd/cartoon.h"

#include "hd/worker_pool.h"

// Rows go on at both ends with the outermost pixel.
constexpr int margin = lane_count;
using wide_row = i16[margin + hd_width + margin];

static lanes luma(const colours &c) {
    const auto [blue, green, red] = c.channels;
    return (lanes)((77 * as_unsigned(red) + 150 * as_unsigned(green) + 29 * as_unsigned(blue)) >> 8);
}

static void extend(i16 *row, int x0, int x1) {
    if (x0 == 0) std::fill_n(row, margin, row[margin]);
    if (x1 == hd_width) std::fill_n(row + margin + hd_width, margin, row[margin + hd_width - 1]);
}

// The brightness of five pixels in a row.
static void hd_box_row(const u32 *pixels, i16 *box, int x0, int x1) {
    wide_row row;
    i16 *const brightness = row + margin;
    for (int x = std::max(x0 - margin, 0); x < std::min(x1 + margin, hd_width); x += lane_count)
        store_lanes(brightness + x, luma(load_colours(pixels + x)));
    extend(row, x0, x1);

    for (int x = x0; x < x1; x += lane_count) {
        lanes sum{};
        for (int dx = -2; dx <= 2; dx++) sum += load_lanes(brightness + x + dx);
        store_lanes(box + x, sum);
    }
}

// A row with its outlines, taken apart.
struct outlined_row {
    wide_row channels[3], brightness;
};

// What is darker than the 25 pixels around it becomes darker still: for each level beyond 10 it loses 3/256 of its light,
// and 77/256 at most.
static void hd_outline_row(const u32 *pixels, const i16 *const boxes[5], outlined_row &outline, int x0, int x1) {
    for (int x = x0; x < x1; x += lane_count) {
        lanes sum{};
        for (int i = 0; i < 5; i++) sum += load_lanes(boxes[i] + x);
        colours c = load_colours(pixels + x);
        const lanes darker = sum / 25 - luma(c);
        const lanes factor = 256 - smaller(3 * larger(darker, lanes{} + 10) - 30, lanes{} + 77);
        for (lanes &channel : c.channels) channel = (lanes)(as_unsigned(channel) * as_unsigned(factor) >> 8);
        for (int i = 0; i < 3; i++) store_lanes(&outline.channels[i][margin + x], c.channels[i]);
        store_lanes(&outline.brightness[margin + x], luma(c));
    }
    for (wide_row &channel : outline.channels) extend(channel, x0, x1);
    extend(outline.brightness, x0, x1);
}

// Every pixel moves away from the mean of its four neighbours, the less the more they differ themselves.
static void hd_sharpen_row(const outlined_row &above, const outlined_row &centre, const outlined_row &below,
                           u32 *result, int x0, int x1) {
    for (int x = x0; x < x1; x += lane_count) {
        const int at = margin + x;
        const lanes u = load_lanes(&above.brightness[at]), d = load_lanes(&below.brightness[at]);
        const lanes l = load_lanes(&centre.brightness[at - 1]), r = load_lanes(&centre.brightness[at + 1]);
        const lanes contrast = larger(larger(u, d), larger(l, r)) - smaller(smaller(u, d), smaller(l, r));
        const lanes strength = (contrast != 0) & larger(6 - (contrast >> 5), lanes{} + 1);

        colours c;
        for (int i = 0; i < 3; i++) {
            const i16 *const row = &centre.channels[i][at];
            const lanes around = load_lanes(&above.channels[i][at]) + load_lanes(&below.channels[i][at]) +
                                 load_lanes(row - 1) + load_lanes(row + 1);
            const lanes pixel = load_lanes(row), sharper = pixel + (pixel - (around >> 2)) * strength / 16;
            c.channels[i] = smaller(larger(sharper, lanes{}), lanes{} + 255);
        }
        store_colours(result + x, c);
    }
}

void hd_cartoon_post(const u32 *picture, u32 *result, const rectangle &changed) {
    constexpr int box_reach = 2, reach = box_reach + 1;
    const rectangle area = grown(changed, reach, hd_width, hd_height), needed = grown(area, 1, hd_width, hd_height);
    hd_parallel_for(area.y1 - area.y0, [&](int first, int end) {
        i16 boxes[8][hd_width]; // the last ones of both kinds, each in the place of its row's lowest bits
        outlined_row outlines[4];
        const auto pixels = [&](int y) { return picture + std::clamp(y, 0, hd_height - 1) * hd_width; };
        const auto box = [&](int y) { return boxes[y & 7]; };
        const auto outline = [&](int y) -> outlined_row & { return outlines[std::clamp(y, 0, hd_height - 1) & 3]; };

        first += area.y0, end += area.y0;
        for (int newest = first - reach; newest < end + reach; newest++) {
            hd_box_row(pixels(newest), box(newest), needed.x0, needed.x1);
            const int outlined = newest - box_reach, sharpened = newest - reach;
            if (outlined < first - 1) continue;
            if (outlined >= 0 && outlined < hd_height) {
                const i16 *const around[] = {box(outlined - 2), box(outlined - 1), box(outlined), box(outlined + 1),
                                             box(outlined + 2)};
                hd_outline_row(pixels(outlined), around, outline(outlined), needed.x0, needed.x1);
            }
            if (sharpened < first) continue;
            hd_sharpen_row(outline(sharpened - 1), outline(sharpened), outline(sharpened + 1),
                           result + sharpened * hd_width, area.x0, area.x1);
        }
    });
}
