// The CD-RTOS kernel, as the program around it and the drivers see it. Guest programs reach it with TRAP #0.
#pragma once
#include <string>
#include <string_view>

#include "runtime/machine/cpu.h"

struct save_stream;

// ---- start: each puts its tables into their start state, whatever they held before

void os9_init();
void os9_timers_init();
bool os9_load_main(const u8 *image, u32 size); // the launcher, as process 1; false when it is no module
inline u32 os9_launcher_crc;                   // as the disc has it: the game writes into it

// ---- for whoever runs guest code

enum os9_code {
    F_Link = 0x00,
    F_Load = 0x01,
    F_UnLink = 0x02,
    F_Fork = 0x03,
    F_Wait = 0x04,
    F_Chain = 0x05,
    F_Exit = 0x06,
    F_Mem = 0x07,
    F_Send = 0x08,
    F_Icpt = 0x09,
    F_Sleep = 0x0A,
    F_ID = 0x0C,
    F_SPrior = 0x0D,
    F_Time = 0x15,
    F_UnLoad = 0x1D,
    F_RTE = 0x1E,
    F_TLink = 0x21,
    F_DatMod = 0x25,
    F_SetSys = 0x27,
    F_SRqMem = 0x28,
    F_SRtMem = 0x29,
    F_Event = 0x53,
    F_Alarm = 0x56,
    F_SigMask = 0x57,
    F_SRqCMem = 0x5C,
    I_Dup = 0x82,
    I_Create = 0x83,
    I_Open = 0x84,
    I_Delete = 0x87,
    I_Seek = 0x88,
    I_Read = 0x89,
    I_Write = 0x8A,
    I_ReadLn = 0x8B,
    I_WritLn = 0x8C,
    I_GetStt = 0x8D,
    I_SetStt = 0x8E,
    I_Close = 0x8F,
};
enum os9_event_function { // of F$Event
    Ev_Link,
    Ev_UnLnk,
    Ev_Creat,
    Ev_Delet,
    Ev_Wait,
    Ev_WaitR,
    Ev_Read,
    Ev_Info, // not provided
    Ev_Signl,
    Ev_Pulse,
    Ev_Set,
    Ev_SetR,
};
enum os9_status_code { SS_Opt = 0, SS_Ready = 1, SS_Size = 2, SS_Pos = 5, SS_EOF = 6, SS_FD = 0x0F, SS_Free = 0x43 };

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

consteval u32 fixed_module_address(std::string_view name) {
    for (const fixed_module &module : fixed_module_table)
        if (module.name == name) return module.address;
    throw "no such module";
}

// A module lies there, and where it ends: code up to that address can be interpreted. 0 when none does.
u32 os9_module_end(u32 address);

// ---- for the drivers

void os9_queue_signal(i32 pid, u32 code);
i32 os9_current_pid();
bool os9_is_alive(i32 pid);   // the memory of an ended process belongs to others
void os9_signal_line_event(); // a picture has ended

// For the log: the return addresses that begin in the topmost words of the guest's stack, each behind a blank, until the
// text is long enough.
std::string os9_backtrace(u32 words, std::size_t enough);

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
