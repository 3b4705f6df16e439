// Two gauges tell how much of the NVRAM the selected file takes, and how much the game needs. A tenth fills them. In the list
// of files they turn red when the file is too small.

#include "guest/save_manager/save_manager.h"

static void draw_gauge(pointer<gauge_element> gauge, i32 share) {
    const ui_area &area = *gauge->areas;
    i32 left = area.left, top = 2 * area.top, right = area.right, bottom = 2 * area.bottom;
    const auto fill = [&](i32 end, i32 colour, i32 inside_colour) {
        choose_colour(0, colour, no_box_colour);
        draw_frame(left, top, end, bottom);
        if (inside_colour != colour) choose_colour(0, inside_colour, no_box_colour);
        fill_frame(left + 2, top + 2, colour);
    };
    fill(right, gauge->frame_colour, gauge->inside_colour);

    gauge->filled = std::min(share, 10);
    left += 1, right -= 1, top += 2, bottom -= 2;
    const bool is_too_small = needed_share() > share_of_file(nvrui_current_entry);
    const bool is_red = is_too_small && +nvrui_screen == &nvrui_list_screen;
    set_colour(gauge->bar_colour, is_red ? 173 : 26, is_red ? 26 : 173, 26);
    fill(left + (right - left) * 10 * gauge->filled / 100, gauge->bar_colour, gauge->bar_colour);
}

static last_call draw_gauge_of_file(pointer<ui_element> gauge) {
    draw_gauge(pointer<gauge_element>(gauge), share_of_file(nvrui_current_entry));
    return {};
}
static last_call draw_needed_gauge(pointer<ui_element> gauge) {
    draw_gauge(pointer<gauge_element>(gauge), needed_share());
    return {};
}

static last_call file_gauge(pointer<ui_event> event) {
    return answer_event(event, {nvrui + 0x43E2, 0, 0, 16, 40, 56}, explain, draw_gauge_of_file);
}
static last_call needed_gauge(pointer<ui_event> event) {
    if (nvrui_mode == without_need) return {};
    return answer_event(event, {nvrui + 0x4696, 0, 0, 16, 40, 56}, explain, draw_needed_gauge);
}
GUEST_LEAF(file_gauge, nvrui + 0x43B4);
GUEST_LEAF(needed_gauge, nvrui + 0x465A);
