// Pictures as the disc has them, in every image coding: lines of 384 bytes, or run lengths, and the display instructions
// that the picture needs in its plane's field control table (colours, where a line's DYUV starts, run lengths or 768
// pixels).
#pragma once
#include <utility>
#include <vector>

#include "tests/disc/test_pictures.h"

struct coded_picture {
    std::vector<u32> instructions;
    std::vector<u8> data;
};

using pixels = std::vector<u32>;
pixels palette_of(const pixels &source, std::size_t size); // and the key colour behind it
std::vector<u8> indices(const pixels &source, int line_width, const pixels &palette, double pattern_strength = 0);
std::vector<u32> load_colours(const pixels &palette, u32 first);

// Each plane has half of the colours: A those from 0 on, B those from 128 on.
coded_picture clut8(const picture &from);
coded_picture clut7(const picture &from, u32 first_colour);
coded_picture clut4(const picture &from, u32 first_colour, bool all_pixels = false);
coded_picture rl7(const picture &from, u32 first_colour);
coded_picture rl3(const picture &from, const pixels &palette, u32 first_colour);
coded_picture dyuv(const picture &from, int plane, int first_luminance = 128); // or of some lines of a picture
std::pair<coded_picture, coded_picture> rgb555(const picture &from); // B's low bytes, and the high ones in A's memory

coded_picture run_lengths(const std::vector<u8> &pairs, std::vector<u32> instructions); // of 384 to a line
