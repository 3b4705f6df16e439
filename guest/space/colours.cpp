// Plane A's 256 colours, and six runs of them that take each other's place all the time. No two change in the same frame, nor in
// two frames one after the other, and the runs that come first have priority.

#include "guest/library/devices.h"
#include "guest/space/picture.h"

// The display's program for a field selects a bank before each 64 colours.
constexpr i32 first_entry = 20, bank_size = 64;
static i32 entry_of(i32 n) { return first_entry + 1 + n + n / bank_size; }
static u32 load_colour(i32 n, const big_endian<u8> *rgb) {
    return colour(n % bank_size, rgb[0] << 16 | rgb[1] << 8 | rgb[2]);
}

void load_colours(i32 first, i32 count, pointer<u8> colours) {
    for (i32 n = 0; n < count; n++)
        write_field_entry(video_path, display->field_table_a, entry_of(first + n),
                          load_colour(first + n, &colours[3 * n]));
}

// ---- cycles

struct colour_cycle {
    i32 pause, phases;
    i32 first, count, group; // each group of colours turns by itself
    i32 way;                 // upwards or downwards through the table
    i32 swing;               // after half as many phases it turns back; 0: never
    bool can_rest;
};
constexpr colour_cycle colour_cycles[] = {
    {3, 4,  4,   4,  4,  1,  0,  false},
    {9, 24, 102, 12, 12, -1, 0,  false},
    {7, 6,  28,  12, 6,  1,  0,  false},
    {1, 24, 87,  15, 15, -1, 24, true },
    {1, 24, 114, 12, 12, 1,  12, true },
    {0, 6,  10,  18, 6,  1,  0,  true },
};
constexpr i32 cycle_count = std::size(colour_cycles);
constexpr global<array<i32, cycle_count>, 0x2104> phases;
constexpr global<i32, 0x211C> one_has_changed;
constexpr global<array<i32, cycle_count>, 0x213A> waits;

static void show_phase(const colour_cycle &cycle, i32 phase) {
    const i32 in_swing = cycle.swing ? phase % cycle.swing : phase;
    const i32 turn = cycle.way * (cycle.swing ? std::min(in_swing, cycle.swing - in_swing) : in_swing);
    for (i32 n = 0; n < cycle.count; n++) {
        const i32 in_group = n % cycle.group, turned = (in_group + turn + 2 * cycle.phases * cycle.group) % cycle.group;
        const i32 place = cycle.first + n, shown = place - in_group + turned;
        write_field_entry(video_path, display->field_table_a, entry_of(place),
                          load_colour(place, &colour_table[3 * shown]));
    }
}

void turn_colours() {
    if (std::exchange(one_has_changed.variable(), 0)) return;
    for (i32 n = 0; n < cycle_count; n++) {
        const colour_cycle &cycle = colour_cycles[n];
        if (waits[n]++ <= cycle.pause) continue;
        waits[n] = 0;
        one_has_changed = 1;
        if (cycle.can_rest && some_colours_rest) return;
        phases[n] = (phases[n] + 1) % cycle.phases;
        show_phase(cycle, phases[n]);
        return;
    }
}
GUEST_LEAF(turn_colours, space + 0x73F2);

// ---- the display's programs at the start. Before the introduction all is dark.

void set_up_display() {
    constexpr u32 plain_lines = 0x78000400, photograph_start_a = 0xCA108080, photograph_start_b = 0xCB108080;
    constexpr u32 no_mosaic_a = 0xD9000001, no_mosaic_b = 0xDA000001, black_is_transparent = 0xC4000000;
    const i32 weight = came_from == restart ? 0 : full_weight;
    constexpr u32 none = no_operation;

    // clang-format off
    write_field_program(video_path, display->field_table_a, 0, std::array{
        one_plane(by_colour, never), a_in_front, drawing_and_photograph, plain_lines, weight_a(weight),
        black_is_transparent, none, photograph_start_a, none, no_mosaic_a,
        none, none, none, none, none, none, none, none, none, none});
    write_field_program(video_path, display->field_table_b, 0, std::array{
        none, none, none, plain_lines, weight_b(weight), none, none, photograph_start_b, none, no_mosaic_b});
    // clang-format on
    for (i32 bank = 0; bank < 4; bank++)
        write_field_entry(video_path, display->field_table_a, first_entry + bank * (bank_size + 1), colour_bank(bank));

    // Black is transparent, so that an empty drawing hides nothing.
    write_field_entry(video_path, display->field_table_a, entry_of(0), colour(0, 0x000000));

    for (const i32 table : {+display->line_table_a, +display->line_table_b})
        clear_lines(video_path, table, 0, 0, 2 * picture_lines, 7);
    clear_strip();
    // The regions that the areas leave behind would go on to weigh plane B.
    write_row_program(
        video_path, display->line_table_a, 1, 0,
        std::array{region(0, no_effect, 0), region(1, no_effect, 0), region(2, no_effect, 0), region(3, no_effect, 0)});
    set_weight(plane_a, weight);
    set_weight(plane_b, weight);
    show_picture_a();
    show_picture_b();
    move_frame_signal(2);
}
