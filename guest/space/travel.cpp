// Travelling: a row of photographs, each of which blends into the next while that comes from the disc. Halfway there may be an
// encounter.

#include "guest/space/plays.h"

constexpr function<void(i32 in_plane, u32 next_picture)> show_next{inside(depart, 1)};

// The picture that was loaded comes into a plane, and the next one, if there is any, is loaded meanwhile. The player can end the
// demonstration while plane B is seen, which then fades.
GUEST_FUNCTION(show_next, i32 in_plane, u32 next_picture)
BEGIN:
    if (in_plane == plane_a) await(watch_player());
    await(finish_load());
    await(copy_picture(in_plane == plane_a ? picture_a : picture_b, loaded_picture));
    if (next_picture) await(load_picture(next_picture));
    await(in_plane == plane_a ? fade(comes, goes, 1) : fade(goes, comes, 1));
END

GUEST_FUNCTION(depart)
    i32 is_met;
BEGIN:
    await(prepare_pictures());
    await(play_effect(travel_sound));
    await(show_next(plane_a, travel_picture(area, 5)));
    await(show_next(plane_b, travel_picture(area, 6)));
    await(watch_player());
    await(is_met = meet_somebody());
    if (!is_met) return;
    await(show_next(plane_a, picture_at(encounter_pictures, scene_group)));
    await(show_next(plane_b, 0));
    await(watch_player());
    await(play_scene(travel_picture(destination, 0)));
    await(watch_player());
END

GUEST_FUNCTION(arrive)
BEGIN:
    await(prepare_pictures());
    await(show_next(plane_a, travel_picture(area, 1)));
    await(play_effect(travel_sound));
    await(show_next(plane_b, travel_picture(area, 2)));
    await(show_next(plane_a, travel_picture(area, 3)));
    await(show_next(plane_b, area_picture()));
    await(watch_player());
    await(finish_load());
    await(show_new_area());
    await(watch_player());
END

// ---- who is met. What the story has made due comes first, and else chance picks from the destination's list. Nobody is met
// twice, nor whom the story has ruled out.

constexpr i32 last_due = 92, list_length = 26;
constexpr global<array<u8, 16>, 0x275A> group_starts;
constexpr global<array<u8, playable_areas>, 0x276A> list_counts;
constexpr global<array<array<u8, list_length>, playable_areas>, 0x2771> encounter_lists;

static bool has(const auto &set, i32 n) { return set.items[n / 8 % 12] >> n % 8 & 1; }
bool was_seen(i32 n) { return has(shared->record.encounters_seen, n); }
void mark_as_seen(i32 n) { shared->record.encounters_seen[n / 8 % 12] |= 1 << n % 8; }
static bool is_possible(i32 n) { return !was_seen(n) && !has(shared->record.encounters_ruled_out, n); }

i32 first_encounter_of(i32 group) { return group_starts[group]; }

void begin_scene(i32 group, i32 n, i32 number) {
    scene_group = group;
    scene_in_group = n;
    encounter = number;
}

// A place among the films for areas stands for nobody.
static void meet(i32 number) {
    i32 group = 0;
    while (group < 15 && number >= group_starts[group + 1]) group++;
    if (number < group_starts[group]) return;
    if (group == arrivals) {
        begin_scene(0, 0, 0);
        return;
    }
    mark_as_seen(number);
    begin_scene(group, number - group_starts[group], number);
}

static i32 pick_encounter() {
    for (i32 n = 0; n <= last_due; n++)
        if (has(shared->record.encounters_due, n) && is_possible(n)) return n;

    const i32 there = std::clamp(+destination, 0, playable_areas - 1);
    const i32 count = std::min<i32>(list_counts[there], list_length);
    if (count == 0) return -1;
    for (i32 tries = 0; tries < 15; tries++) {
        const i32 n = encounter_lists[there][random_below(count)];
        if (is_possible(n)) return n;
    }
    for (i32 i = 0; i < count - 1; i++) // the last one is left to chance
        if (is_possible(encounter_lists[there][i])) return encounter_lists[there][i];
    return -1;
}

GUEST_FUNCTION(meet_somebody)
    i32 number;
BEGIN:
    if (!player_is_there()) {
        await(give_next_input());
        return 1;
    }
    number = pick_encounter();
    if (number == -1) return 0;
    meet(number);
    return 1;
END
