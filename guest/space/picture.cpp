// Pictures never move in memory to appear or to slide: each row of the display can show any line of any picture.

#include "guest/library/devices.h"
#include "guest/space/plays.h"

void show_lines(i32 table, i32 row, i32 count, u32 picture, i32 first_line) {
    guest_local<array<u32, picture_lines>> starts;
    for (i32 n = 0; n < count; n++) starts.value[n] = line_start(picture + (first_line + n) * picture_width);
    write_rows(video_path, table, row, line_start_column, count, 1, starts.value);
}

// The driver counts two lines for each row.
void let_rows_run_on(i32 row, i32 count) {
    clear_lines(video_path, display->line_table_a, 2 * row, line_start_column, 2 * count, 1);
}

void show_picture_a() { show_lines(display->line_table_a, 0, picture_lines, picture_a); }
void show_picture_b() { show_lines(display->line_table_b, 0, picture_lines, picture_b); }

// A copy takes the time of 8 instructions for every 88 bytes, and signals come meanwhile.
constexpr i32 slice = picture_size / 8;

GUEST_FUNCTION(copy_block, u32 to, u32 from, i32 size)
    i32 done;
BEGIN:
    for (; done < size; done += slice) {
        std::memmove(ram_at(to + done), ram_at(from + done), std::min(size - done, slice));
        await(pass_time(slice / 11));
    }
END

GUEST_FUNCTION(clear_picture_a)
    i32 done;
BEGIN:
    for (; done < picture_size; done += slice) {
        std::memset(ram_at(picture_a + done), 0, slice);
        await(pass_time(slice / 22));
    }
END

// ---- how the planes lie above each other

static void set_arrangement(u32 transparency, u32 coding) {
    write_field_entry(video_path, display->field_table_a, 0, transparency);
    write_field_entry(video_path, display->field_table_a, 2, coding);
}
void add_photographs() { set_arrangement(both_planes(never, never), photographs); }

GUEST_FUNCTION(arrange_planes, i32 how)
BEGIN:
    move_frame_signal(20);
    await(wait_frames(1));
    if (how == drawing_over_b) set_arrangement(one_plane(by_colour, never), drawing_and_photograph);
    else add_photographs();
    set_weight(plane_a, how == drawing_over_b ? full_weight : 0);
    set_weight(plane_b, how == darkness ? 0 : full_weight);
    await(wait_frames(1));
END

GUEST_FUNCTION(prepare_pictures)
BEGIN:
    await(arrange_planes(only_b));
    show_picture_b();
    show_lines(display->line_table_a, 0, strip_row, picture_a);
END

// The lower strip always has a drawing, whatever the rows above show.
void set_up_strip() {
    memory->has_strip = 1;
    write_row_program(
        video_path, display->line_table_a, strip_row, 2,
        std::array{a_in_front, one_plane(by_colour, never), drawing_and_photograph, weight_a(brightness)});
}
void clear_strip() {
    memory->has_strip = 0;
    write_row_program(video_path, display->line_table_a, strip_row, 2,
                      std::array{no_operation, no_operation, no_operation, no_operation});
}

// ---- weights. No plane shows more than the brightness, which sinks when nobody is there.

static void show_weight(plane which) {
    constexpr i32 column = 4;
    const bool is_a = which == plane_a;
    const i32 weight = std::min<i32>(memory->weights[which], brightness);
    write_line_entry(video_path, is_a ? display->line_table_a : display->line_table_b, 0, column,
                     is_a ? weight_a(weight) : weight_b(weight));
}

void set_weight(plane which, i32 weight) {
    memory->weights[which] = static_cast<u8>(weight);
    show_weight(which);
}

static void set_weight_of(plane which, i32 change, i32 progress) {
    if (change) set_weight(which, change == comes ? progress : full_weight - progress);
}

constexpr function<void(i32 a, i32 b, i32 progress)> show_progress{inside(fade, 1)};
GUEST_FUNCTION(show_progress, i32 a, i32 b, i32 progress)
BEGIN:
    set_weight_of(plane_a, a, progress);
    set_weight_of(plane_b, b, progress);
    if (shows_itself && a * b < 0) await(poll_pointer());
    await(wait_frames(1));
END

GUEST_FUNCTION(fade, i32 a, i32 b, i32 step)
    i32 progress;
BEGIN:
    for (; progress <= full_weight; progress += std::max(+step, 1)) await(show_progress(a, b, progress));
    await(show_progress(a, b, full_weight));
END

// ---- ten minutes without the player

void adjust_brightness() {
    constexpr i32 ten_minutes = 10 * 60 * 60, darkest = 11, step = 2;
    const i32 wanted = idle_frames < ten_minutes ? full_weight : darkest;
    if (brightness == wanted) return;
    const i32 now = std::clamp<i32>(brightness, darkest, full_weight);
    brightness = std::clamp(wanted, now - step, now + step);
    show_weight(plane_a);
    show_weight(plane_b);
    if (memory->has_strip)
        write_row_program(video_path, display->line_table_a, strip_row, 5, std::array{weight_a(brightness)});
}
