// The operating system's calls, as the game's C library offers them: a failed one returns -1 and leaves its number in
// the module's errno.
//
// Most are over when they return. Those that may wait, hand over to another process or let a signal's handler run first
// are awaited: `await(sleep_ticks(1))`, `await(child = wait_for_child())`.
#pragma once
#include "guest/abi/modules.h"
#include "runtime/machine/os9.h"

constexpr auto F_CmpNam = static_cast<os9_code>(0x11); // which this kernel does not provide

enum os9_register : u8 { D0, D1, D2, D3, D4, D5, D6, D7, A0, A1, A2, nowhere };

namespace guest {

// Every call has a TRAP #0 of its own, four bytes long. The kernel knows a call that waits by the address of its TRAP,
// and a signal's handler can make another one meanwhile.
constexpr u32 trap_distance = 8;
constexpr u32 trap_of(os9_code code) { return library + trap_distance * code; }

struct call_registers {
    u32 values[nowhere + 1] = {};
};

i32 system_call(os9_code code, const call_registers &registers, os9_register result);

struct [[nodiscard]] pending_system_call {
    os9_code code;
    call_registers registers;
    os9_register result;

    void start(u32 return_address) const;
    static i32 finish() { return static_cast<i32>(cpu.d[0]); }
    template <class Destination> auto into(Destination &destination) const {
        return pending_assignment<Destination, pending_system_call>{destination, *this};
    }
};

} // namespace guest

// A call's arguments, and the registers that the kernel wants them in; the one that has the result, if there is any;
// and what D1 and D2 say in every such call.
template <class Signature> struct os9_binding;
template <class... Arguments> struct os9_binding<i32(Arguments...)> {
    using signature = i32(Arguments...);
    os9_code code;
    os9_register places[sizeof...(Arguments) + 1];
    os9_register result = nowhere;
    u32 d1 = 0, d2 = 0;

    guest::call_registers load(const Arguments &...arguments) const {
        guest::call_registers registers;
        registers.values[D1] = d1, registers.values[D2] = d2;
        int i = 0;
        ((registers.values[places[i++]] = guest::to_register(arguments)), ...);
        return registers;
    }
};
template <class Signature> struct system_call;
template <class... Arguments> struct system_call<i32(Arguments...)> : os9_binding<i32(Arguments...)> {
    i32 operator()(Arguments... arguments) const {
        return guest::system_call(this->code, this->load(arguments...), this->result);
    }
};
template <class Signature> struct waiting_call;
template <class... Arguments> struct waiting_call<i32(Arguments...)> : os9_binding<i32(Arguments...)> {
    guest::pending_system_call operator()(Arguments... arguments) const {
        return {this->code, this->load(arguments...), this->result};
    }
};

big_endian<i32> &module_errno();

namespace guest {
u32 enter_signal_handler(u32 at);

template <const auto &handler> struct signal_entry { // the kernel enters a handler one byte before its start
    static constexpr u32 address = handler.address - 1;
    static inline const bool known = (disp_enter_inside(address, enter_signal_handler), true);
};
} // namespace guest

// From now on `handler` is called with every signal that comes.
template <const auto &handler> i32 catch_signals() {
    using entry = guest::signal_entry<handler>;
    constexpr system_call<i32(u32 entry)> set_handler{F_Icpt, {A0}};
    return set_handler((static_cast<void>(&entry::known), entry::address));
}

enum memory_type { any_memory = 0, plane_a_memory = 0x80, plane_b_memory = 0x81 };
enum access_mode { read_only = 1, write_only = 2, read_and_write = 3, directory = 0x80 };
enum seek_origin { from_start, from_here, from_end };

// clang-format off

// ---- programs, and the time. A tick is a hundredth of a second.

constexpr waiting_call<i32(u32 ticks)>                      sleep_ticks{F_Sleep, {D0}, D0};
constexpr waiting_call<i32()>                               wait_for_child{F_Wait, {}, D0};
constexpr waiting_call<i32(i32 status)>                     end_program{F_Exit, {D1}};
constexpr system_call<i32()>                                time_of_day{F_Time, {}, D0}; // hour, minute, second: a byte each

constexpr system_call<i32(i32 signal, u32 ticks)>           start_alarm{F_Alarm, {D2, D3}, D0, 2}; // again and again
constexpr system_call<i32(i32 alarm)>                       stop_alarm{F_Alarm, {D0}, nowhere, 0}; // 0 stands for all

constexpr system_call<i32(text name)>                       link_event{F_Event, {A0}, D0, Ev_Link};
constexpr system_call<i32(i32 event)>                       unlink_event{F_Event, {D0}, nowhere, Ev_UnLnk};
constexpr waiting_call<i32(i32 event, i32 lowest, i32 highest)>
                                                            wait_for_event{F_Event, {D0, D2, D3}, D1, Ev_Wait};

// ---- modules and memory. What returns an address returns -1 when there is none.

constexpr system_call<i32(text name, i32 type)>             link_module{F_Link, {A0, D0}, A2};
constexpr system_call<i32(text name, i32 mode, i32 memory)> load_module{F_Load, {A0, D0, D1}, A2};
constexpr system_call<i32(text name, u32 size, i32 revision, i32 permissions)>
                                                            create_data_module{F_DatMod, {A0, D0, D1, D2}, A2};
constexpr system_call<i32(u32 module)>                      unlink_module{F_UnLink, {A2}};
constexpr system_call<i32(text name, i32 type)>             unload_module{F_UnLoad, {A0, D0}};
template <class T> pointer<T> module_data(u32 module) { return pointer<T>(module + load(module + 0x30)); }

constexpr system_call<i32(u32 size)>                        request_memory{F_SRqMem, {D0}, A2};
constexpr system_call<i32(u32 size, i32 memory)>            request_colour_memory{F_SRqCMem, {D0, D1}, A2};
constexpr system_call<i32(u32 size, u32 address)>           return_memory{F_SRtMem, {D0, A2}};

// ---- files and devices, by the path that opening one gives. NVRAM files change in their own time.
// What reads or writes returns how much it was.

constexpr system_call<i32(text name, i32 mode)>             open_path{I_Open, {A0, D0}, D0};
constexpr system_call<i32(i32 path)>                        close_path{I_Close, {D0}};
i32 read_path(i32 path, pointer<u8> to, i32 size);   // 0 at the end of the file
i32 read_line(i32 path, pointer<u8> to, i32 size);   // with the carriage return that ends it
i32 seek_path(i32 path, i32 offset, i32 origin);    // the new position
bool read_directory(i32 path, text name);           // the next name, of 28 characters at most; false at the end

constexpr waiting_call<i32(text name, i32 mode, i32 attributes, i32 size)>
                                                            create_file{I_Create, {A0, D0, D1, D2}, D0};
constexpr waiting_call<i32(i32 path, pointer<u8> from, i32 size)>
                                                            write_path{I_Write, {D0, A0, D1}, D1};
constexpr waiting_call<i32(text name)>                      delete_file{I_Delete, {A0}};

constexpr system_call<i32(i32 path)>                        file_size{I_GetStt, {D0}, D2, SS_Size};
constexpr system_call<i32(i32 path)>                        file_position{I_GetStt, {D0}, D2, SS_Pos};
constexpr system_call<i32(i32 path)>                        free_space{I_GetStt, {D0}, D2, SS_Free}; // of its device
constexpr system_call<i32(i32 path, pointer<u8> to, i32 size)>
                                                            read_descriptor{I_GetStt, {D0, A0, D2}, nowhere, SS_FD};

// 0 when the name fits the first characters of the pattern. The kernel cannot tell and answers -1.
constexpr system_call<i32(text name, text pattern, i32 length)>
                                                            compare_name{F_CmpNam, {A1, A0, D1}};
