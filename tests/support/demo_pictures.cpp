/*
 * Makes the picture files for a demo disc. add_demo_pictures writes titles over a photograph and a
 * drawing, passes each through one of the codings, and add stores the resulting instructions and
 * data as a file. The codings with a palette share a path: palette_of chooses the colours, indices
 * turns pixels into places in the palette, and load_colours makes the instructions that set them.
 * The key colour is kept exact on that path and has the last place in each palette.
 */
#include "tests/support/demo_pictures.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstring>
#include <limits>
#include <map>
#include <unordered_map>
#include <utility>

#include "tests/support/test_pictures.h"

// A picture has 768 pixels in a line. Codings of normal width keep every second one, which leaves
// 384.
constexpr int full_width = 768, width = 384, height = 240;
constexpr u32 key = 0xFF00FF; // the colour that the demo's programs make transparent

// ---- lettering: strokes on a grid of 4 x 6, as places (column, row) one after the other, a blank between strokes

static const char *strokes_of(char c) {
    // The first entry, for A, goes from (0,6) up to (2,0) and down to (4,6), then has a separate
    // bar from (1,4) to (3,4).
    static constexpr const char *letters[] = {
        "062046 1434",
        "000636454433413000 0333",
        "4130100105163645",
        "00063645413000",
        "40000646 0333",
        "400006 0333",
        "413010010516364543 4323",
        "0006 4046 0343",
        "2026",
        "4045361605",
        "0006 400346",
        "000646",
        "0600234046",
        "06004640",
        "100105163645413010",
        "06003041423303",
        "100105163645413010 2446",
        "06003041423303 2346",
        "413010010213334445361605",
        "0040 2026",
        "000516364540",
        "002640",
        "0016233640",
        "0046 4006",
        "002340 2326",
        "00400646",
    };
    static constexpr const char *digits[] = {
        "100105163645413010 1432",     "112026",   "01103041420646",
        "0110304142334445361605 1333", "36300444", "400003334445361605",
        "4130100105163645443303",      "004016",   "100102133342413010 1304051636454433",
        "051636454130100102133343",
    };
    if (c >= 'A' && c <= 'Z') return letters[c - 'A'];
    if (c >= '0' && c <= '9') return digits[c - '0'];
    // Other characters, such as the blank, have no strokes but still take up a letter's width.
    return "";
}

// How far a place is from the nearest stroke of a text, all in picture lines. Letters are 6 lines high.
static double distance_to_text(const char *text, double x, double y) {
    constexpr double advance = 6;
    double nearest = 1e9;
    // Only three letters can be near enough to matter, beginning one before the letter at x. For x
    // = 20 these are letters 2, 3 and 4. The clamp keeps the start within the text on both sides.
    const int first = std::clamp(static_cast<int>(x / advance) - 1, 0, static_cast<int>(std::strlen(text)));
    for (int i = first; text[i] && i < first + 3; i++) {
        const char *stroke = strokes_of(text[i]);
        // Each step moves on by one place, so the end of one line is the start of the next. At the
        // last place before a blank it moves by three characters, and no line is drawn across the
        // gap.
        for (; stroke[0] && stroke[1]; stroke += stroke[2] == ' ' ? 3 : 2) {
            if (!stroke[2] || stroke[2] == ' ') continue;
            const double ax = stroke[0] - '0' + i * advance, ay = stroke[1] - '0';
            const double dx = stroke[2] - '0' + i * advance - ax, dy = stroke[3] - '0' - ay;
            // Projects the point onto the line and holds it between the two ends. Neighbouring
            // places of a stroke must differ, since the divisor is the line's squared length.
            const double along = std::clamp(((x - ax) * dx + (y - ay) * dy) / (dx * dx + dy * dy), 0.0, 1.0);
            nearest = std::min(nearest, std::hypot(x - ax - along * dx, y - ay - along * dy));
        }
    }
    return nearest;
}

static u32 blend(u32 from, u32 to, double share) {
    u32 result = 0;
    // Each component is blended for itself, so none can carry over into the next. Half way from 0
    // to 255 gives 127, as fractions are cut off.
    for (int shift : {16, 8, 0}) {
        const double a = from >> shift & 255, b = to >> shift & 255;
        result |= static_cast<u32>(a + (b - a) * std::clamp(share, 0.0, 1.0)) << shift;
    }
    return result;
}

// Bright letters with a dark edge. A line is as high as 2.4 pixels are wide. On the key there are no blends with it.
static void write(picture &to, const char *text, double left, double top, double size, u32 upper, u32 lower) {
    // Dividing by the scale keeps the dark edge 1.6 lines wide at every size, while the stroke
    // itself grows with the letters.
    const double scale = size / 6, stroke = 0.45, edge = stroke + 1.6 / scale;
    for (int y = std::max(top - 3.0, 0.0); y < std::min<double>(top + size + 3, height); y++) {
        for (int x = 0; x < full_width; x++) {
            u32 &pixel = to[y * full_width + x];
            const double v = (y - top) / scale;
            // Pixel columns are turned into line heights here, so left is in that unit too: the
            // 768 columns are 320 units wide.
            const double distance = distance_to_text(text, (x / 2.4 - left) / scale, v);
            // Adding a half makes the border one line wide: the value is 1 half a line inside it
            // and 0 half a line outside.
            const double inside = (stroke - distance) * scale + 0.5, around = (edge - distance) * scale + 0.5;
            if (pixel != key) pixel = blend(pixel, 0x181028, around * 0.8);
            else if (around > 0.5) pixel = 0x181028;
            // around is always 1.6 more than inside, so a key pixel has already become dark when a
            // letter's colour reaches it. The colour runs from upper to lower over the letter's
            // height.
            if (inside > 0) pixel = blend(pixel, blend(upper, lower, v / 6), inside);
        }
    }
}

// ---- colours

using pixels = std::vector<u32>;

// Takes the even columns and drops the others. Averaging two neighbours would mix the key with
// other colours, and it would no longer be recognised.
static pixels halved(const picture &from) {
    pixels result(width * height);
    for (int i = 0; i < width * height; i++) result[i] = from[2 * i];
    return result;
}

// Index 0 is blue, 1 is green and 2 is red.
static int component(u32 colour, int index) { return colour >> 8 * index & 255; }

// The squared distance is enough for comparing and needs no root. It is at most 3 * 255 * 255 =
// 195075.
static int difference(u32 a, u32 b) {
    int sum = 0;
    for (int c : {0, 1, 2}) sum += (component(a, c) - component(b, c)) * (component(a, c) - component(b, c));
    return sum;
}

static std::size_t nearest(const pixels &palette, u32 colour) {
    return std::ranges::min_element(palette, {}, [=](u32 c) { return difference(c, colour); }) - palette.begin();
}

// It takes up the colour that it lacks most until it is full, and then settles where most pixels are.
static pixels palette_of(const pixels &source, std::size_t size) {
    // Counting each colour once saves work below, and the map's order makes the palette the same
    // in every run.
    std::map<u32, u64> counts;
    for (u32 colour : source)
        if (colour != key) counts[colour]++;
    std::map<u32, int> misses;
    // Nothing is in the palette yet, so all colours lack equally and the first of the map is taken
    // first.
    for (const auto &[colour, count] : counts) misses[colour] = std::numeric_limits<int>::max();
    pixels palette;
    while (palette.size() < size) {
        const auto lacking = std::ranges::max_element(misses, {}, [](const auto &miss) { return miss.second; });
        // All colours of the source are already in the palette, which then stays smaller than
        // asked.
        if (lacking->second == 0) break;
        palette.push_back(lacking->first);
        for (auto &[colour, miss] : misses) miss = std::min(miss, difference(colour, palette.back()));
    }
    // In each round the colours go to their nearest entry, and the entry moves to their mean,
    // weighted by the number of pixels.
    for (int round = 0; round < 4; round++) {
        std::vector<std::array<u64, 4>> sums(palette.size()); // and how many
        for (const auto &[colour, count] : counts) {
            auto &sum = sums[nearest(palette, colour)];
            for (int c : {0, 1, 2}) sum[c] += component(colour, c) * count;
            sum[3] += count;
        }
        // An entry that got no colour stays where it is, since its count of 0 cannot be divided
        // by.
        for (std::size_t i = 0; i < palette.size(); i++)
            if (const auto [blue, green, red, n] = sums[i]; n) palette[i] = red / n << 16 | green / n << 8 | blue / n;
    }
    // The key comes on top of the size: 127 colours make a palette of 128, and with fewer colours
    // it moves forward.
    palette.push_back(key);
    return palette;
}

// A pattern that the eye does not see makes up for colours that the palette does not have.
static std::vector<u8> indices(const pixels &source, int line_width, const pixels &palette, double pattern_strength) {
    // The sixteen values lie around 7.5, so the offsets add up to 0 over a block of 4 x 4 and
    // leave its mean brightness alone. With a strength of 2 they go from -15 to 15, and with 0
    // there is no pattern.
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
        // The offset would have turned the key into a visible colour.
        if (source[i] == key) wanted = key;
        // The palette is searched once for each different colour, and later pixels take the place
        // that was found.
        const auto [known, is_new] = found.try_emplace(wanted);
        if (is_new) known->second = static_cast<u8>(nearest(palette, wanted));
        result.push_back(known->second);
    }
    return result;
}

// ---- codings

struct coded_picture {
    std::vector<u32> instructions;
    std::vector<u8> data;
};

// Black is 16 and white 235.
static u32 video_colour(u32 colour) {
    u32 result = 0;
    // For example, 128 becomes 16 + 109 = 125.
    for (int c : {0, 1, 2}) result |= (16 + component(colour, c) * 219 / 255) << 8 * c;
    return result;
}

static std::vector<u32> load_colours(const pixels &palette, u32 first) {
    std::vector<u32> instructions;
    for (u32 i = 0; i < palette.size(); i++) {
        const u32 entry = first + i;
        // An instruction for a colour has room for the low six bits of its number, so the rest is
        // set beforehand, at the start and at each multiple of 64. Entry 130 is number 2 in group
        // 2.
        if (i == 0 || entry % 64 == 0) instructions.push_back(0xC3000000 | entry / 64);
        instructions.push_back((0x80 + entry % 64) << 24 | video_colour(palette[i]));
    }
    return instructions;
}

// 255 colours and the key fill all 256 entries, so this coding leaves none for the other plane.
static coded_picture clut8(const picture &from) {
    const pixels source = halved(from), palette = palette_of(source, 255);
    return {load_colours(palette, 0), indices(source, width, palette, 0.5)};
}

// With 127 colours and the key the codes stay below 128, and two such pictures fit side by side
// from entries 0 and 128.
static coded_picture clut7(const picture &from, u32 first_colour) {
    const pixels source = halved(from), palette = palette_of(source, 127);
    return {load_colours(palette, first_colour), indices(source, width, palette, 0.7)};
}

// Two codes share a byte, the left one in the high half. With all 768 pixels a line takes 384
// bytes, otherwise 192. The strong pattern makes up for having just 15 colours.
static coded_picture clut4(const picture &from, u32 first_colour, bool all_pixels = false) {
    const pixels source = all_pixels ? from : halved(from), palette = palette_of(source, 15);
    const std::vector<u8> codes = indices(source, all_pixels ? full_width : width, palette, 2);
    coded_picture result{load_colours(palette, first_colour), {}};
    if (all_pixels) result.instructions.push_back(0x78000100);
    for (std::size_t i = 0; i < codes.size(); i += 2) result.data.push_back(codes[i] << 4 | codes[i + 1]);
    return result;
}

// A byte for a pair of pixels, or with bit 7 set two for a run of them.
static coded_picture run_lengths(const std::vector<u8> &pairs, std::vector<u32> instructions) {
    coded_picture result{std::move(instructions), {}};
    result.instructions.push_back(0x78000002);
    for (auto at = pairs.begin(); at != pairs.end();) {
        // A run must not pass the end of its line, even where the next line begins with the same
        // code.
        const auto line_end = at + (width - (at - pairs.begin()) % width);
        const auto end = std::find_if(at, line_end, [&](u8 code) { return code != *at; });
        // A length of 0 means up to the end of the line, however far that is. Other runs are cut
        // at 255: 300 equal codes in the middle of a line become 255 and 45.
        const auto run = end == line_end ? 0 : std::min<std::ptrdiff_t>(end - at, 255);
        // The codes must be below 128, because bit 7 tells a run from a single code.
        if (run == 1) result.data.push_back(*at);
        else result.data.insert(result.data.end(), {static_cast<u8>(*at | 0x80), static_cast<u8>(run)});
        at = run ? at + run : line_end;
    }
    return result;
}

// No pattern is used here, since it would break even areas into short runs.
static coded_picture rl7(const picture &from, u32 first_colour) {
    const pixels source = halved(from), palette = palette_of(source, 127);
    return run_lengths(indices(source, width, palette, 0), load_colours(palette, first_colour));
}

// The palette may have at most eight entries. The left code then reaches 0x70 at most and leaves
// bit 7 free for run_lengths.
static coded_picture rl3(const picture &from, const pixels &palette, u32 first_colour) { // pixels of a pair differ
    const std::vector<u8> codes = indices(from, full_width, palette, 0);
    std::vector<u8> pairs;
    for (std::size_t i = 0; i < codes.size(); i += 2) pairs.push_back(codes[i] << 4 | codes[i + 1]);
    return run_lengths(pairs, load_colours(palette, first_colour));
}

static coded_picture dyuv(const picture &from, int plane) {
    constexpr int steps[16] = {0, 1, 4, 9, 16, 27, 44, 79, 128, 177, 212, 229, 240, 247, 252, 255};
    const auto step_towards = [&](int &value, double wanted) {
        // Sums wrap at 256, so large steps lead downwards. From 128 towards 100, step 229 gives
        // 357, which is 101.
        const int *best =
            std::ranges::min_element(steps, {}, [&](int s) { return std::abs((value + s) % 256 - wanted); });
        // The value that the decoder will have is kept, not the wanted one, so the next step makes
        // up for the error of this one.
        value = (value + *best) % 256;
        return static_cast<int>(best - steps);
    };
    const auto luminance = [](u32 c) {
        return 0.299 * component(c, 2) + 0.587 * component(c, 1) + 0.114 * component(c, 0);
    };
    coded_picture result{{(plane ? 0xCB000000 : 0xCA000000) | 0x808080}, {}};
    const pixels source = halved(from);
    int y = 0, u = 0, v = 0;
    for (int i = 0; i < width * height; i += 2) {
        // Each line starts from the middle again, as the instruction above sets it.
        if (i % width == 0) y = u = v = 128;
        const u32 first = video_colour(source[i]), second = video_colour(source[i + 1]);
        // A pair of pixels shares one u and one v, taken from the second pixel, while each has its
        // own y. The y of the first must be stepped before that of the second, which builds on it.
        const int du = step_towards(u, (component(second, 0) - luminance(second)) / 1.733 + 128);
        const int dy = step_towards(y, luminance(first));
        const int dv = step_towards(v, (component(second, 2) - luminance(second)) / 1.371 + 128);
        result.data.push_back(static_cast<u8>(du << 4 | dy));
        result.data.push_back(static_cast<u8>(dv << 4 | step_towards(y, luminance(second))));
    }
    return result;
}

// Plane B has the low bytes, and shows both. Plane A is off.
static std::pair<coded_picture, coded_picture> rgb555(const picture &from) {
    coded_picture low, high;
    for (u32 source : halved(from)) {
        const u32 colour = video_colour(source);
        // Five bits remain of each component. White has 235 in each, which becomes 29, so the word
        // is 0x77BD: 0xBD goes to the low plane and 0x77 to the high one.
        const u32 word = component(colour, 2) >> 3 << 10 | component(colour, 1) >> 3 << 5 | component(colour, 0) >> 3;
        low.data.push_back(static_cast<u8>(word));
        high.data.push_back(static_cast<u8>(word >> 8));
    }
    return {low, high};
}

// ---- the pictures

static picture titled(picture on, const char *text, bool right = false) {
    // The picture comes by value, so the caller's stays without a title. On the right 15 units are
    // set aside for each letter: DYUV starts at 304 - 60 = 244.
    write(on, text, right ? 304 - 15.0 * std::strlen(text) : 16, 212, 14, 0xFFFFFF, 0xFFD060);
    return on;
}

static picture grey(picture from) {
    for (u32 &colour : from)
        colour = (component(colour, 0) + component(colour, 1) * 6 + component(colour, 2) * 3) / 10 * 0x010101;
    return from;
}

// All around the letters is the key, so another plane can show there.
static picture title() {
    picture result(full_width * height, key);
    write(result, "VANTORIX", 28, 40, 34, 0xFFF0A0, 0xF06030);
    return result;
}

static picture fine_print() {
    picture result(full_width * height, key);
    write(result, "A LINE CAN HAVE 768 PIXELS", 120, 16, 7, 0xFFFFFF, 0xFFFFFF);
    write(result, "AND THEN 16 COLOURS", 120, 32, 7, 0xFFFFFF, 0xFFFFFF);
    return result;
}

// The number of instructions comes first, then the instructions, then the data. Numbers have their
// high byte first, so 130 is stored as 00 00 00 82.
static void add(test_disc &disc, const char *name, const coded_picture &picture) {
    std::vector<u8> file;
    const auto put = [&](u32 value) {
        for (int shift : {24, 16, 8, 0}) file.push_back(static_cast<u8>(value >> shift));
    };
    put(static_cast<u32>(picture.instructions.size()));
    for (u32 instruction : picture.instructions) put(instruction);
    file.insert(file.end(), picture.data.begin(), picture.data.end());
    disc.add_file(name, file);
}

void add_demo_pictures(test_disc &disc) {
    const picture photo = photograph(), drawing = line_drawing();
    // Taken from the drawing before it has a title and used for both RL3 pictures, so the title's
    // colours go to the nearest of these.
    const pixels few_colours = palette_of(drawing, 7);
    constexpr u32 a = 0, b = 128; // each plane has half of the colours

    add(disc, "photo_dyuv", dyuv(photo, 0));
    add(disc, "title_rl7", rl7(title(), b));
    add(disc, "photo_clut8", clut8(titled(photo, "CLUT8")));
    add(disc, "photo_dyuv_b", dyuv(titled(photo, "DYUV", true), 1));
    add(disc, "grey_clut4", clut4(grey(titled(photo, "CLUT4")), a));
    add(disc, "photo_clut7_b", clut7(titled(photo, "CLUT7", true), b));
    add(disc, "photo_clut7", clut7(titled(photo, "CLUT7"), a));
    add(disc, "drawing_clut4", clut4(titled(drawing, "CLUT4", true), b));
    add(disc, "drawing_rl7", rl7(titled(drawing, "RL7"), a));
    add(disc, "text_768", clut4(fine_print(), b, true));
    add(disc, "photo_768", clut4(titled(photo, "CLUT4 768"), a, true));
    add(disc, "drawing_rl3_b", rl3(titled(drawing, "RL3", true), few_colours, b));
    add(disc, "drawing_rl3", rl3(titled(drawing, "RL3"), few_colours, a));
    add(disc, "photo_upper", clut7(titled(photo, "CLUT7 UPPER", true), b));
    add(disc, "photo_lower", clut7(titled(photo, "CLUT7 LOWER"), a));
    // Neither half has instructions, so both files begin with a count of 0.
    const auto [low, high] = rgb555(titled(photo, "RGB555"));
    add(disc, "photo_low", low);
    add(disc, "photo_high", high);
}
