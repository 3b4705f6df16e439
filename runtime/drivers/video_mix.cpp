// The mixer makes a line of the picture of the decoded lines of both planes.
//
// What the rules depend on changes only where a region begins. Between two such places a whole span of pixels is mixed at
// once. The loops over pixels and colour components are written so that the compiler can turn them into vector
// instructions; they are what a field costs.
#include <algorithm>

#include "runtime/drivers/video.h"
#include "runtime/drivers/video_state.h"

constexpr int full_weight = 63;
constexpr u8 black_level = 16, half_level = 126, white_level = 235;
constexpr u32 black = 0x101010;

static u32 backdrop_colour() {
    const u32 bits = video.regs.backdrop, level = bits & 8 ? white_level : half_level;
    return (bits & 4 ? level : black_level) << 16 | (bits & 2 ? level : black_level) << 8 |
           (bits & 1 ? level : black_level);
}

// ---- regions: from a place in the line on, one changes a flag for the transparency, or a plane's weight
//
// The bits of a region's word:
//
//     0-9    where it begins, in pixels of the picture
//     10-15  the weight            21  whose: that of plane A or B    22  it changes
//     16     flag 0 or 1           20  the flag's new value           23  it changes
//
// Where 20 to 23 are all 0, there is no region.

static struct {
    bool flags[2]; // carried on from line to line
    int weights[2];
} mixer;

struct region {
    int x;
    u32 word;
    int flag;
};

// From left to right; where several begin at one place, by number.
static int active_regions(region (&found)[8]) {
    int count = 0;
    for (int i = 0; i < 8; i++) {
        const u32 word = video.regs.regions[i];
        const int x = word & 0x3FF;
        if (!(word >> 20 & 15) || x >= frame_width) continue;
        int place = count++;
        for (; place > 0 && found[place - 1].x > x; place--) found[place] = found[place - 1];
        found[place] = {x, word, video.regs.icm & icm_regions_by_number ? i >= 4 : static_cast<int>(word >> 16 & 1)};
    }
    return count;
}

static void enter_region(const region &region) {
    const u32 word = region.word, weight = word >> 10 & 63;
    if (word >> 23 & 1) mixer.flags[region.flag] = word >> 20 & 1;
    if (word >> 22 & 1) mixer.weights[word >> 21 & 1] = weight;
}

// ---- transparency

enum transparency_source : u8 { always = 1, colour_key = 2, pixel_bit = 4, region_flag_0 = 8, region_flag_1 = 16 };

// A plane is transparent where one of these is 1, and in modes 8 to 15 where one of them is 0.
constexpr u8 transparency_modes[8] = {
    always, colour_key, pixel_bit, region_flag_0, region_flag_1, region_flag_0 | colour_key, region_flag_1 | colour_key,
    0,
};

// Transparent are the pixels that have this value in the bits that count, or all the others.
struct transparency {
    u32 value, bits;
    bool others;

    // All bits where the plane is transparent, none where it is seen.
    u32 mask(u32 pixel) const { return (((pixel ^ value) & bits) == 0 ? ~0u : 0) ^ (others ? ~0u : 0); }
};

static transparency transparency_of(int plane) {
    const u32 mode = video.regs.tcr >> 8 * plane & 15, sources = transparency_modes[mode & 7];
    const plane_regs &regs = video.regs.planes[plane];
    const bool inverted = mode & 8;
    if (!video_decoded[plane].width) return {0, 0, false};
    if (sources & always) return {0, 0, inverted};
    if (sources & region_flag_0 && mixer.flags[0] != inverted) return {0, 0, false};
    if (sources & region_flag_1 && mixer.flags[1] != inverted) return {0, 0, false};
    if (sources & colour_key) return {regs.key, ~regs.key_mask & 0xFCFCFC, inverted};
    if (sources & pixel_bit) return {transparency_bit, transparency_bit, inverted};
    return {0, 0, true};
}

// ---- spans of pixels

// A weighted component lies between black and itself; what the division leaves falls towards black.
static void weigh(u32 *out, const u32 *pixels, int count, int weight) {
    u8 *to = reinterpret_cast<u8 *>(out);
    const u8 *from = reinterpret_cast<const u8 *>(pixels);
    const i16 share = weight * 32768 / full_weight + 1; // of 32768, a little more than exact
    for (int i = 0; i < 4 * count; i++) {
        const i16 twice = 2 * (from[i] - black_level), below_black = twice < 0;
        to[i] = black_level + (twice * share >> 16) + below_black;
    }
}

// A plane in a span of the line: its pixels as decoded, which tell where it is transparent, and as weighted.
struct layer {
    const u32 *pixels, *colours;
    transparency hidden;
};

static layer layer_of(int plane, int from, int count, u32 *weighted) {
    const u32 *pixels = video_decoded[plane].pixels + from;
    const int weight = mixer.weights[plane];
    if (weight == full_weight) return {pixels, pixels, transparency_of(plane)};
    weigh(weighted, pixels, count, weight);
    return {pixels, weighted, transparency_of(plane)};
}

static u32 choose(u32 mask, u32 colour, u32 other) { return (colour & mask) | (other & ~mask); }

static void overlay_planes(u32 *out, int count, layer front, layer back, u32 backdrop) {
    for (int i = 0; i < count; i++) {
        const u32 behind = choose(back.hidden.mask(back.pixels[i]), backdrop, back.colours[i]);
        out[i] = choose(front.hidden.mask(front.pixels[i]), behind, front.colours[i]);
    }
}

// A transparent plane adds nothing to the other. Where both are transparent, the backdrop stands in for A.
static void add_planes(u32 *out, int count, layer a, layer b, u32 backdrop) {
    u32 parts[2][frame_width];
    for (int i = 0; i < count; i++) {
        const u32 a_hidden = a.hidden.mask(a.pixels[i]), b_hidden = b.hidden.mask(b.pixels[i]);
        parts[0][i] = choose(a_hidden, choose(b_hidden, backdrop, black), a.colours[i]);
        parts[1][i] = choose(b_hidden, black, b.colours[i]);
    }
    u8 *sum = reinterpret_cast<u8 *>(out);
    const u8 *as = reinterpret_cast<const u8 *>(parts[0]), *bs = reinterpret_cast<const u8 *>(parts[1]);
    for (int i = 0; i < 4 * count; i++)
        sum[i] = std::clamp<i16>(as[i] + bs[i], 2 * black_level, white_level + black_level) - black_level;
}

static void mix_span(u32 *out, int from, int to) {
    const int count = to - from;
    u32 weighted[2][frame_width];
    const layer a = layer_of(0, from, count, weighted[0]), b = layer_of(1, from, count, weighted[1]);
    const bool additive = !(video.regs.tcr >> 23 & 1), b_in_front = (video.regs.plane_order & 7) == 1;
    if (additive) add_planes(out, count, a, b, backdrop_colour());
    else if (b_in_front) overlay_planes(out, count, b, a, backdrop_colour());
    else overlay_planes(out, count, a, b, backdrop_colour());
}

// The picture's colours reach from 0 to 255: a level of 219 becomes 255, and all others grow with it.
static void to_full_range(u32 *pixels, int count) {
    constexpr u32 growth = (255 - 219) * 65536 / 219 + 1; // of 65536; exact, since no level is above 219
    u8 *components = reinterpret_cast<u8 *>(pixels);
    for (int i = 0; i < 4 * count; i++) {
        const i16 level = std::clamp<i16>(components[i], black_level, white_level) - black_level;
        components[i] = level + (level * growth >> 16);
    }
}

static void double_pixels(u32 *out, const u32 *pixels, int count) {
    for (int x = 0; x < count; x++) out[2 * x] = out[2 * x + 1] = pixels[x];
}

// From one place in the picture's line to another. Nearly always a decoded pixel covers two of the picture, and is mixed
// once for both. A region may begin between them.
static void show_span(u32 *line, int from, int to, int decoded_width) {
    if (from == to) return;
    u32 mixed[frame_width];
    if (decoded_width == frame_width) {
        mix_span(line + from, from, to);
        to_full_range(line + from, to - from);
        return;
    }
    const int first = from / 2, end = (to + 1) / 2;
    mix_span(mixed, first, end);
    to_full_range(mixed, end - first);
    const u32 before = line[2 * first];
    double_pixels(line + 2 * first, mixed, end - first);
    if (from & 1) line[2 * first] = before;
}

// ---- lines

// With mosaic on, the colour of every so many pixels is held for those that follow.
static void hold_colours(decoded_line &line, const plane_regs &regs) {
    const int factor = regs.mosaic_factor & 0xFF, step = factor * line.width / 384;
    if (!regs.mosaic_on || factor <= 1) return;
    u32 held = 0;
    for (int x = 0, next = 0; x < line.width; x++) {
        if (x == next) held = line.pixels[x] & 0xFFFFFF, next += step;
        line.pixels[x] = held | (line.pixels[x] & transparency_bit);
    }
}

static void widen(decoded_line &line) {
    if (line.width != 384) return;
    u32 narrow[384];
    std::copy_n(line.pixels, 384, narrow);
    double_pixels(line.pixels, narrow, 384);
    line.width = 768;
}

void video_mix_line(int y) {
    if (y == 0) mixer = {};
    for (int plane : {0, 1}) {
        mixer.weights[plane] = video.regs.planes[plane].weight;
        hold_colours(video_decoded[plane], video.regs.planes[plane]);
    }
    auto &[a, b] = video_decoded;
    if (a.width == 768) widen(b);
    if (b.width == 768) widen(a);
    const int width = std::max(a.width, b.width);

    u32 *line = frame_buffer + y * frame_width;
    region regions[8];
    const int region_count = active_regions(regions);
    int x = 0;
    for (int i = 0; i < region_count; i++) {
        show_span(line, x, regions[i].x, width);
        x = regions[i].x;
        enter_region(regions[i]);
    }
    show_span(line, x, frame_width, width);
}

u32 video_clut_rgb(int index) {
    u32 colour = video.regs.clut[index];
    to_full_range(&colour, 1);
    return colour;
}
