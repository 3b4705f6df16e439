// The launcher's life: it sets up what all programs share, then runs the space module and the main game, one after the
// other, and does what they ask for as they end: save the game, load it, or finish.

#include "guest/launcher/launcher.h"
#include "guest/library/devices.h"
#include "guest/library/strings.h"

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

// ---- starting a program

// The module's C library hands it the arguments in the form that its start-up code expects, and makes the process with
// the routine that it is given for the purpose.
constexpr u32 fork_process = launcher + 0x4DDA;
constexpr function<i32(u32 fork, text name, pointer<text> arguments, pointer<text> environment, u32 memory,
                       i32 priority, i32 paths)>
    start_with_library{launcher + 0x31FC};

// A launcher of one's own may have only the texts and tables.
static bool module_has_library() {
    constexpr u32 trap = 0x4E400000, longest_routine = 64;
    for (u32 at = fork_process; at < fork_process + longest_routine; at += 2)
        if (load(at) == (trap | F_Fork)) return true;
    return false;
}

// The arguments follow each other, each with its NUL.
static i32 start_without_library(pointer<text> arguments, i32 paths) {
    constexpr system_call<i32(text name, text parameters, i32 size, i32 paths)> fork{
        F_Fork, {A0, A1, D2, D3},
         D0
    };
    guest_local<array<char, 256>> parameters;
    i32 size = 0;
    for (pointer<text> next = arguments; *next; next++) {
        const i32 length = strlen(*next) + 1;
        if (size + length > i32{sizeof parameters.value}) break;
        strcpy(text(parameters.value) + size, *next);
        size += length;
    }
    return fork(arguments[0], parameters.value, size, paths);
}

GUEST_FUNCTION(start_program, pointer<text> arguments, i32 paths)
    i32 program;
BEGIN:
    if (!module_has_library()) return start_without_library(arguments, paths);
    await(program = start_with_library(fork_process, arguments[0], arguments, launcher_environment, 0, 0, paths));
    return program;
END

// The program runs while the launcher waits for it.
GUEST_FUNCTION(run_program, pointer<text> arguments)
    i32 program;
BEGIN:
    await(start_program(arguments, 6));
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
