// Texts, frames and filled boxes, which the video driver draws. One that cannot do it leaves the manager a result, and with
// that it ends.

#include "guest/library/strings.h"
#include "guest/save_manager/save_manager.h"

// Each drawing step here is a call to the video driver on the manager's path and drawing map. A
// driver's -1 becomes a value in nvrui_result and is handed on as -1, so that a caller can stop or
// carry on. A line of text needs its font before it is measured, and its measure before it is
// drawn, because only the characters that fit are sent. What stood there before is wiped
// separately, by clear_line.
constexpr device_call<i32(i32 path, i32 map, i32 zero)> reset_text{0x54, 6};
constexpr device_call<i32(i32 path, i32 map, i32 font, i32 zero)> select_font{0x54, 5};
constexpr device_call<i32(i32 path, i32 map, i32 slot, i32 colour)> select_colour{0x54, 3};
constexpr device_call<i32(i32 path, u32 map, u32 from, u32 to)> draw_rectangle{0x55, 5};
constexpr device_call<i32(i32 path, u32 map, u32 place, i32 border)> flood{0x55, 13};
constexpr device_call<i32(i32 path, u32 map, u32 place, text words, i32 count)> draw_characters{0x55, 16};
constexpr system_call<i32(i32 path, i32 map, i32 width, i32 count, text words)> measure{
    I_GetStt, {D0, D3, D4, D5, A0},
     D0, 0x58, 0
};

// Success leaves nvrui_result alone, so an earlier failure is not lost.
static i32 checked(i32 done, manager_result failure) {
    if (done == -1) nvrui_result = failure;
    return done;
}

static u32 map_and_mode() { return both(nvrui_drawing_map, 3); }

i32 choose_colour(i32 slot, i32 colour, manager_result failure) {
    return checked(select_colour(nvrui_video_path, nvrui_drawing_map, slot, colour), failure);
}

// Here y counts single lines, and elsewhere pairs.
i32 draw_frame(i32 left, i32 top, i32 right, i32 bottom) {
    return checked(draw_rectangle(nvrui_video_path, map_and_mode(), both(left, top), both(right, bottom)), no_box);
}
i32 fill_frame(i32 x, i32 y, i32 border) {
    return checked(flood(nvrui_video_path, map_and_mode(), both(x, y), border), no_filled_box);
}
i32 draw_text(i32 x, i32 y, text words, i32 count) {
    return checked(draw_characters(nvrui_video_path, map_and_mode(), both(x, 2 * y), words, count), no_text);
}

i32 choose_font(i32 font) {
    reset_text(nvrui_video_path, nvrui_drawing_map, 0);
    return checked(select_font(nvrui_video_path, nvrui_drawing_map, font, 0), no_text_width);
}

i32 text_width(text words, i32 font) {
    if (choose_font(font) == -1) return -1;
    return checked(measure(nvrui_video_path, nvrui_drawing_map, 576, 255, words), no_text_width);
}
GUEST_LEAF(text_width, nvrui + 0x4BA6);

// Counts up to and including the last space, so that the rest begins with a word: "new game" with
// room for 6 gives 4. Without a space the word is cut at count.
static i32 whole_words(text words, i32 count) {
    for (i32 i = count; i > 0; i--)
        if (words[i - 1] == ' ') return i;
    return count;
}

i32 draw_line(pointer<ui_line> line, i32 font) {
    if (choose_font(font) == -1) return -1;
    const text words = line->words;
    const i32 length = strlen(words);
    const i32 width = measure(nvrui_video_path, nvrui_drawing_map, line->width, length, words);
    if (checked(width, no_text_width) == -1) return -1;
    // Must be read before the next driver call, which may change D1.
    i32 count = cpu.d[1]; // as the driver has left it: how many fit
    if (count != length) count = whole_words(words, count);
    if (choose_colour(0, line->background, no_background_colour) == -1) return -1;
    if (choose_colour(1, line->colour, no_text_colour) == -1) return -1;
    // The count tells the caller where the rest of the text begins.
    return draw_text(line->x, line->y, words, count) == -1 ? -1 : count;
}
GUEST_LEAF(draw_line, nvrui + 0x4C26);

GUEST_FUNCTION(clear_line, pointer<ui_area> area, pointer<ui_line> line)
    ui_area behind;
BEGIN:
    behind = *area;
    // Moved in a copy, since the element's own area must keep its left edge. The copy lives in the
    // frame because fill_area reads it again after each wait.
    behind.left = line->x;
    await(fill_area(&behind, nvrui_bitmap, nvrui_bitmap_width, line->background));
END
