/*
 * Builds the display that the guest's drawing code expects. The path comes first, as the tables
 * are created, filled and linked through it; they are shown only when complete.
 */
#include "tests/support/space_display.h"

#include "guest/library/devices.h"
#include "guest/space/plays.h"
#include "tests/support/guest_run.h"

constexpr u32 name = scratch_end - 0x100;

void start_space_display() {
    const i32 path = video_path = open_path(put_text(name, "/vid"), read_and_write);
    memory = pointer<flight_memory>(scratch_end - 0x2000);
    display->field_table_a = create_field_table(path, 0, 350, 0);
    display->field_table_b = create_field_table(path, 1, 32, 0);
    display->line_table_a = create_line_table(path, 0, 480, 0);
    display->line_table_b = create_line_table(path, 1, 480, 0);
    write_field_entry(path, display->field_table_a, 0, send_line_signal);
    link_field_table(path, display->field_table_a, display->line_table_a, 0);
    link_field_table(path, display->field_table_b, display->line_table_b, 0);
    show_display(path, display->field_table_a, display->field_table_b);
    // The handler is in place before the signal is asked for, so the first one already finds it.
    catch_signals<on_signal>();
    ask_for_line_signal(path, 600, 0);
}
