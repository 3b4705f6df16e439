// What is on the screens and only shows something: pictures, and the space around them. A click there puts help away.

#include "guest/save_manager/save_manager.h"

last_call answer_event(pointer<ui_event> event, const event_table &table, element_action *click,
                       element_action *draw_it) {
    switch (meaning_of(event, table)) {
    case press: return click(event->element);
    case release: return show_changes();
    case draw: return draw_it(event->element);
    default: return {};
    }
}

last_call explain(pointer<ui_element> element) {
    if (nvrui_help_mode == 1) return open_screen(element->help);
    return {};
}

static last_call click_beside(pointer<ui_element>) { return put_help_away(); }

// One of the pictures that elements share. It is put where the element is, and its colour 0 leaves what is there.
static last_call draw_shared(pointer<ui_element> element) {
    const pointer<picture_element> place(element);
    const auto picture = first_that(+nvrui_pictures, [&](auto &one) { return one.id == place->picture; });
    if (!picture) return {};
    picture->x = place->x;
    picture->y = place->y;
    return draw_cut_out(picture, nvrui_bitmap, nvrui_bitmap_width, 0);
}
static last_call draw_first(pointer<ui_element>) {
    return draw_picture(&nvrui_first_picture, nvrui_bitmap, nvrui_bitmap_width);
}
static last_call draw_second(pointer<ui_element>) {
    return draw_picture(&nvrui_second_picture, nvrui_bitmap, nvrui_bitmap_width);
}
static last_call draw_nothing(pointer<ui_element>) { return {}; }

static last_call shared_picture(pointer<ui_event> event) {
    return answer_event(event, {nvrui + 0x2802, 0, 0, 16, 54, 66}, click_beside, draw_shared);
}
static last_call first_picture(pointer<ui_event> event) {
    return answer_event(event, {nvrui + 0x28AA, 0, 0, 16, 54, 66}, click_beside, draw_first);
}
static last_call second_picture(pointer<ui_event> event) {
    return answer_event(event, {nvrui + 0x2922, 0, 0, 16, 54, 66}, click_beside, draw_second);
}
static last_call empty_area(pointer<ui_event> event) {
    return answer_event(event, {nvrui + 0x299A, 0, 0, 10, 48}, click_beside, draw_nothing);
}
GUEST_LEAF(shared_picture, nvrui + 0x27D4);
GUEST_LEAF(first_picture, nvrui + 0x288E);
GUEST_LEAF(second_picture, nvrui + 0x2906);
GUEST_LEAF(empty_area, nvrui + 0x297E);
