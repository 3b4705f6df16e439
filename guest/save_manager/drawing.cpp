// Pictures and coloured areas. The manager draws them itself, into a bitmap with two pixels in a byte, the left one in its
// upper half.

#include "guest/library/strings.h"
#include "guest/save_manager/save_manager.h"

// ---- areas of one colour

// Whole bytes: an odd edge takes its neighbour with it. Returns how long the 68000 takes.
static i32 fill_row(const ui_area &area, u32 row, i32 colour) {
    const i32 size = std::max(static_cast<i16>(area.right - area.left + 2) >> 1, 0);
    memset(pointer<u8>(row + (area.left >> 1)), (colour & 15) * 0x11, size);
    return 3 * size + 8;
}

GUEST_FUNCTION(fill_area, pointer<ui_area> area, u32 bitmap, i32 width, i32 colour)
    i32 y;
BEGIN:
    for (y = area->top; y <= area->bottom; y++) await(pass_time(fill_row(*area, bitmap + y * (width >> 1), colour)));
END

// ---- pictures

// A picture is a row of codes: a colour for one pixel, or with bit 7 for as many as the next byte says. 0 stands for the
// rest of the row. What a code has too much for its row goes on in the bitmap behind it.
struct picture_pen : in_guest_memory {
    pointer<::u8> codes;
    i32 codes_left;
    pointer<::u8> place;
    i16 row_size;                  // in bytes
    i32 gap;                       // from there to the bitmap's next row
    i32 transparent;               // a colour that leaves what is there; opaque: none
    u8 left_pixel, has_left_pixel; // a byte is written when both its pixels are known
};
constexpr i32 opaque = -1;
constexpr u8 is_run = 0x80;

static picture_pen pen_for(const ui_picture &picture, u32 bitmap, i32 width, i32 x, i32 y, i32 transparent = opaque) {
    const i16 row_size = picture.width >> 1;
    const i32 line_size = width >> 1;
    const pointer<u8> place(bitmap + y * line_size + (x >> 1));
    return {{}, pointer<u8>(picture.codes), picture.size, place, row_size, line_size - row_size, transparent, 0, 0};
}

static void put_pixel(picture_pen &pen, u8 colour) {
    pen.has_left_pixel ^= 1;
    if (pen.has_left_pixel) {
        pen.left_pixel = colour;
        return;
    }
    const u8 shown = (pen.left_pixel == pen.transparent ? 0 : 0xF0) | (colour == pen.transparent ? 0 : 0x0F);
    auto &both = *pen.place++;
    both = (both & ~shown) | ((pen.left_pixel << 4 | colour) & shown);
}

static i32 draw_row(picture_pen &pen) {
    i32 column = 0;
    do {
        const u8 code = *pen.codes++;
        i32 count = 1;
        if (code & is_run) {
            count = *pen.codes++;
            if (count == 0) count = 2 * pen.row_size - column;
            pen.codes_left--;
        }
        pen.codes_left--;
        column += count;
        for (; count > 0; count--) put_pixel(pen, code & 15);
    } while (column >> 1 < pen.row_size && pen.codes_left > 0);
    pen.place += pen.gap;
    return 8 * column;
}

GUEST_FUNCTION(draw_picture, pointer<ui_picture> picture, u32 bitmap, i32 width)
    picture_pen pen;
BEGIN:
    pen = pen_for(*picture, bitmap, width, picture->x, picture->y);
    while (pen.codes_left > 0) await(pass_time(draw_row(pen)));
END

GUEST_FUNCTION(draw_cut_out, pointer<ui_picture> picture, u32 bitmap, i32 width, i32 transparent)
    picture_pen pen;
BEGIN:
    pen = pen_for(*picture, bitmap, width, picture->x, picture->y, transparent & 15);
    while (pen.codes_left > 0) await(pass_time(draw_row(pen)));
END

// Of a picture that fills the bitmap, the rows that an area covers.
GUEST_FUNCTION(restore_rows, pointer<ui_picture> picture, u32 bitmap, i32 width, pointer<ui_area> area,
               pointer<u32> rows)
    picture_pen pen;
    i32 y;
BEGIN:
    y = area->top;
    pen = pen_for(*picture, bitmap, width, 0, y);
    pen.codes += rows[y];
    pen.codes_left = guest_ram_size;
    for (; y <= area->bottom; y++) await(pass_time(draw_row(pen)));
END
