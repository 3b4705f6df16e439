/*
 * Makes the test disc and brings the main game up on it without running its own start. The image
 * is written and opened, the module loaded and its process created; then the registers, paths,
 * display tables and memory are filled in. The helpers write through `shared`, and the tables need
 * the video path, so both are set before they are called.
 */
#include "tests/support/main_game.h"

#include "guest/library/devices.h"
#include "guest/main_game/disc/disc.h"
#include "guest/main_game/display/display.h"
#include "guest/main_game/world/world.h"
#include "runtime/machine/disc.h"
#include "runtime/machine/os9_tables.h"
#include "tests/disc/areas/area.h"
#include "tests/disc/game.h"
#include "tests/support/fresh_machine.h"
#include "tests/support/guest_run.h"

const test_disc &our_world() {
    // Built at the first call and then kept for all later ones.
    static const test_disc disc = [] {
        test_disc made = game_programs();
        add_areas(made);
        return made;
    }();
    return disc;
}

static void share_display(i32 path) {
    shared->field_table_a = create_field_table(path, 0, 350, 0);
    shared->field_table_b = create_field_table(path, 1, 32, 0);
    shared->line_table_a = create_line_table(path, 0, 480, 0);
    shared->line_table_b = create_line_table(path, 1, 480, 0);
    link_field_table(path, shared->field_table_a, shared->line_table_a, 0);
    link_field_table(path, shared->field_table_b, shared->line_table_b, 0);
}

static void share_memory() {
    // Each plane is one request in two parts: of the 361428 bytes of plane A, the second part
    // begins at 185984 and has 175444.
    shared->memory_a = request_colour_memory(361428, plane_a_memory);
    shared->more_memory_a = shared->memory_a + 185984;
    shared->memory_b = request_colour_memory(297688, plane_b_memory);
    shared->more_memory_b = shared->memory_b + 92960;
}

static void take_signal(i32 signal) {
    // Other signals are dropped here.
    if (signal == end_signal) play_result = on_play_end();
}

void start_main_game(const test_disc &disc) {
    const std::string image = saves_dir + "/disc.bin";
    disc.write(image);
    if (disc_open(image) || !os9_module_load("cdi_tribes")) log_fatal("the test disc has no main game");
    const u32 data = os9_create_process(tribes, 1, 0, 0, 0, 3);
    cpu.a[5] = cpu.a[6] = data + 0x8000;
    cpu.a[7] = stack_top;

    // The block lies at the start of the test's own room, and the device names near its end, out
    // of its way.
    shared = pointer<shared_game_block>(scratch);
    video_path = open_path(put_text(scratch_end - 0x100, "/vid"), read_and_write);
    audio_path = open_path(put_text(scratch_end - 0x100, "/audio"), read_and_write);
    frame_event = link_event(text(tribes + 0x7028));
    share_display(video_path);
    share_memory();
    stand_in<take_signal>(on_game_signal);
    catch_signals<on_game_signal>();
    lay_out_memory();
}
