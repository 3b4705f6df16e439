// Texts, in a font whose letters differ in width. A letter is drawn with its paper and a column to its right.

#include "guest/space/plays.h"

struct font_record : in_guest_memory {
    array<::u32, 2> unused;
    u32 height;
    array<::u32, 3> unused_too;
    u32 first, last;
    array<::u32, 5> unused_as_well;
    array<::u16, 1> offsets; // of each character; then their widths, and then their rows
};
static_assert(sizeof(font_record) == 54);

static const font_record &font() { return record<font_record>(address_of(&memory->font)); }
static i32 character_count() { return std::clamp<i32>(font().last - font().first + 1, 0, 256); }
static u32 table_address(i32 n) { return address_of(&font().offsets) + 2 * character_count() * n; }

// The first character is the space, and this wide.
void take_font() {
    store<u16>(table_address(1), 3);
    text_picture = +picture_a;
}

static i32 draw_letter(i32 n, i32 x, i32 y, i32 colour) {
    const i32 width = std::min<i32>(load<u16>(table_address(1) + 2 * n), 16);
    const i32 height = std::min<i32>(font().height, 32);
    const u32 offset = load<u16>(table_address(0) + 2 * n), row_size = width <= 8 ? 1 : 2;
    const u32 rows = table_address(2) + offset, font_end = address_of(&memory->font) + font_size;
    if (x < 0 || y < 0 || x + width >= picture_width || y + height > picture_lines) return width;
    if (rows + height * row_size > font_end) return width;
    for (i32 line = 0; line < height; line++) {
        const u32 at = rows + line * row_size;
        const u32 bits = row_size == 1 ? load<u8>(at) << 8 : load<u16>(at);
        u8 *const pixels = ram_at(text_picture + (y + line) * picture_width + x);
        for (i32 i = 0; i <= width; i++) pixels[i] = i < width && bits >> (15 - i) & 1 ? static_cast<u8>(colour) : 0;
    }
    return width;
}

void write_at(i32 x, i32 y, text what, i32 colour) {
    for (; *what; what++) {
        const i32 n = static_cast<u8>(*what) - font().first;
        if (n >= 0 && n < character_count()) x += draw_letter(n, x, y, colour) + 2;
    }
}
