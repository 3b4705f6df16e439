// Films have a frame around them, a drawing that rises row by row over the picture and sinks again, while the photograph behind
// it fades. Each row shows what follows the line above, so that only the frame's first row has to move.

#include "guest/library/devices.h"
#include "guest/space/plays.h"

constexpr i32 top_row = 12, last_row = strip_row - 1;

// Below the frame's first row the picture runs on, and above it what was there.
static void put_top_at(i32 row, bool rises) {
    const u32 start = line_start(drawn_picture + top_row * picture_width);
    const std::array<u32, 3> rising = {start, no_operation, no_operation},
                             sinking = {no_operation, no_operation, start};
    for (i32 n = 0; n < 3 && row + n <= last_row; n++)
        write_row_program(video_path, display->line_table_a, row + n, line_start_column,
                          std::array{(rises ? rising : sinking)[n]});
    if (row >= top_row && row <= top_row + full_weight) set_weight(plane_b, row - top_row);
}

GUEST_FUNCTION(raise_frame)
    i32 row;
BEGIN:
    if (has_question()) {
        await(announce_question(highlight));
        question_is_announced = 1;
    }
    move_frame_signal(2);
    colours_cycle = some_colours_rest = 1;
    await(play_effect(frame_sound));
    let_rows_run_on(1, last_row);
    for (row = last_row; row >= top_row; row--) {
        await(wait_frames(1));
        put_top_at(row, true);
    }
    await(wait_frames(1));
    show_lines(display->line_table_a, 0, 1, drawn_picture);
    let_rows_run_on(1, last_row);
    move_frame_signal(160);
    some_colours_rest = 0;
END

GUEST_FUNCTION(lower_frame)
    i32 row;
BEGIN:
    await(clear_picture_a());
    colours_cycle = some_colours_rest = 1;
    await(play_effect(frame_sound));
    move_frame_signal(2);
    await(wait_frames(1));
    put_top_at(top_row - 2, false);
    await(wait_frames(1));
    show_lines(display->line_table_a, 0, 1, picture_a);
    await(wait_frames(1));
    for (row = top_row - 2; row <= last_row; row++) {
        await(wait_frames(1));
        put_top_at(row, false);
    }
    await(wait_frames(1));
    show_lines(display->line_table_a, 0, strip_row, picture_a);
    set_weight(plane_b, full_weight);
    some_colours_rest = 0;
END
