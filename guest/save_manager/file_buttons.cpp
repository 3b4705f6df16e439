// What the player can do with the selected file. One button protects it or releases it again. Another one deletes it: it
// opens a question, with a button for each answer. What is protected cannot be deleted, and only saved games can be that.

#include "guest/save_manager/save_manager.h"

// Turns events on the buttons into changes of the selected file. Each handler finds the event's
// meaning, shows the button's state and then acts or draws. Protection is changed at once and the
// screen drawn again, while deletion first opens the question screen, whose yes button does the
// work. After that the manager either gets a result in nvrui_result or goes back with fresh lists.
// Without a selected file the status counts as 0, so tests of its bits fail instead of reading a
// null entry.
static u8 status() { return nvrui_current_entry ? +nvrui_current_entry->status : 0; }

static last_call draw_blank(pointer<ui_element> element) {
    constexpr i32 background_colour = 12;
    return fill_area(element->areas, nvrui_bitmap, nvrui_bitmap_width, background_colour);
}

// One of the button's own pictures.
static last_call draw_button(pointer<picture_button> button, i32 id) {
    // Null when no picture has this id, and then nothing is drawn.
    button->shown = first_that(button->pictures, [&](auto &picture) { return picture.id == id; });
    if (!button->shown) return {};
    return draw_picture(button->shown, nvrui_bitmap, nvrui_bitmap_width);
}

// ---- protection

constexpr nvrui_function<void()> change_protection{inside(nvrui + 0x2D5E, 1)};

static last_call protect_button(pointer<ui_event> event) {
    const pointer<picture_button> button(event->element);
    const meaning now = meaning_of(event, {nvrui + 0x2D8A, 20, 82, 144, 586, 658});
    if (now == nothing) return {};
    if (nvrui_current_kind != of_a_game) return now == draw ? draw_blank(button) : last_call{};

    // The condition is "a press, or a whole game". A draw or release for a game that is not whole
    // therefore shows the button disabled.
    show_state(button, now == press || status() & whole_game ? state_after[now] : disabled);
    switch (now) {
    case press:
        if (nvrui_help_mode == 1) return open_screen(button->help);
        return change_protection();
    case release: return show_changes();
    case draw: return draw_button(button, status() & is_protected ? 1 : 0);
    default: return {};
    }
}
GUEST_LEAF(protect_button, nvrui + 0x2D5E);

// A larger file takes its time. The pointer is then where it was, whatever the player did with it meanwhile.
GUEST_FUNCTION(change_protection)
    i32 buttons, x, y;
    i32 takes_long, changed;
BEGIN:
    // Exactly 128 does not count as large yet. The pointer has to be read before the file is
    // touched.
    takes_long = nvrui_current_entry->size > 128;
    if (takes_long) read_pointer(nvrui_video_path, &buttons, &x, &y);
    if (status() & is_protected) await(changed = release_file(nvrui_current_entry));
    else await(changed = protect_file(nvrui_current_entry));
    // Comes before the test for failure, so that the pointer is put back in either case.
    if (takes_long) {
        place_cursor(nvrui_video_path, x, y);
        place_pointer(nvrui_video_path, x, y);
    }
    if (changed == -1) return;
    // Flips the bit in the listed entry to match the file, so the lists need not be read again.
    // The drawing after it picks the button's picture by this bit.
    nvrui_current_entry->status ^= is_protected;
    await(nvrui_screen->draw());
END

// ---- deletion

static last_call delete_button(pointer<ui_event> event) {
    const pointer<picture_button> button(event->element);
    const meaning now = meaning_of(event, {nvrui + 0x3102, 20, 52, 84, 166, 196});
    if (now == nothing) return {};
    const bool can_delete = nvrui_current_entry && !(status() & is_protected);
    // A release is let through even when the file cannot be deleted, so that show_changes still
    // runs. A press can only open help here.
    if (!can_delete && now != release) {
        if (now == press) return explain(button);
        return now == draw ? draw_blank(button) : last_call{};
    }
    // A release must not wake a disabled button, so its state stays as it is.
    if (now != release || button->state != disabled) show_state(button, state_after[now]);
    switch (now) {
    case press: return open_screen(nvrui_help_mode == 1 ? button->help : &nvrui_question_screen);
    case release: return show_changes();
    case draw: return draw_button(button, 0);
    default: return {};
    }
}
GUEST_LEAF(delete_button, nvrui + 0x30D8);

// ---- the question, and its two answers

constexpr nvrui_function<void()> delete_selected_file{inside(nvrui + 0x490A, 1)};

// The answers are passed as plain function pointers, so the lambdas given here cannot capture
// anything.
static last_call answer_button(pointer<ui_event> event, const event_table &table, last_call (*answer)()) {
    const pointer<picture_button> button(event->element);
    const meaning now = show_event(event, table);
    if (now == press) return answer();
    if (now != draw) return {};
    button->shown = button->pictures;
    return draw_picture(button->shown, nvrui_bitmap, nvrui_bitmap_width);
}
static last_call yes_button(pointer<ui_event> event) {
    return answer_button(event, {nvrui + 0x4938, 20, 36, 52, 324, 338},
                         []() -> last_call { return delete_selected_file(); });
}
static last_call no_button(pointer<ui_event> event) {
    return answer_button(event, {nvrui + 0x4ADE, 20, 34, 48, 66, 80}, []() -> last_call { return close_screen(); });
}
GUEST_LEAF(yes_button, nvrui + 0x490A);
GUEST_LEAF(no_button, nvrui + 0x4ABA);

GUEST_FUNCTION(delete_selected_file)
    i32 size, deleted;
BEGIN:
    // Kept now because the entry is gone from the lists once list_files has built them anew.
    size = nvrui_current_entry->size;
    await(deleted = delete_entry(nvrui_current_entry));
    if (deleted == -1) {
        nvrui_result = failed;
        return;
    }
    // With 300 needed, deleting 200 leaves 100 and the manager goes on. Deleting another 100 gives
    // 0, and it ends with room_after_deleting. Without a need the number decides nothing.
    nvrui_needed_space -= size;
    if (nvrui_needed_space <= 0 && nvrui_mode != without_need) {
        nvrui_result = room_after_deleting;
        return;
    }
    // Builds the lists again without the deleted file. Both an empty list, 0, and a failed
    // reading, -1, end here.
    if (list_files() <= 0) {
        nvrui_result = no_files_left;
        return;
    }
    await(show_message(&nvrui_deleted_box, &nvrui_deleted_message));
    // The new lists are in the order of reading, so the player's chosen order has to be restored
    // before the question closes.
    sort_all_files(nvrui_sort_column);
    await(close_screen());
END
