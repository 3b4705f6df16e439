// Scenes: the films of encounters, and of the areas when they are seen for the first time. A drawn frame rises around them, and a
// scene can end with a question, whose answer may be to see it again.

#include "guest/library/devices.h"
#include "guest/space/plays.h"

constexpr text scene_file{space + 0x1786};
constexpr i32 frame_colour = 192;
constexpr global<array<u8, 3>, 0x2134> colour_outside;
constexpr global<array<u8, 3>, 0x2137> colour_of_scenes;

constexpr function<void()> show_scene{inside(play_scene, 1)};

GUEST_FUNCTION(play_scene, u32 next_picture)
BEGIN:
    await(poll_pointer());
    await(scene_path = open_file(scene_file));
    if (scene_path != -1) {
        await(show_scene());
        close_path(scene_path);
        await(copy_picture(picture_b, loaded_picture));
        show_picture_b();
    }
    await(load_picture(next_picture));
    if (scene_path == -1) return;
    load_colours(frame_colour, 1, colour_outside);
    await(lower_frame());
END

GUEST_FUNCTION(show_scene)
    i32 again;
BEGIN:
    await(clear_picture_a());
    await(arrange_planes(drawing_over_b));
    load_colours(frame_colour, 1, colour_outside);
    await(wait_frames(2));
    await(raise_frame());
    load_colours(frame_colour, 1, colour_of_scenes);
    do {
        await(begin_scene_film());
        await(fade(stays, comes, 3));
        await(wait_frames(4));
        if (question_is_announced && has_question()) {
            question_is_announced = 0;
            await(announce_question(dimmed));
            await(announce_question(no_ink));
        }
        await(play_scene_film());
        await(again = ask_question());
        await(fade(stays, goes, 3));
    } while (again);
END

// ---- an area's own scenes

constexpr i32 first_number = 79, scene_of_lost_life = 6, scene_of_last_life = 8;
constexpr global<array<u8, playable_areas>, 0x18F6> scenes_of_areas;

constexpr function<void()> play_area_scene{inside(show_new_area, 1)};

GUEST_FUNCTION(show_new_area)
    i32 scene, number;
BEGIN:
    scene = +scenes_of_areas[area];
    number = scene + first_encounter_of(arrivals);
    begin_scene(arrivals, scene, first_number + (player_is_there() ? +scene : scene_of_lost_life));
    if (was_seen(number)) return;
    if (player_is_there()) mark_as_seen(number);
    await(play_area_scene());
END

GUEST_FUNCTION(play_area_scene)
BEGIN:
    await(copy_picture(loaded_picture, picture_b));
    await(play_scene(area_picture()));
    await(finish_load());
END

// With eight lives left it has the question of the last one.
static void begin_scene_of_loss(i32 lives) {
    const i32 scene = lives == 1 ? scene_of_last_life : scene_of_lost_life;
    begin_scene(arrivals, scene, first_number + (lives == 8 ? scene_of_last_life : scene));
}

GUEST_FUNCTION(recover)
BEGIN:
    shared->record.energy = +shared->record.max_energy;
    begin_scene_of_loss(shared->record.lives);
    await(bring_panel_in());
    await(play_area_scene());
END

// ---- the question

constexpr global<array<u8, 42>, 0x2827> questions; // the encounters that have one, up to 255

i32 has_question() {
    for (const auto &its : questions.variable().items) {
        if (its == encounter) return 1;
        if (its == 255) return 0;
    }
    return 0;
}
GUEST_LEAF(has_question, space + 0x2DFC);
