// The flight's course, from its start to its end. The launcher runs it between any two visits to the side-view world. What the
// program before has left tells what comes first: an ending, the introduction, a word about a saved game, or just the area.
// Then the player gives commands, until one of them leads out of here.

#include "guest/library/devices.h"
#include "guest/library/random.h"
#include "guest/space/panel.h"
#include "guest/space/plays.h"

// ---- start and end

constexpr text disc_name{space + 0x2F2}, event_name{space + 0x3CDE};
constexpr global<text, 0x2750> shared_name;
constexpr u32 memory_behind_pictures = 2 * distance_of_pictures;

static bool link_game() {
    const i32 module = link_module(shared_name, 0);
    if (module == -1) return false;
    shared = module_data<shared_game_block>(module);
    came_from = +shared->handover_state;
    area = std::clamp<i32>(static_cast<i8>(shared->record.area_number), 0, playable_areas - 1);

    display->field_table_a = +shared->field_table_a;
    display->field_table_b = +shared->field_table_b;
    display->line_table_a = +shared->line_table_a;
    display->line_table_b = +shared->line_table_b;
    drawn_picture = +shared->memory_a;
    picture_a = shared->memory_a + distance_of_pictures;
    picture_b = +shared->memory_b;
    loaded_picture = shared->memory_b + distance_of_pictures;
    memory = pointer<flight_memory>(shared->memory_b + memory_behind_pictures);
    sound_bank = shared->memory_a + memory_behind_pictures;
    return true;
}

constexpr function<void()> prepare{space + 0x3CEA};
constexpr function<i32()> greet_player{space + 0x8CC};

GUEST_FUNCTION(run_flight)
    i32 goes_on;
BEGIN:
    if (!link_game()) await(end_program(module_errno()));
    await(disc_path = open_file(disc_name));
    if (disc_path == -1) await(end_program(module_errno()));
    catch_signals<on_signal>();
    await(prepare());
    await(poll_pointer());
    memory->stack = cpu.a[7];
    await(goes_on = greet_player());
    if (goes_on) await(take_commands());
    await(end_flight());
END

constexpr global<random_series, 0x7A> series;
i32 random_below(i32 count) { return series->below(count); }
GUEST_LEAF(random_below, space + 0x7EE2);

GUEST_FUNCTION(prepare)
BEGIN:
    colours_cycle = 0;
    video_path = open_path(shared->video_name, 0);
    audio_path = open_path(shared->audio_name, write_only);
    if (video_path == -1 || audio_path == -1) await(end_program(module_errno()));
    set_up_cursor();
    await(set_attenuation(audio_path, normal_sound));
    await(clear_picture_a());
    set_up_display();
    series->begin();
    link_event(event_name);
    ask_for_line_signal(video_path, frame_signal, 0);
    if (came_from == restart) return; // the introduction needs none of this
    await(load_data(0, address_of(&colour_table[0]), 1));
    await(load_data(first_picture, drawn_picture, picture_sectors));
    load_colours(0, 256, colour_table);
    await(load_data(font_offset, address_of(&memory->font), 2));
    take_font();
    await(load_sounds());
    colours_cycle = 1;
END

GUEST_FUNCTION(end_flight)
BEGIN:
    shape_flights_cursor();
    cancel_line_signal(video_path);
    await(end_program(0));
END

// ---- what comes first

// By its place among the long films
static u32 film_of_ending() {
    switch (came_from) {
    case lost_last_life: return 0x11E8800;
    case first_ending: return 0x1A51000;
    case second_ending: return 0x2741800;
    default: return 0;
    }
}
static bool is_where_he_was() { return came_from == save_game || came_from == save_failed || came_from == load_failed; }
static bool tells_of_saved_game() { return is_where_he_was() || came_from == load_game; }

constexpr function<void()> show_area{space + 0x1062}, show_other_area{inside(greet_player, 1)};
constexpr function<void()> tell_of_saved_game{inside(greet_player, 2)}, begin_in_area{inside(greet_player, 3)};

// The result tells whether the player gives commands now.
GUEST_FUNCTION(greet_player)
BEGIN:
    if (film_of_ending()) {
        await(show_ending(film_of_ending()));
        await(show_credits());
        hand_over(finish);
        return 0;
    }
    if (came_from == finish) {
        await(show_credits());
        return 0;
    }
    if (came_from == restart) {
        await(show_intro());
        await(show_area());
        hand_over(new_game);
        return 0;
    }
    if (came_from == lost_life) {
        await(recover());
        return 1;
    }
    if (!is_where_he_was() && (shared->save_slot_byte & area_bits) != area) await(show_other_area());
    await(tells_of_saved_game() ? tell_of_saved_game() : begin_in_area());
    return 1;
END

GUEST_FUNCTION(show_area)
BEGIN:
    await(load_picture(travel_picture(area, 3)));
    await(finish_load());
    await(copy_picture(picture_b, loaded_picture));
    show_picture_b();
    await(fade(goes, comes, 1));
END

static void note_area() { shared->save_slot_byte = (shared->save_slot_byte & ~area_bits) | (area & area_bits); }

GUEST_FUNCTION(show_other_area)
BEGIN:
    await(load_picture(travel_picture(area, 3)));
    await(arrange_planes(only_b));
    await(copy_picture(picture_a, picture_b));
    await(fade(comes, goes, 20));
    await(finish_load());
    await(copy_picture(picture_b, loaded_picture));
    await(fade(goes, comes, 1));
    await(clear_picture_a());
    note_area();
END

GUEST_FUNCTION(tell_of_saved_game)
BEGIN:
    await(arrange_planes(drawing_over_b));
    await(play_effect(came_from == save_failed || came_from == load_failed ? refuse_sound : accept_sound));
    await(show_card());
    hand_over(play_on);
    await(bring_panel_in());
    await(hold_picture(151));
    await(close_lower_bands());
    await(remove_panels());
END

GUEST_FUNCTION(begin_in_area)
BEGIN:
    hand_over(play_on);
    await(bring_panel_in());
    if (!player_is_there()) await(show_new_area());
END

// ---- the player's commands

constexpr pointer<i16> what_commands_do{space + 0xBF6};
enum deed : u32 {
    look_again = space + 0xBC0,
    back_to_game = space + 0xC06,
    travel = space + 0xC18,
    ask_to_save = space + 0xC4C,
    quit_game = space + 0xC5E,
    ask_to_load = space + 0xCA4,
    ask_to_save_file = space + 0xCB6,
    ask_to_load_file = space + 0xCC8
};

static i32 request_of(u32 deed) {
    switch (deed) {
    case back_to_game: return play_on;
    case ask_to_save: return save_game;
    case ask_to_load: return load_game;
    case ask_to_save_file: return save_to_file;
    case ask_to_load_file: return load_from_file;
    default: return 0;
    }
}

constexpr function<void()> travel_on{inside(take_commands, 1)}, end_game{inside(take_commands, 2)};

GUEST_FUNCTION(take_commands)
    i32 chosen;
    u32 deed;
BEGIN:
    for (;;) {
        scene_group = +area; // which the demonstration shows where its table names nobody
        scene_in_group = destination % 5;
        await(chosen = ask_for_command());
        if (chosen < 0 || chosen > 7) continue;
        deed = jump_target(what_commands_do, chosen);
        if (deed == travel) {
            await(travel_on());
        } else if (deed == quit_game) {
            await(end_game());
            return;
        } else if (request_of(deed)) {
            hand_over(request_of(deed));
            await(take_panel_away());
            return;
        }
    }
END

GUEST_FUNCTION(travel_on)
BEGIN:
    await(depart());
    area = +destination;
    await(arrive());
    shared->record.area_number = static_cast<u8>(area);
    note_area();
END

// Only the demonstration begins again.
GUEST_FUNCTION(end_game)
BEGIN:
    hand_over(player_is_there() ? finish : restart);
    await(take_panel_away());
    if (player_is_there()) {
        await(show_credits());
        return;
    }
    shared->record.area_number = 0;
    await(clear_picture_a());
    await(fade(goes, goes, 1));
END
