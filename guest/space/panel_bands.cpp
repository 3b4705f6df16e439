// Panels appear in up to three bands of the picture, 22 rows high each. Nothing is moved for it: every row of the display can
// show any line of the panel's picture. A hidden band repeats its edges, and behind them a new panel can be drawn. It unrolls
// out of the band's middle, its top upwards and its bottom downwards, and rolls back in there.

#include "guest/space/picture.h"

constexpr i32 half_band = 11;

static void show_in_row(i32 row, i32 line, i32 count) {
    show_lines(display->line_table_a, row, count, picture_a, line);
}

static void hide(std::initializer_list<i32> middles) {
    for (const i32 middle : middles) {
        if (middle == 0) continue; // no band
        for (i32 n = 1; n <= half_band; n++) show_in_row(middle - n, middle - half_band, 1);
        for (i32 n = 0; n <= half_band; n++) show_in_row(middle + n, middle + half_band, 1);
    }
}

GUEST_FUNCTION(hide_bands, i32 first, i32 second, i32 third)
BEGIN:
    await(wait_frames(1));
    hide({first, second, third});
    await(wait_frames(1));
END

static void unroll(std::initializer_list<i32> middles, i32 rows) {
    for (const i32 middle : middles) {
        if (middle == 0) continue;
        show_in_row(middle - rows, middle - half_band, rows);
        show_in_row(middle, middle + half_band - rows, rows);
    }
}

GUEST_FUNCTION(open_bands, i32 first, i32 second, i32 third)
    i32 rows;
BEGIN:
    for (rows = 0; rows <= half_band; rows++) {
        await(wait_frames(1));
        unroll({first, second, third}, rows);
    }
END

GUEST_FUNCTION(close_bands, i32 first, i32 second, i32 third)
    i32 rows;
BEGIN:
    for (rows = half_band; rows >= 0; rows--) {
        await(wait_frames(1));
        unroll({first, second, third}, rows);
    }
END

GUEST_FUNCTION(remove_panels)
BEGIN:
    await(wait_frames(1));
    await(clear_picture_a());
    show_lines(display->line_table_a, 0, strip_row, picture_a);
    await(wait_frames(1));
END
