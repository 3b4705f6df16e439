// What is seen: the display's programs, and every second field the next picture or the next step of a fade.

#include "guest/bumper/bumper.h"
#include "guest/library/devices.h"
#include "guest/library/strings.h"

// ---- the display

constexpr i32 weight_entry = 4;
constexpr u32 program_a[] = {
    0xC1000808, // both planes are added
    0xC2000000, // A lies over B
    0xC0001513, // A has 128 colours, B is DYUV
    0x78000402, // A has run lengths
    weight_a(0), no_operation, no_operation, no_operation, no_operation,
    0xD9000001, // no mosaic
    0xD0000000, // no regions
    0xD4000000,
};
constexpr u32 program_b[] = {
    no_operation, no_operation, no_operation,
    0x78000400, // no run lengths
    weight_b(0),  no_operation, no_operation,
    0xCB808080, // each line starts grey
    no_operation,
    0xDA000001, // no mosaic
    no_operation, no_operation,
};

// A PAL picture has more lines than the tables: the last row is repeated.
static bool repeats_last_row(const program_c_params &display) { return display.pal && display.lines < 560; }

void choose_edition() {
    const bumper_edition &its = edition();
    bumper_split_line = its.split_line;
    bumper_anim_rect.variable() = {{}, its.x, its.y, its.width, its.height};
    bumper_fct_count = its.instructions;
}

bool prepare_display() {
    const program_c_params &display = *bumper_params;
    if (write_field_program(bumper_video_path, display.field_table_a, 0, program_a) == -1) return false;
    if (write_field_program(bumper_video_path, display.field_table_b, 0, program_b) == -1) return false;
    if (repeats_last_row(display))
        for (const i32 table : {display.line_table_a, display.line_table_b})
            link_line(bumper_video_path, table, display.lines - 2, table, display.lines - 2);
    return true;
}

void leave_display() {
    const program_c_params &display = *bumper_params;
    const auto clear = [&](i32 table, i32 line, i32 column) {
        write_line_entry(bumper_video_path, table, line, column, no_operation);
    };
    clear(display.line_table_b, bumper_split_line, 0);
    clear(display.line_table_a, 100, 0);
    for (const i32 table : {display.line_table_a, display.line_table_b}) {
        clear(table, 0, 0);
        if (repeats_last_row(display)) clear(table, display.lines - 2, 7);
    }
}

void set_weight_a(i32 weight) {
    write_field_entry(bumper_video_path, bumper_params->field_table_a, weight_entry, weight_a(weight));
}
static void set_weight_b(i32 weight) {
    write_field_entry(bumper_video_path, bumper_params->field_table_b, weight_entry, weight_b(weight));
}
static void set_weight_of_lower_part(i32 weight) {
    write_line_entry(bumper_video_path, bumper_params->line_table_b, bumper_split_line, 0, weight_b(weight));
}

// ---- the tables that came with the film, behind its colours

static pointer<i32> picture_offsets() { return pointer<i32>(bumper_table_pcl->buffer) + bumper_fct_count; }
static pointer<i32> figure_offsets() { return picture_offsets() + edition().pictures; }

// ---- acts

static void show_next_picture(bumper_progress &now) {
    const i32 offset = picture_offsets()[now.picture++];
    if (offset == 0) bumper_ring_current = bumper_ring_current->next;
    write_line_entry(bumper_video_path, bumper_params->line_table_a, 0, 0,
                     line_start(bumper_ring_current->buffer + offset));
    if (now.picture == edition().pictures) bumper_state = cross_fade_act;
}

// The figure has half as many frames as there are steps.
static void move_figure(bumper_progress &now) {
    constexpr i32 frames = 15, line_size = 384;
    if (!bumper_frames_ready || bumper_blit_phase++ == 0) return;
    bumper_blit_phase = 0;

    const bumper_rectangle &place = bumper_anim_rect.variable();
    pointer<u8> from(bumper_frames_pcl->buffer + figure_offsets()[now.figure_frame]);
    pointer<u8> to(bumper_picture_pcl->buffer + place.y * line_size + place.x);
    for (i32 line = 0; line < place.height; line++)
        memcpy(to + line * line_size, from + line * place.width, place.width);
    now.figure_frame = (now.figure_frame + 1) % frames;
}

static void go_on_with(bumper_act act, bumper_progress &now, i32 first_step = 0) {
    bumper_state = act;
    now.step = first_step;
}

static void end_animation() {
    bumper_running = 0;
    bumper_done = 1;
}

static bool is_act(i32 state) { return state >= film_act && state <= fade_out_act; }

void show_next(bumper_progress &now) {
    constexpr pointer<i16> acts{bumper + 0x90C};
    if (!is_act(bumper_state)) return;
    switch (jump_target(acts, bumper_state - film_act)) {
    case bumper + 0x714: return show_next_picture(now);
    case bumper + 0x786: // one plane gives way to the other
        if (!bumper_picture_ready || bumper_skip_requested) return;
        set_weight_b(now.step);
        set_weight_a(full_weight - now.step);
        if (++now.step > full_weight) go_on_with(lower_part_act, now);
        break;
    case bumper + 0x80A: // the lower part appears
        set_weight_of_lower_part(now.step);
        if (++now.step <= full_weight) break;
        write_line_entry(bumper_video_path, bumper_params->line_table_b, bumper_split_line, 0, no_operation);
        go_on_with(figure_act, now, full_weight);
        break;
    case bumper + 0x87E: break; // only the figure moves
    case bumper + 0x890:        // all fades out
        set_weight_b(now.step);
        now.step -= 2;
        if (now.step > 0) break;
        set_weight_b(0);
        end_animation();
    }
    move_figure(now);
}

// ---- the early end: it fades what is there, from the weights that it has

static void fade_from(i32 weight_a, i32 weight_b) {
    if (weight_a) bumper_fade_a_done = 0;
    if (weight_b) bumper_fade_b_done = 0;
    bumper_level_a = weight_a;
    bumper_level_b = weight_b;
}

static void begin_early_end(i32 step) {
    constexpr pointer<i16> beginnings{bumper + 0xC06};
    bumper_skip_pending = 0;
    bumper_pcb->heard_channels = 0;
    if (!is_act(bumper_state)) return;
    switch (jump_target(beginnings, bumper_state - film_act)) {
    case bumper + 0xB78: return fade_from(full_weight, 0);           // the film
    case bumper + 0xB86: fade_from(full_weight - step, step); break; // both planes
    case bumper + 0xBB6:                                             // the lower part is on its way
        bumper_split_level = step;
        bumper_state = figure_act;
        [[fallthrough]];
    case bumper + 0xBC6: fade_from(0, full_weight); break;
    case bumper + 0xBD8: // it fades already
        fade_from(0, step);
        bumper_state = figure_act;
    }
    bumper_anim_on = 1;
}

template <class Level> static bool darken(const Level &level, void (*set_weight)(i32)) {
    if (level <= 0) return false;
    level = std::max(level - 6, 0);
    set_weight(level);
    return level == 0;
}

void fade_early(bumper_progress &now) {
    if (bumper_skip_pending) begin_early_end(now.step);
    if (darken(bumper_level_a, set_weight_a)) bumper_fade_a_done = 1;
    if (darken(bumper_level_b, set_weight_b)) bumper_fade_b_done = 1;
    darken(bumper_split_level, set_weight_of_lower_part);
    if (bumper_anim_on) move_figure(now);
    if (bumper_fade_a_done && bumper_fade_b_done) end_animation();
}
