#include "tests/disc/coded_pictures.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <limits>
#include <map>
#include <unordered_map>

constexpr int full_width = 768, width = 384, height = 240;

// ---- colours

pixels halved(const picture &from) {
    pixels result(from.size() / 2);
    for (std::size_t i = 0; i < result.size(); i++) result[i] = from[2 * i];
    return result;
}

static int difference(u32 a, u32 b) {
    int sum = 0;
    for (int c : {0, 1, 2}) sum += (component(a, c) - component(b, c)) * (component(a, c) - component(b, c));
    return sum;
}

static std::size_t nearest(const pixels &palette, u32 colour) {
    return std::ranges::min_element(palette, {}, [=](u32 c) { return difference(c, colour); }) - palette.begin();
}

// It takes up the colour that it lacks most until it is full, and then settles where most pixels are.
pixels palette_of(const pixels &source, std::size_t size) {
    std::map<u32, u64> counts;
    for (u32 colour : source)
        if (colour != key) counts[colour]++;
    std::map<u32, int> misses;
    for (const auto &[colour, count] : counts) misses[colour] = std::numeric_limits<int>::max();
    pixels palette;
    while (palette.size() < size) {
        const auto lacking = std::ranges::max_element(misses, {}, [](const auto &miss) { return miss.second; });
        if (lacking->second == 0) break;
        palette.push_back(lacking->first);
        for (auto &[colour, miss] : misses) miss = std::min(miss, difference(colour, palette.back()));
    }
    for (int round = 0; round < 4; round++) {
        std::vector<std::array<u64, 4>> sums(palette.size()); // and how many
        for (const auto &[colour, count] : counts) {
            auto &sum = sums[nearest(palette, colour)];
            for (int c : {0, 1, 2}) sum[c] += component(colour, c) * count;
            sum[3] += count;
        }
        for (std::size_t i = 0; i < palette.size(); i++)
            if (const auto [blue, green, red, n] = sums[i]; n) palette[i] = red / n << 16 | green / n << 8 | blue / n;
    }
    palette.push_back(key);
    return palette;
}

// A pattern that the eye does not see makes up for colours that the palette does not have.
std::vector<u8> indices(const pixels &source, int line_width, const pixels &palette, double pattern_strength) {
    static constexpr int pattern[4][4] = {
        {0,  8,  2,  10},
        {12, 4,  14, 6 },
        {3,  11, 1,  9 },
        {15, 7,  13, 5 }
    };
    std::unordered_map<u32, u8> found;
    std::vector<u8> result;
    for (int i = 0; i < static_cast<int>(source.size()); i++) {
        const double offset = (pattern[i / line_width % 4][i % line_width % 4] - 7.5) * pattern_strength;
        u32 wanted = 0;
        for (int c : {0, 1, 2})
            wanted |= static_cast<u32>(std::clamp(component(source[i], c) + offset, 0.0, 255.0)) << 8 * c;
        if (source[i] == key) wanted = key;
        const auto [known, is_new] = found.try_emplace(wanted);
        if (is_new) known->second = static_cast<u8>(nearest(palette, wanted));
        result.push_back(known->second);
    }
    return result;
}

// ---- codings

// Black is 16 and white 235.
u32 video_colour(u32 colour) {
    u32 result = 0;
    for (int c : {0, 1, 2}) result |= (16 + component(colour, c) * 219 / 255) << 8 * c;
    return result;
}

std::vector<u32> load_colours(const pixels &palette, u32 first) {
    std::vector<u32> instructions;
    for (u32 i = 0; i < palette.size(); i++) {
        const u32 entry = first + i;
        if (i == 0 || entry % 64 == 0) instructions.push_back(0xC3000000 | entry / 64);
        instructions.push_back((0x80 + entry % 64) << 24 | video_colour(palette[i]));
    }
    return instructions;
}

coded_picture clut8(const picture &from) {
    const pixels source = halved(from), palette = palette_of(source, 255);
    return {load_colours(palette, 0), indices(source, width, palette, 0.5)};
}

coded_picture clut7(const picture &from, u32 first_colour) {
    const pixels source = halved(from), palette = palette_of(source, 127);
    return {load_colours(palette, first_colour), indices(source, width, palette, 0.7)};
}

coded_picture clut4(const picture &from, u32 first_colour, bool all_pixels) {
    const pixels source = all_pixels ? from : halved(from), palette = palette_of(source, 15);
    const std::vector<u8> codes = indices(source, all_pixels ? full_width : width, palette, 2);
    coded_picture result{load_colours(palette, first_colour), {}};
    if (all_pixels) result.instructions.push_back(0x78000100);
    for (std::size_t i = 0; i < codes.size(); i += 2) result.data.push_back(codes[i] << 4 | codes[i + 1]);
    return result;
}

// A byte for a pair of pixels, or with bit 7 set two for a run of them.
coded_picture run_lengths(const std::vector<u8> &pairs, std::vector<u32> instructions) {
    coded_picture result{std::move(instructions), {}};
    result.instructions.push_back(0x78000002);
    for (auto at = pairs.begin(); at != pairs.end();) {
        const auto line_end = at + (width - (at - pairs.begin()) % width);
        const auto end = std::find_if(at, line_end, [&](u8 code) { return code != *at; });
        const auto run = end == line_end ? 0 : std::min<std::ptrdiff_t>(end - at, 255);
        if (run == 1) result.data.push_back(*at);
        else result.data.insert(result.data.end(), {static_cast<u8>(*at | 0x80), static_cast<u8>(run)});
        at = run ? at + run : line_end;
    }
    return result;
}

coded_picture rl7(const picture &from, u32 first_colour) {
    const pixels source = halved(from), palette = palette_of(source, 127);
    return run_lengths(indices(source, width, palette, 0), load_colours(palette, first_colour));
}

coded_picture rl3(const picture &from, const pixels &palette, u32 first_colour) { // pixels of a pair differ
    const std::vector<u8> codes = indices(from, full_width, palette, 0);
    std::vector<u8> pairs;
    for (std::size_t i = 0; i < codes.size(); i += 2) pairs.push_back(codes[i] << 4 | codes[i + 1]);
    return run_lengths(pairs, load_colours(palette, first_colour));
}

constexpr int dyuv_steps[16] = {0, 1, 4, 9, 16, 27, 44, 79, 128, 177, 212, 229, 240, 247, 252, 255};

// The step that leads from a value nearest to another
static const auto &best_steps() {
    static const auto table = [] {
        std::vector<u8> best(256 * 256);
        for (int from = 0; from < 256; from++) {
            for (int to = 0; to < 256; to++) {
                const auto rest = [=](int step) { return std::abs((from + step) % 256 - to); };
                best[256 * from + to] =
                    static_cast<u8>(std::ranges::min_element(dyuv_steps, {}, rest) - std::begin(dyuv_steps));
            }
        }
        return best;
    }();
    return table;
}

coded_picture dyuv(const picture &from, int plane, int first_luminance) {
    const auto &best = best_steps();
    const auto step_towards = [&](int &value, double wanted) {
        const int step = best[256 * value + std::clamp(static_cast<int>(wanted + 0.5), 0, 255)];
        value = (value + dyuv_steps[step]) % 256;
        return step;
    };
    const auto luminance = [](u32 c) {
        return 0.299 * component(c, 2) + 0.587 * component(c, 1) + 0.114 * component(c, 0);
    };
    coded_picture result{{(plane ? 0xCB000000u : 0xCA000000u) | static_cast<u32>(first_luminance) << 16 | 0x8080}, {}};
    const pixels source = halved(from);
    int y = 0, u = 0, v = 0;
    for (std::size_t i = 0; i < source.size(); i += 2) {
        if (i % width == 0) y = first_luminance, u = v = 128;
        const u32 first = video_colour(source[i]), second = video_colour(source[i + 1]);
        const int du = step_towards(u, (component(second, 0) - luminance(second)) / 1.733 + 128);
        const int dy = step_towards(y, luminance(first));
        const int dv = step_towards(v, (component(second, 2) - luminance(second)) / 1.371 + 128);
        result.data.push_back(static_cast<u8>(du << 4 | dy));
        result.data.push_back(static_cast<u8>(dv << 4 | step_towards(y, luminance(second))));
    }
    return result;
}

// Plane B has the low bytes, and shows both. Plane A is off.
std::pair<coded_picture, coded_picture> rgb555(const picture &from) {
    coded_picture low, high;
    for (u32 source : halved(from)) {
        const u32 colour = video_colour(source);
        const u32 word = component(colour, 2) >> 3 << 10 | component(colour, 1) >> 3 << 5 | component(colour, 0) >> 3;
        low.data.push_back(static_cast<u8>(word));
        high.data.push_back(static_cast<u8>(word >> 8));
    }
    return {low, high};
}
