// The kernel's tables, and what its files share. Save states hold the tables byte for byte as they lie here.
//
//     os9.cpp          the dispatcher, and the calls that need no tables
//     os9_process.cpp  fork, wait, exit
//     os9_signal.cpp   signals, sleep, and calls that wait
//     os9_module.cpp   modules and their files        os9_memory.cpp  the memory pool
//     os9_event.cpp    events                         os9_timer.cpp   alarms and all other timed work
//     os9_path.cpp     paths and devices              os9_nvram.cpp   the player's saves
//     os9_state.cpp    the start state, and save states
#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "runtime/machine/log.h"
#include "runtime/machine/memory.h"
#include "runtime/machine/os9.h"

constexpr i64 os9_tick = guest_clock_rate / 100;
constexpr u32 os9_in_256ths = 1u << 31; // of a second: with this bit a time given by the guest does not count in ticks

// ---- memory

struct os9_block {
    u32 start, size;
};

// ---- processes: the main process, and at most one child

struct os9_signal_context { // what a signal handler has interrupted
    u32 d[8], a[8], pc;
    u8 ccr, sr_upper, reserved[2];
};
static_assert(sizeof(os9_signal_context) == 72);

struct os9_process {
    i32 in_use, pid;
    u32 signals[64]; // the oldest first
    i32 signal_count;
    u32 handler, handler_data;
    i32 signal_mask; // signals are delivered while it is 0
    os9_signal_context contexts[16];
    i32 context_depth;
    u32 parked_call;     // the TRAP that has to be executed again; 0 for none
    i64 wake_time;       // of F$Sleep
    i32 lowest, highest; // what Ev$Wait waits for
};
static_assert(sizeof(os9_process) == 1456);

// Saved states have room for four processes. In the place of the third lies what memory the child has asked for, and
// gives back when it ends.
struct os9_child_memory {
    u32 reserved[2];
    os9_block blocks[181];
};
static_assert(sizeof(os9_child_memory) == sizeof(os9_process));

struct os9_process_table {
    os9_process main, child;
    os9_child_memory child_memory;
    os9_process reserved;
};

struct os9_register_set {
    cpu_state cpu;
    u32 expected_a5;
    i32 reserved;
};
static_assert(sizeof(os9_register_set) == 112);

enum os9_fork_phase : i32 { no_child, child_forked, child_running };
struct os9_fork_state {
    os9_fork_phase phase;
    i32 pid;
    u32 module, reserved;
    os9_register_set child, parent; // of the one that does not run
};
static_assert(sizeof(os9_fork_state) == 240);

// ---- modules

struct os9_module_header : in_guest_memory {
    u16 sync, system_revision;
    u32 size, owner, name; // the name's place in the module
    u16 permissions, type_language, attributes_revision, edition;
    u32 reserved[6];
    u32 entry, exception_entry;
    u32 data_size, stack_size; // of a program, as all below
    u32 initialised_data, references;
};
static_assert(sizeof(os9_module_header) == 72);
constexpr u16 os9_module_sync = 0x4AFC;

struct os9_module_entry {
    char name[32]; // empty: the entry is free
    u32 address, size;
    i32 links;
    os9_block allocation; // of the file that the module came with; size 0 at a fixed address
};
static_assert(sizeof(os9_module_entry) == 52);

// ---- events and alarms

struct os9_event {
    i32 in_use;
    char name[32];
    i32 value;
    i16 wait_increment, signal_increment;
};
static_assert(sizeof(os9_event) == 44);

struct os9_alarm {
    i32 in_use, pid, id, signal;
    i64 due, period; // period 0: once
};
static_assert(sizeof(os9_alarm) == 32);

struct os9_timers {
    i64 field_due, sector_due, field_period, sector_period;
};

// ---- paths

enum os9_device_type : i32 {
    os9_closed,
    os9_console,
    os9_disc_file,
    os9_nvram,
    os9_video,
    os9_pointer,
    os9_audio,
    os9_null_device,
    os9_keyboard
};

constexpr int os9_console_paths = 3; // the first ones, always open

struct os9_path {
    os9_device_type device;
    i32 slot; // copies made by I$Dup have the same: the disc file's slot, or the number of the open NVRAM file
    i32 pid;
    char name[128];
    i32 position = -1; // in an NVRAM file; -1 for all others
};
static_assert(sizeof(os9_path) == 144);

struct os9_changed_file { // of the NVRAM, until it is closed
    std::string name, content;
};

// ---- all of them

struct os9_kernel {
    std::vector<os9_block> free_memory; // by address; no two touch
    os9_process_table processes;
    i32 child_is_current;
    os9_alarm alarms[16];
    u32 next_alarm_id;
    os9_event events[16];
    i32 line_event;
    os9_timers timers;
    os9_module_entry modules[32];
    i32 module_count; // entries that have ever been used
    u32 next_pid;
    os9_fork_state fork;
    os9_path paths[32];
    std::vector<os9_changed_file> changed_files;
    bool reported_once[256]; // unknown system calls that the log has seen; not in saved states
};
inline os9_kernel kernel;

inline os9_process &os9_current() { return kernel.child_is_current ? kernel.processes.child : kernel.processes.main; }

// ---- what the files ask of each other

// Names in guest memory: a path or module name up to the next blank or line end, and one of letters, digits, $ . and _
std::string os9_read_text(u32 address, u32 longest);
std::string os9_read_name(u32 address, u32 longest);
void os9_skip_text(u32 &address);
bool os9_same_name(const char (&kept)[32], const std::string &name); // in any letter case, by the characters kept
void os9_keep_name(char (&kept)[32], const std::string &name);

u32 os9_create_process(u32 module, i32 pid, u32 parameters, u32 parameter_size, u32 extra_memory, u32 paths);
os9_process *os9_find_process(i32 pid);
void os9_free_child_memory();

// A system call that has to wait: the guest executes it again after the next timed event.
int os9_wait_retry();
bool os9_is_retry();       // asked once in a call, since it sets the clock right
bool os9_deliver_signal(); // enters the current process's handler, to return to cpu.pc; false when there is no signal

os9_module_entry *os9_module_find(const std::string &name);
os9_module_entry *os9_module_at(u32 address);
os9_module_entry *os9_module_load(const std::string &file_name);
os9_module_entry &os9_module_register(const std::string &name, u32 address, u32 size);
void os9_module_unlink(os9_module_entry &module);

void os9_service_timers();
int os9_event_create(const std::string &name, i32 value, i16 wait_increment, i16 signal_increment); // its index, or -1

int os9_close_path(os9_path &path); // closed it is in any case; an error says that what was written is lost
void os9_close_paths_of(i32 pid);

// NVRAM files. What returns an int has done its part of a system call.
void os9_nvram_init();
int os9_nvram_open(os9_path &path, bool write, bool create);
int os9_nvram_close(const os9_path &closed);
int os9_nvram_delete(const std::string &name);
int os9_nvram_read(os9_path &path, u32 address, u32 count, bool line);
int os9_nvram_write(os9_path &path, std::string_view bytes);
void os9_nvram_seek(os9_path &path, u32 position);
int os9_nvram_getstat(const os9_path &path, u32 code);
void os9_nvram_state_io(save_stream &stream);

// ---- the system calls
//
// They find their arguments in the guest's registers, and cpu.pc behind the call. They return 0 or an error, as the
// drivers do, and set cpu.pc when the guest goes on elsewhere.

constexpr u32 os9_call_size = 4; // of the TRAP and the code behind it

int os9_F_Link(), os9_F_Load(), os9_F_UnLink(), os9_F_UnLoad(), os9_F_DatMod();
int os9_F_Fork(), os9_F_Wait(), os9_F_Exit();
int os9_F_Send(), os9_F_Icpt(), os9_F_Sleep(), os9_F_SigMask(), os9_F_RTE();
int os9_F_SRqMem(), os9_F_SRqCMem(), os9_F_SRtMem();
int os9_F_Event(), os9_F_Alarm();
int os9_F_Mem(), os9_F_ID(), os9_F_Time(), os9_F_SetSys();
int os9_I_Dup(), os9_I_Create(), os9_I_Open(), os9_I_Close(), os9_I_Delete(), os9_I_Seek();
int os9_I_Read(), os9_I_ReadLn(), os9_I_Write(), os9_I_WritLn(), os9_I_GetStt(), os9_I_SetStt();
