// What the player can ask for between two visits: to go on where he is, to travel to another area, to save or load a game, to
// end it, or to watch the demonstration.

#include "guest/space/panel.h"
#include "guest/space/plays.h"

constexpr function<void()> choose_destination{space + 0x10B8};
constexpr function<void()> show_first_page{inside(ask_for_command, 1)}, show_options{space + 0x2746};
constexpr function<i32()> ask_further{space + 0x28A8};
constexpr function<void()> begin_demonstration{inside(show_options, 1)};

GUEST_FUNCTION(ask_for_command)
BEGIN:
    await(wait_for_effect());
    if (!has_no_music) await(start_music());
    do await(show_first_page());
    while (command == nothing_chosen);
    return command;
END

GUEST_FUNCTION(show_first_page)
BEGIN:
    await(clear_picture_a());
    await(arrange_planes(drawing_over_b));
    move_frame_signal(140);
    await(show_page(first_page));
    if (command == travel_command) await(choose_destination());
    else if (command == more_commands) await(show_options());
END

// ---- more commands

GUEST_FUNCTION(show_options)
    i32 again;
BEGIN:
    do {
        await(show_page(options_page));
        await(again = ask_further());
    } while (again);
    if (command == demonstration_command) await(begin_demonstration());
END

constexpr function<void()> show_chosen_slot{space + 0x33BE};

// The result is 1 when the player has changed his mind.
GUEST_FUNCTION(ask_further)
BEGIN:
    if (command == nothing_chosen || command == demonstration_command) return 0;
    await(show_page(command == quit_command ? confirmation_page : slot_page));
    if (chosen_answer == 0) return 1;
    if (command != quit_command) {
        shared->save_slot_byte = (shared->save_slot_byte & ~slot_bits) | (chosen_answer & 7) << 3;
        await(show_chosen_slot());
    }
    return 0;
END

GUEST_FUNCTION(show_chosen_slot)
BEGIN:
    await(hide_lower_bands());
    write_chosen_slot();
    await(open_lower_bands());
END

GUEST_FUNCTION(begin_demonstration)
BEGIN:
    shared->save_slot_byte = (shared->save_slot_byte & ~player_was_there) | shows_itself_soon;
    input_step = -1;
    shows_itself = 1;
    has_no_music = 0;
    destination = 0;
    command = travel_command;
    await(load_picture(travel_picture(area, 4)));
    await(clear_picture_a());
    await(wait_frames(1));
    set_weight(plane_a, 0);
    set_weight(plane_b, full_weight);
END

// ---- where to

constexpr function<void()> ask_for_destination{space + 0x1F54}, show_b_alone{inside(choose_destination, 1)};

GUEST_FUNCTION(choose_destination)
BEGIN:
    await(prepare_pictures());
    await(copy_picture(picture_a, loaded_picture));
    await(fade(comes, goes, 2));
    await(copy_picture(loaded_picture, picture_b));
    await(show_b_alone());
    await(ask_for_destination());
    await(wait_frames(1));
    await(copy_picture(picture_a, loaded_picture));
    if (command == travel_command) await(load_picture(travel_picture(area, 4)));
    else await(copy_picture(loaded_picture, picture_b));
    await(fade(comes, goes, 2));
    await(show_b_alone());
END

// With what plane A has shown.
GUEST_FUNCTION(show_b_alone)
BEGIN:
    await(copy_picture(picture_b, picture_a));
    await(wait_frames(1));
    set_weight(plane_a, 0);
    set_weight(plane_b, full_weight);
    await(wait_frames(1));
END

// Two areas are closed until the story opens them.
static bool is_closed() {
    if (command == nothing_chosen || !player_is_there()) return false;
    return (destination == 4 && !(shared->record.open_areas & area_4_is_open)) ||
           (destination == 5 && !(shared->record.open_areas & area_5_is_open));
}

GUEST_FUNCTION(ask_for_destination)
BEGIN:
    await(clear_picture_a());
    await(arrange_planes(drawing_over_b));
    for (;;) {
        place_marker();
        await(show_page(destination_page));
        if (!is_closed()) break;
        await(show_page(notice_page));
    }
    await(clear_picture_a());
    await(arrange_planes(only_b));
END

// ---- the panel slides in from below, row by row, and out again

constexpr i32 strip_rows = picture_lines - strip_row;

GUEST_FUNCTION(bring_panel_in)
    i32 rows;
BEGIN:
    await(load_picture(area_picture()));
    await(arrange_planes(drawing_over_b));
    move_frame_signal(238);
    for (rows = 1; rows <= strip_rows; rows++) {
        await(wait_frames(1));
        show_lines(display->line_table_a, picture_lines - rows, rows, drawn_picture, strip_row);
    }
    set_up_strip();
    await(finish_load());
END

GUEST_FUNCTION(take_panel_away)
    i32 rows;
BEGIN:
    await(arrange_planes(drawing_over_b));
    move_frame_signal(238);
    for (rows = strip_rows - 1; rows >= 0; rows--) {
        await(wait_frames(1));
        show_lines(display->line_table_a, picture_lines - rows - 1, 1, picture_a, picture_lines - rows - 1);
        show_lines(display->line_table_a, picture_lines - rows, rows, drawn_picture, strip_row);
    }
    clear_strip();
END
