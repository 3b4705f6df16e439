/*
 * There is one message at a time, kept with the number of pictures that are still to carry it. A
 * new one replaces it and starts the count again. Drawing breaks the text into lines that fit the
 * seen part, looks up each letter in the font's sheet and sets its pixels as blocks, straight into
 * the picture it is given.
 */
#include "frontend/osd.h"

#include <algorithm>
#include <cstdarg>
#include <cstdio>
#include <string_view>
#include <vector>

#include "frontend/letters.h"
#include "runtime/machine/log.h"

// At sixty pictures a second, two and a half seconds.
constexpr int pictures_shown = 150;
constexpr int margin = 8, line_height = 16; // in pixels of the font

static char message[96];
static int pictures_left;

void host_osd_message(const char *format, ...) {
    std::va_list arguments;
    va_start(arguments, format);
    // Text beyond 95 characters is cut off, and the end is still marked by a zero.
    std::vsnprintf(message, sizeof message, format, arguments);
    va_end(arguments);
    pictures_left = pictures_shown;
    log_message(1, "%s", message);
}

static int glyph_of(char c) {
    // Small letters are shown as capitals; characters outside the font become glyph 0.
    if (c >= 'a' && c <= 'z') c = static_cast<char>(c - 'a' + 'A');
    return c >= first_glyph && c <= last_glyph ? c - first_glyph : 0;
}

// At spaces, as far as there are any.
static std::vector<std::string_view> break_lines(std::string_view text, int longest) {
    // With a limit of 0 the loop below would take nothing off the text and not end.
    const auto limit = static_cast<std::size_t>(std::max(longest, 1));
    std::vector<std::string_view> lines;
    while (text.size() > limit) {
        // A space just behind the longest line counts too: with a limit of 6, "Slot 3 saved"
        // breaks into "Slot 3" and "saved".
        const std::size_t space = text.rfind(' ', limit);
        const std::size_t length = space == text.npos || space == 0 ? limit : space;
        lines.push_back(text.substr(0, length));
        // The space at a break is dropped; a break inside a word loses nothing.
        text.remove_prefix(length + (length == space));
    }
    lines.push_back(text);
    return lines;
}

void host_osd_draw(u32 *picture, int width, int height, const pixel_rectangle &seen) {
    if (!pictures_left) return;
    pictures_left--;

    // A pixel of the font is a block: pictures with few lines have pixels twice as high as wide.
    const int block_width = width < 768 ? 1 : width / 384, block_height = height < 480 ? 1 : height / 240;
    // Blocks are clipped at the right and the bottom; left and top must not be negative.
    const auto draw_block = [&](int left, int top, u32 colour) {
        for (int y = top; y < top + block_height && y < height; y++)
            for (int x = left; x < left + block_width && x < width; x++) picture[y * width + x] = colour;
    };
    const auto draw_line = [&](std::string_view line, int left, int top, u32 colour) {
        for (const char c : line) {
            const int glyph = glyph_of(c), sheet_row = glyph / glyphs_in_a_row * glyph_height;
            const int sheet_column = glyph % glyphs_in_a_row * glyph_pitch;
            for (int y = 0; y < glyph_height; y++)
                for (int x = 0; x < glyph_width; x++)
                    if (font[sheet_row + y][sheet_column + x] == '#')
                        draw_block(left + x * block_width, top + y * block_height, colour);
            left += glyph_pitch * block_width;
        }
    };

    const int left = seen.left + margin * block_width;
    // The number of letters that fit between the two margins.
    const auto lines = break_lines(message, (seen.width - 2 * margin * block_width) / (glyph_pitch * block_width));
    // Lines stand on the bottom edge and grow upwards: two lines in a picture 480 high begin at
    // 480 - 2 * 32 = 416. When there are too many, the first stays in sight and the last run out
    // below.
    int top = std::max(seen.top, seen.top + seen.height - line_height * block_height * static_cast<int>(lines.size()));
    for (const std::string_view line : lines) {
        constexpr u32 black = 0xFF000000, yellow = 0xFFFFE070;
        // The shadow comes first, or it would cover the letters.
        draw_line(line, left + block_width, top + block_height, black);
        draw_line(line, left, top, yellow);
        top += line_height * block_height;
    }
}
