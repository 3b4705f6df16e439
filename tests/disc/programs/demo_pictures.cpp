#include "tests/disc/programs/demo_pictures.h"

#include <cstring>

#include "tests/disc/coded_pictures.h"

constexpr int full_width = 768, height = 240;

static picture titled(picture on, const char *text, bool right = false) {
    write(on, text, right ? 304 - 15.0 * std::strlen(text) : 16, 212, 14, 0xFFFFFF, 0xFFD060);
    return on;
}

static picture grey(picture from) {
    for (u32 &colour : from)
        colour = (component(colour, 0) + component(colour, 1) * 6 + component(colour, 2) * 3) / 10 * 0x010101;
    return from;
}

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
    const auto [low, high] = rgb555(titled(photo, "RGB555"));
    add(disc, "photo_low", low);
    add(disc, "photo_high", high);
}
