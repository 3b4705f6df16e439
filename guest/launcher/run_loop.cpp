// The launcher's life: it sets up what all programs share, then runs the space module and the main game, one after the
// other, and does what they ask for as they end: save the game, load it, or finish.

#include "guest/launcher/launcher.h"
#include "guest/library/devices.h"

static void load_main_game() { load_module(launcher_main_game[0], 0, plane_b_memory); }
static void load_space() { load_module(launcher_space[0], 0, plane_a_memory); }
static void unload_main_game() { unload_all(launcher_main_game[0]); }
static void unload_space() { unload_all(launcher_space[0]); }

GUEST_LEAF(load_main_game, launcher + 0xACC);
GUEST_LEAF(load_space, launcher + 0xAF0);
GUEST_LEAF(unload_main_game, launcher + 0xB14);
GUEST_LEAF(unload_space, launcher + 0xB48);

void unload_all(text module) {
    while (unload_module(module, 0) != -1) continue;
}

i32 find_module(text name) {
    const i32 linked = link_module(name, 0);
    return linked != -1 ? linked : load_module(name, 0, plane_a_memory);
}

// Tells for each request which of the cases below answers it.
constexpr pointer<i16> handover_dispatch_table{launcher + 0x942};

GUEST_FUNCTION(launcher_main)
    u8 skip_main_game;
BEGIN:
    open_video(&launcher_video_name);
    open_pointer(&launcher_pointer_name);
    open_audio(&launcher_audio_name);
    await(set_attenuation(launcher_audio_path, 0x00FF00FF));
    create_displays();
    load_main_game();
    await(show_displays());
    find_shared_block();
    if (!shared_block) return;
    await(request_shared_memory());
    fill_shared_block();
    skip_main_game = 1;
    shared_block->handover_state = restart;
    load_space();

    while (shared_block->handover_state != finish) {
        if (!skip_main_game) {
            await(run_program(launcher_main_game));
            skip_main_game = 1;
            continue;
        }
        await(run_program(launcher_space));
        if (shared_block->handover_state >= restart && shared_block->handover_state <= last_request)
            return jump(handover_dispatch_table, shared_block->handover_state - restart);
        skip_main_game = 0;
        continue;

    case entered_at<launcher + 0x96C>: await(save_to_nvram()); continue;
    case entered_at<launcher + 0x974>: load_from_nvram(); continue;
    case entered_at<launcher + 0x97C>: shared_block->handover_state = restart; continue;
    case entered_at<launcher + 0x98A>: await(save_to_file()); continue;
    case entered_at<launcher + 0x992>: load_from_file(); continue;
    case entered_at<launcher + 0x99A>: skip_main_game = 0; continue;
    case entered_at<launcher + 0x9AE>: continue;
    }
    clean_up();
END

// The program runs while the launcher waits for it.
GUEST_FUNCTION(run_program, pointer<text> arguments)
    i32 program;
BEGIN:
    await(start_program(fork_process, arguments[0], arguments, launcher_environment, 0, 0, 6));
    while (program == 0) await(program = wait_for_child());
    return program;
END

void clean_up() {
    if (launcher_memory_80 != -1) return_memory_80();
    if (launcher_memory_81 != -1) return_memory(memory_81_size, launcher_memory_81);

    show_display(launcher_video_path, 0, 0);
    delete_field_table(launcher_video_path, launcher_field_table_a);
    delete_line_table(launcher_video_path, launcher_line_table_a);
    delete_line_table(launcher_video_path, launcher_extra_table_a);
    delete_field_table(launcher_video_path, launcher_field_table_b);
    delete_line_table(launcher_video_path, launcher_line_table_b);
    delete_line_table(launcher_video_path, launcher_extra_table_b);

    if (launcher_descriptor) *launcher_descriptor = launcher_new_soundmap.variable();
    unload_space();
    unload_main_game();
}
GUEST_LEAF(clean_up, launcher + 0xA1A);

GUEST_FUNCTION(launcher_signal, i32 signal)
BEGIN:
    if (signal == 2 || signal == 3) clean_up();
END
