// Messages: a box over the screen, and a few lines of text in it. They stay for a second, and then a little longer unless the
// player clicks.

#include "guest/library/strings.h"
#include "guest/save_manager/save_manager.h"

// ---- box and text

constexpr i32 box_colour = 14, box_frame_colour = 12;

GUEST_FUNCTION(draw_box, i32 x, i32 y, i32 width, i32 height)
    ui_area area;
BEGIN:
    area = {{}, nullptr, i16(x), i16(y), i16(x + width - 1), i16(y + height - 1)};
    await(fill_area(&area, nvrui_bitmap, nvrui_bitmap_width, box_colour));
    choose_colour(0, box_frame_colour, no_box_colour);
    draw_frame(area.left, 2 * area.top, area.right, 2 * area.bottom);
END

// A line that begins with $ is the name of the game.
void draw_message(pointer<message_element> message) {
    choose_font(nvrui_font);
    choose_colour(0, message->background, no_background_colour);
    choose_colour(1, message->colour, no_text_colour);
    i32 y = message->areas->top + 14;
    for (message_line &line : chain(message->lines)) {
        const text words = *line.words == '$' ? +nvrui_game : line.words;
        if (*line.words) draw_text(message->areas->left + 8, y, words, 48);
        y += 12;
    }
}
GUEST_LEAF(draw_message, nvrui + 0x2640);

// ---- as elements of a screen. A click there ends help.

static last_call leave_help(pointer<ui_element>) {
    if (nvrui_help_mode == 1) return end_help();
    return {};
}

static last_call draw_this_box(pointer<ui_element> element) {
    const pointer<box_element> box(element);
    return draw_box(box->x, box->y, box->width, box->height);
}
static last_call draw_this_message(pointer<ui_element> element) {
    draw_message(pointer<message_element>(element));
    return {};
}

static last_call box(pointer<ui_event> event) {
    return answer_event(event, {nvrui + 0x25E6, 0, 0, 16, 30, 42}, leave_help, draw_this_box);
}
static last_call message(pointer<ui_event> event) {
    return answer_event(event, {nvrui + 0x279A, 0, 0, 16, 30, 42}, leave_help, draw_this_message);
}
GUEST_LEAF(box, nvrui + 0x25C4);
GUEST_LEAF(message, nvrui + 0x2778);

// ---- until the player has read it

static bool is_clicked() {
    guest_local<array<i32, 3>> reading;
    const pointer<i32> buttons = reading.value;
    read_pointer(nvrui_video_path, buttons, buttons + 1, buttons + 2);
    return *buttons & 3;
}

GUEST_FUNCTION(show_message, pointer<box_element> box, pointer<message_element> message)
    i32 looks;
BEGIN:
    hide_cursor(nvrui_video_path);
    await(draw_box(box->x, box->y, box->width, box->height));
    draw_message(message);
    await(sleep_ticks(100));
    for (looks = 6000; looks > 0 && !is_clicked(); looks--) await(pass_time(10));
    show_usual_cursor();
END

GUEST_FUNCTION(show_refusal)
BEGIN:
    await(open_screen(&nvrui_refusal_screen));
    await(show_message(&nvrui_refusal_box, &nvrui_refusal));
    await(close_screen());
END
