// The CD-RTOS kernel, as the program around it and the drivers see it. Guest programs reach it with TRAP #0.
#pragma once
#include "runtime/machine/cpu.h"

struct save_stream;

// ---- start: each puts its tables into their start state, whatever they held before

void os9_init();
void os9_timers_init();
void os9_load_main(const u8 *image, u32 size); // the launcher, as process 1

// ---- for whoever runs guest code

// The code is the word behind the TRAP, the return address lies behind it. Returns where the guest goes on: there, or
// elsewhere when the call switched processes, entered a signal handler or has to be made again.
u32 os9_syscall(u32 code, u32 return_address);
void os9_service(); // whenever guest code has yielded: fires what is due and delivers a signal

// The game's modules always lie where their translated functions expect them, behind the launcher.
constexpr u32 launcher_address = 0xC0000;
struct fixed_module {
    const char *name;
    u32 address;
    bool keeps_a5; // its library checks that A5 does not change
};
constexpr fixed_module fixed_module_table[] = {
    {"cdi_tribes",     0xC6000, false},
    {"cdi_space",      0xE8000, false},
    {"cdi_nvrui",      0xF2000, true },
    {"cdi_bumperanim", 0xFE000, false},
};

// A module lies there, and where it ends: code up to that address can be interpreted. 0 when none does.
u32 os9_module_end(u32 address);

// ---- for the drivers

void os9_queue_signal(i32 pid, u32 code);
i32 os9_current_pid();
void os9_signal_line_event(); // a picture has ended

u32 os9_mem_alloc(u32 size, u32 *rounded_size = nullptr); // zero-filled; 0 when there is no room
void os9_mem_free(u32 address, u32 size);

constexpr u32 os9_pool_start = 0x140000, os9_pool_end = 0xF00000;
inline u32 os9_high_water = os9_pool_start; // no memory above it has ever been given out

enum os9_error {
    os9_event_table_full = 165,
    os9_event_exists = 166,
    os9_no_such_event = 167,
    os9_bad_id = 188,
    os9_no_free_id = 189,
    os9_nothing_plays = 190,
    os9_path_table_full = 200,
    os9_bad_path = 201,
    os9_out_of_memory = 207,
    os9_unknown_service = 208,
    os9_end_of_file = 211,
    os9_path_not_found = 216,
    os9_module_exists = 218,
    os9_module_not_found = 221,
    os9_no_such_process = 224,
    os9_no_child = 226,
    os9_child_exists = 229,
    os9_write_failed = 245,
    os9_not_ready = 246,
};

// ---- for the front end

bool os9_have_process();
u32 os9_child_data_ptr(u32 module); // the data of the running child, when it is this module's process
void os9_state_io(save_stream &stream);
