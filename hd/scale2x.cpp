#include "hd/scale2x.h"

#include <algorithm>
#include <utility>

#include "hd/lanes.h"
#include "hd/worker_pool.h"

constexpr int reach = 2; // how far around a pixel the scaler looks

// A row of the picture taken apart: its colours, and the brightness and tints of YUV with the weights that they have in
// the difference of two pixels. It goes on at both ends with the outermost pixel.
enum plane { blue, green, red, weighted_y, weighted_u, weighted_v, plane_count };

// How much two neighbours differ is asked for again and again, so it is found out once for each pair.
enum pair { side_by_side, one_below, falling, rising, pair_count };

constexpr int margin = lane_count;
using row_plane = i16[margin + scale2x_widest + margin];
struct split_row {
    row_plane planes[plane_count];
    row_plane distances[pair_count]; // of this row's pixels and those below, each at its left pixel
};

static void hd_yuv_row(split_row &row, const u32 *picture_row, int width, int x0, int x1) {
    for (int x = x0; x < x1; x++) {
        const i32 r = picture_row[x] >> 16 & 0xFF, g = picture_row[x] >> 8 & 0xFF, b = picture_row[x] & 0xFF;
        row.planes[blue][margin + x] = static_cast<i16>(b);
        row.planes[green][margin + x] = static_cast<i16>(g);
        row.planes[red][margin + x] = static_cast<i16>(r);

        // Exact for all colours, and faster than whole numbers.
        const auto thousandths = [=](float of_red, float of_green, float of_blue) {
            const float sum =
                of_red * static_cast<float>(r) + of_green * static_cast<float>(g) + of_blue * static_cast<float>(b);
            return static_cast<i32>(sum * 0.001f);
        };
        row.planes[weighted_y][margin + x] = static_cast<i16>(48 * thousandths(299, 587, 114));
        row.planes[weighted_u][margin + x] = static_cast<i16>(7 * thousandths(-169, -331, 500));
        row.planes[weighted_v][margin + x] = static_cast<i16>(6 * thousandths(500, -419, -81));
    }
    for (auto &plane : row.planes) {
        if (x0 == 0) std::fill_n(plane, margin, plane[margin]);
        if (x1 == width) std::fill_n(plane + margin + width, margin, plane[margin + width - 1]);
    }
}

// Eight pixels side by side.
struct pixels {
    lanes planes[plane_count];
};

static pixels load_pixels(const split_row &row, int x) {
    pixels p;
    for (int i = 0; i < plane_count; i++) p.planes[i] = load_lanes(&row.planes[i][margin + x]);
    return p;
}

static lanes distance(const pixels &p, const pixels &q) {
    return difference(p.planes[weighted_y], q.planes[weighted_y]) +
           difference(p.planes[weighted_u], q.planes[weighted_u]) +
           difference(p.planes[weighted_v], q.planes[weighted_v]);
}

static void compare_neighbours(split_row &upper, const split_row &lower, int x0, int x1) {
    for (int x = x0 - reach; x < x1 + reach; x += lane_count) {
        const pixels p = load_pixels(upper, x), right = load_pixels(upper, x + 1);
        const pixels below = load_pixels(lower, x), diagonal = load_pixels(lower, x + 1);
        store_lanes(&upper.distances[side_by_side][margin + x], distance(p, right));
        store_lanes(&upper.distances[one_below][margin + x], distance(p, below));
        store_lanes(&upper.distances[falling][margin + x], distance(p, diagonal));
        store_lanes(&upper.distances[rising][margin + x], distance(right, below));
    }
}

static lanes differs(const pixels &p, const pixels &q) {
    return (p.planes[red] != q.planes[red]) | (p.planes[green] != q.planes[green]) | (p.planes[blue] != q.planes[blue]);
}

static void store_side_by_side(u32 *to, const colours &left, const colours &right) {
    colours first, second;
    for (int i = 0; i < 3; i++) {
        const lanes l = left.channels[i], r = right.channels[i];
        first.channels[i] = __builtin_shufflevector(l, r, 0, 8, 1, 9, 2, 10, 3, 11);
        second.channels[i] = __builtin_shufflevector(l, r, 4, 12, 5, 13, 6, 14, 7, 15);
    }
    store_colours(to, first);
    store_colours(to + lane_count, second);
}

static void blend(colours &cell, const colours &with, lanes quarters) {
    for (int i = 0; i < 3; i++) cell.channels[i] += quarters * (with.channels[i] - cell.channels[i]) / 4;
}

// Every pixel becomes four cells. Where an edge passes between the pixel and the one diagonally below, the cell in that
// corner takes on the colour beyond the edge, and when the edge is flat or steep, the cell beside it does so a little.
// The same is done for the other corners, with all directions turned.
static void scale_pixels(const split_row *const rows[], int x, u32 *upper, u32 *lower) {
    enum { top_left, top_right, bottom_left, bottom_right };
    constexpr int corner_cell[] = {bottom_right, bottom_left, top_left, top_right};
    constexpr int left_cell[] = {bottom_left, top_left, top_right, bottom_right};
    constexpr int up_cell[] = {top_right, bottom_right, bottom_left, top_left};

    colours cells[4];
    for (colours &cell : cells)
        for (int i = 0; i < 3; i++) cell.channels[i] = load_lanes(&rows[0]->planes[i][margin + x]);

#pragma GCC unroll 4
    for (int turn = 0; turn < 4; turn++) {
        struct place {
            int x, y;
        };
        const auto turned = [&](place p) {
            for (int i = 0; i < turn; i++) p = {-p.y, p.x};
            return p;
        };
        const auto at = [&](place p) { return load_pixels(*rows[turned(p).y], x + turned(p).x); };
        const auto between = [&](place p, place q) {
            p = turned(p), q = turned(q);
            if (p.y > q.y) std::swap(p, q);
            const pair direction = p.y == q.y ? side_by_side : p.x == q.x ? one_below : p.x < q.x ? falling : rising;
            return load_lanes(&rows[p.y]->distances[direction][margin + x + std::min(p.x, q.x)]);
        };
        //      b  c
        //   d  e  f  f4
        //   g  h  i  i4
        //      h5 i5
        constexpr place b{0, -1}, c{1, -1}, d{-1, 0}, e{0, 0}, f{1, 0}, f4{2, 0};
        constexpr place g{-1, 1}, h{0, 1}, i{1, 1}, i4{2, 1}, h5{0, 2}, i5{1, 2};

        // There is an edge when the pixels differ less along it,
        //     ec + eg + if4 + ih5 + 4 hf,
        // than across, hd + hi5 + fi4 + fb + 4 ei. Such sums need 17 bits, a quarter of their difference does not.
        const lanes one_half = between(e, c) - between(h, d) + between(e, g) - between(h, i5);
        const lanes other_half = between(i, f4) - between(f, i4) + between(i, h5) - between(f, b);
        const lanes mean = (one_half & other_half) + ((one_half ^ other_half) >> 1);
        const lanes edge = (mean >> 1) < between(e, i) - between(h, f);
        if (!any(edge)) continue;

        const lanes towards_f = between(e, f) <= between(e, h);
        colours beyond;
        for (int p = 0; p < 3; p++) beyond.channels[p] = towards_f ? at(f).planes[p] : at(h).planes[p];

        const lanes fg = distance(at(f), at(g)), hc = distance(at(h), at(c));
        const lanes flat = (hc >= 2 * fg) & differs(at(g), at(e)) & differs(at(g), at(d));
        const lanes steep = (fg >= 2 * hc) & differs(at(c), at(e)) & differs(at(c), at(b));
        const lanes either = flat ^ steep;
        blend(cells[corner_cell[turn]], beyond, edge & (2 - either));
        blend(cells[left_cell[turn]], beyond, edge & either & flat & 1);
        blend(cells[up_cell[turn]], beyond, edge & either & steep & 1);
    }
    store_side_by_side(upper, cells[top_left], cells[top_right]);
    store_side_by_side(lower, cells[bottom_left], cells[bottom_right]);
}

rectangle hd_scale2x(const u32 *from, int width, int height, u32 *to, const rectangle &changed) {
    const rectangle area = grown(changed, reach, width, height), needed = grown(area, reach, width, height);
    hd_parallel_for(area.y1 - area.y0, [&](int first, int end) {
        split_row rows[8]; // the last ones, each in the place y & 7
        const auto row = [&](int y) { return &rows[y & 7]; };
        const auto split = [&](int y) {
            const u32 *const picture_row = from + std::clamp(y, 0, height - 1) * width;
            hd_yuv_row(*row(y), picture_row, width, needed.x0, needed.x1);
        };
        first += area.y0, end += area.y0;
        split(first - reach);
        for (int newest = first - reach + 1; newest < end + reach; newest++) {
            split(newest);
            compare_neighbours(*row(newest - 1), *row(newest), area.x0, area.x1);
            const int y = newest - reach;
            if (y < first) continue;
            const split_row *const around[] = {row(y - 2), row(y - 1), row(y), row(y + 1), row(y + 2)};
            u32 *const upper = to + 2 * y * 2 * width, *const lower = upper + 2 * width;
            for (int x = area.x0; x < area.x1; x += lane_count)
                scale_pixels(around + reach, x, upper + 2 * x, lower + 2 * x);
        }
    });
    return {2 * area.x0, 2 * area.y0, 2 * area.x1, 2 * area.y1};
}
