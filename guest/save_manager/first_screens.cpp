// The two screens with which the manager can begin: the proposal of one file to delete, and the list of all. When there is
// no file to propose, the player gets the list.

#include "guest/library/strings.h"
#include "guest/save_manager/save_manager.h"

struct first_screen {
    u32 background, space, game; // in the data area: the pointer begins in the space, and the game is named there
    std::initializer_list<u32> elements; // in the order in which they are drawn
};
constexpr first_screen proposal{
    0x6154, 0x618C, 0x5EA6, {0x5D68, 0x5E4A, 0x5E7A, 0x5D98, 0x5DE6, 0x5EF0, 0x5F54, 0x603C, 0x60A0, 0x6104, 0x612C}
};
constexpr first_screen list{
    0x5CDE,
    0x5D16,
    0x575C,
    {0x55BE, 0x56A0, 0x56D0, 0x5700, 0x5730, 0x55EE, 0x563C, 0x5806, 0x586A, 0x5952, 0x57A6, 0x57D6, 0x5BC6, 0x5C2A,
      0x5C8E, 0x5CB6}
};

// ---- opening

static void grey_out(pointer<ui_screen> screen) {
    for (ui_element &element : chain(screen->elements))
        if (element.kind & greyed_out)
            set_colour(static_cast<i8>(pointer<button_element>(pointer_to(&element))->colours[0].index), 174, 174, 174);
}
GUEST_LEAF(grey_out, nvrui + 0xC42);

static void start_screen(pointer<ui_screen> screen, const first_screen &my) {
    nvrui_help_mode = 0;
    show_usual_cursor();
    grey_out(screen);
    nvrui_screen = screen;
    nvrui_under_pointer = in_data_area<ui_element>(my.space);
    strcpy(in_data_area<char>(my.game), nvrui_game);
    forget_events();
    queue_event(draw_request, in_data_area<ui_element>(my.background));
}

constexpr nvrui_function<i32()> show_proposal{nvrui + 0x1218}, show_list{nvrui + 0x14A8};

GUEST_FUNCTION(open_proposal)
    i32 shown;
BEGIN:
    start_screen(&nvrui_proposal_screen, proposal);
    await(shown = show_proposal());
    return shown;
END

GUEST_FUNCTION(open_list)
    i32 shown;
BEGIN:
    start_screen(&nvrui_list_screen, list);
    sort_all_files(size_column);
    nvrui_sort_column = size_column;
    await(shown = show_list());
    return shown;
END

// ---- showing, now and whenever something has changed

static bool ask_to_draw_all(const first_screen &my) {
    for (const u32 offset : my.elements) {
        const auto element = in_data_area<ui_element>(offset);
        if (element == &nvrui_file_list && element->kind & skip_once) element->kind &= ~skip_once;
        else if (!queue_event(draw_request, element)) return false;
    }
    return queue_event(pointer_came, nvrui_under_pointer);
}

GUEST_FUNCTION(show_proposal)
BEGIN:
    if (list_files() == -1) return -1;
    if (propose_file(nvrui_game, &nvrui_current_entry, &nvrui_current_index, &nvrui_current_kind) == -1) {
        select_first_file();
        await(open_list());
        return 0;
    }
    await(uncover_screen());
    return ask_to_draw_all(proposal) ? 0 : -1;
END

GUEST_FUNCTION(show_list)
BEGIN:
    if (nvrui_current_entry) nvrui_current_index = std::min(+nvrui_current_index, listed_files() - 1);
    else nvrui_current_index = 0;
    find_entry(nvrui_current_index, &nvrui_current_entry, &nvrui_current_kind);
    await(uncover_screen());
    return ask_to_draw_all(list) ? 0 : -1;
END
