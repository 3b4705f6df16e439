#include "hd/block_search.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <vector>

#include "hd/lanes.h"
#include "hd/worker_pool.h"

constexpr int width = 768, height = 240;

// Pictures are compared by their brightness at half the width, where most have their real pixels. Blocks are square there.
constexpr int luma_width = width / 2, block_size = 8;
constexpr int columns = luma_width / block_size, rows = height / block_size;
constexpr int block_width = 2 * block_size; // in the picture

using luma_picture = i16[height][luma_width];
static luma_picture bs_luma_a, bs_luma_b;

// For a first, coarse search everything has half that size. Beside the pictures there is room to read.
constexpr int small_size = block_size / 2, small_width = luma_width / 2, small_height = height / 2, small_margin = 24;
using small_picture = i16[small_height][small_margin + small_width + small_margin];
static small_picture bs_small_a, bs_small_b;

struct displacement {
    int dx, dy;
    bool operator==(const displacement &) const = default;
};

enum block_state { unchanged, moved, changed };
static struct block {
    block_state state = unchanged;
    displacement from = {}; // a moved block: where its content was in A, from its place in B
    int zero_sad = 0;       // how much it differs from A in its own place
    bool confirmed = false; // by neighbours that move alike
    bool grouped = false;
} blocks[rows][columns];
static bool bs_no_motion;

constexpr int no_match = 1 << 29; // more than any two blocks differ

// ---- analysis

static void reduce(const u32 *picture, luma_picture &luma, small_picture &small) {
    hd_parallel_for(small_height, [&](int first, int end) {
        for (int y = 2 * first; y < 2 * end; y++) {
            for (int x = 0; x < luma_width; x++) {
                const u32 pixel = picture[y * width + 2 * x];
                luma[y][x] = static_cast<i16>(
                    (77 * (pixel >> 16 & 0xFF) + 150 * (pixel >> 8 & 0xFF) + 29 * (pixel & 0xFF)) >> 8);
            }
        }
        for (int y = first; y < end; y++) {
            const i16 *const upper = luma[2 * y], *const lower = luma[2 * y + 1];
            for (int x = 0; x < small_width; x++)
                small[y][small_margin + x] =
                    static_cast<i16>((upper[2 * x] + upper[2 * x + 1] + lower[2 * x] + lower[2 * x + 1]) >> 2);
        }
    });
}

// The sum of all differences between a block of B and its content in A.
static int hd_block_sad(int column, int row, displacement from) {
    static_assert(block_size == lane_count);
    const int x = column * block_size, y = row * block_size, ax = x + from.dx, ay = y + from.dy;
    if (ax < 0 || ax + block_size > luma_width || ay < 0 || ay + block_size > height) return no_match;
    lanes sums{};
    for (int i = 0; i < block_size; i++)
        sums += difference(load_lanes(&bs_luma_b[y + i][x]), load_lanes(&bs_luma_a[ay + i][ax]));
    int sum = 0;
    for (int i = 0; i < lane_count; i++) sum += sums[i];
    return sum;
}

// How much a small block differs from eight places side by side, row by row, until all have reached a limit.
struct row_sums {
    lanes sums[small_size];
    int rows = 0;

    i16 first_to_reach(i16 limit, int place) const {
        int row = 0;
        while (row < rows - 1 && sums[row][place] < limit) row++;
        return sums[row][place];
    }
};
using small_block = lanes[small_size][small_size]; // each pixel for all places

constexpr i16 no_small_match = 0x7FFF;

static row_sums compare(const small_block &block, int x, int y, i16 limit) {
    row_sums result;
    lanes sum{};
    do {
        const int row = result.rows++;
        for (int i = 0; i < small_size && y + row < small_height; i++)
            sum += difference(block[row][i], load_lanes(&bs_small_a[y + row][small_margin + x + i]));
        if (y + row >= small_height) sum = lanes{} + no_small_match;
        result.sums[row] = sum;
    } while (result.rows < small_size && any(sum < limit));
    return result;
}

// A place counts with the first sum that reaches the least one so far. Of equal ones the nearest is taken.
static displacement coarse_search(int column, int row) {
    constexpr int most_dx = 12, most_dy = 8;
    const int x = column * small_size, y = row * small_size;
    const int first_dx = std::max(-most_dx, -x), last_dx = std::min(most_dx, small_width - small_size - x);
    const auto length = [](displacement d) { return std::abs(d.dx) + std::abs(d.dy); };
    small_block block;
    for (int i = 0; i < small_size; i++)
        for (int j = 0; j < small_size; j++) block[i][j] = lanes{} + bs_small_b[y + i][small_margin + x + j];

    displacement best{};
    i16 least = no_small_match;
    for (int dy = std::max(-most_dy, -y); dy <= most_dy; dy++) {
        for (int dx = -most_dx; dx <= most_dx; dx += lane_count) {
            const row_sums found = compare(block, x + dx, y + dy, least);
            lanes good = found.sums[found.rows - 1] < least;
            for (int i = 0; i < found.rows; i++) good |= found.sums[i] == least;
            if (!any(good)) continue;

            for (int i = std::max(first_dx - dx, 0); i < lane_count && dx + i <= last_dx; i++) {
                const displacement from{dx + i, dy};
                const i16 difference = found.first_to_reach(least, i);
                if (difference > least || (difference == least && length(from) >= length(best))) continue;
                least = difference;
                best = from;
            }
        }
    }
    return best;
}

static block search(const u32 *a, const u32 *b, int column, int row) {
    const auto same = [&](int line) {
        const int at = (row * block_size + line) * width + column * block_width;
        return std::equal(a + at, a + at + block_width, b + at);
    };
    int line = 0;
    while (line < block_size && same(line)) line++;
    if (line == block_size) return {};

    const displacement coarse = coarse_search(column, row);
    block found{.state = changed, .zero_sad = hd_block_sad(column, row, {})};
    int least = no_match;
    for (int dy = 2 * coarse.dy - 1; dy <= 2 * coarse.dy + 1; dy++) {
        for (int dx = 2 * coarse.dx - 1; dx <= 2 * coarse.dx + 1; dx++) {
            const int difference = hd_block_sad(column, row, {dx, dy});
            if (difference < least) least = difference, found.from = {dx, dy};
        }
    }
    if (found.from != displacement{} && least <= 128 && 8 * least < found.zero_sad) found.state = moved;
    return found;
}

// Calls visit(block, column, row) for the up to eight blocks around one, in rows from the top left.
template <class Visit> static void visit_neighbours(int column, int row, const Visit &visit) {
    for (int y = std::max(row - 1, 0); y <= std::min(row + 1, rows - 1); y++)
        for (int x = std::max(column - 1, 0); x <= std::min(column + 1, columns - 1); x++)
            if (x != column || y != row) visit(blocks[y][x], x, y);
}

template <class Visit> static void visit_all(const Visit &visit) {
    for (int row = 0; row < rows; row++)
        for (int column = 0; column < columns; column++) visit(blocks[row][column], column, row);
}

// Alone a block may have found its like by chance.
static void confirm() {
    visit_all([](block &b, int column, int row) {
        int alike = 0;
        visit_neighbours(column, row,
                         [&](const block &other, int, int) { alike += other.state == moved && other.from == b.from; });
        b.confirmed = b.state == moved && alike >= 2;
    });
    visit_all([](block &b, int, int) {
        if (b.state == moved && !b.confirmed) b.state = changed;
    });
}

// Blocks beside a moving group often belong to it, though something else in them has changed too.
static void fill_from_neighbours() {
    constexpr displacement sides[] = {
        {1,  0 },
        {-1, 0 },
        {0,  1 },
        {0,  -1}
    };
    visit_all([&](block &b, int column, int row) {
        if (b.state != changed) return;
        for (const auto [dx, dy] : sides) {
            const int x = column + dx, y = row + dy;
            if (x < 0 || x >= columns || y < 0 || y >= rows || !blocks[y][x].confirmed) continue;
            if (2 * hd_block_sad(column, row, blocks[y][x].from) >= b.zero_sad) continue;
            b.state = moved;
            b.from = blocks[y][x].from;
            return;
        }
    });
}

// The changed blocks that touch each other, starting with one.
static std::vector<block *> collect_group(int column, int row) {
    struct place {
        int column, row;
    };
    std::vector<block *> group;
    std::vector<place> open{
        {column, row}
    };
    blocks[row][column].grouped = true;
    while (!open.empty()) {
        const place next = open.back();
        open.pop_back();
        group.push_back(&blocks[next.row][next.column]);
        visit_neighbours(next.column, next.row, [&](block &other, int x, int y) {
            if (other.state == unchanged || other.grouped) return;
            other.grouped = true;
            open.push_back({x, y});
        });
    }
    return group;
}

static displacement most_frequent(const std::vector<block *> &group) {
    displacement best{};
    long most = 0;
    for (const block *candidate : group) {
        if (candidate->state != moved || candidate->from == best) continue;
        const auto alike = [&](const block *b) { return b->state == moved && b->from == candidate->from; };
        const long count = std::ranges::count_if(group, alike);
        if (count > most) most = count, best = candidate->from;
    }
    return best;
}

// A group moves as a whole or not at all.
static void accept_groups() {
    bs_no_motion = true;
    visit_all([](block &b, int column, int row) {
        if (b.state == unchanged || b.grouped) return;
        const std::vector<block *> group = collect_group(column, row);
        const auto moving = std::ranges::count(group, moved, &block::state);
        if (10 * moving < 9 * static_cast<long>(group.size())) {
            for (block *member : group) member->state = changed;
            return;
        }
        const displacement common = most_frequent(group);
        for (block *member : group)
            if (member->state == changed) member->state = moved, member->from = common;
        bs_no_motion = false;
    });
}

void hd_block_motion(const u32 *a, const u32 *b) {
    reduce(a, bs_luma_a, bs_small_a);
    reduce(b, bs_luma_b, bs_small_b);
    hd_parallel_for(rows, [&](int first, int end) {
        for (int row = first; row < end; row++)
            for (int column = 0; column < columns; column++) blocks[row][column] = search(a, b, column, row);
    });
    confirm();
    fill_from_neighbours();
    accept_groups();
}

// ---- in-between pictures

static void copy_block(u32 *to, int to_x, int to_y, const u32 *from, int x, int y) {
    for (int i = 0; i < block_size; i++) {
        for (int j = 0; j < block_width; j++) {
            const bool inside = to_x + j >= 0 && to_x + j < width && to_y + i >= 0 && to_y + i < height;
            if (inside) to[(to_y + i) * width + to_x + j] = from[(y + i) * width + x + j];
        }
    }
}

void hd_block_render(u32 *output, const u32 *a, const u32 *b, float moment) {
    std::copy_n(bs_no_motion || moment < 1 ? a : b, width * height, output);
    if (bs_no_motion || moment <= 0 || moment >= 1) return;

    // What a moved block leaves shows as it does in B.
    visit_all([&](const block &moving, int column, int row) {
        const int x = column * block_width + 2 * moving.from.dx, y = row * block_size + moving.from.dy;
        if (moving.state == moved) copy_block(output, x, y, b, x, y);
    });
    visit_all([&](const block &moving, int column, int row) {
        if (moving.state != moved) return;
        const int x = column * block_width, y = row * block_size;
        const long back_x = std::lround(2 * moving.from.dx * (1 - moment)),
                   back_y = std::lround(moving.from.dy * (1 - moment));
        copy_block(output, x + static_cast<int>(back_x), y + static_cast<int>(back_y), b, x, y);
    });
}
