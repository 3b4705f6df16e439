#include "guest/library/system_calls.h"

#include <iterator>

#include "guest/abi/modules.h"
#include "guest/library/strings.h"

// Only cdi_nvrui finds its data by A5, and its library checks that this is still what it was.
constexpr global<i32, 0xC> common_errno;
constexpr global<i32, 0x8000 - 2800, 5> nvrui_errno;

static void check_a5() {
    if (expected_a5 && cpu.a[5] != expected_a5) cpu_a5_check_fail(cpu.pc);
}

big_endian<i32> &module_errno() { return expected_a5 ? nvrui_errno.variable() : common_errno.variable(); }

// ---- the call itself. A call that is over when it returns leaves D1 as the kernel did, for those of ours that want more
// than the result.

static u32 &cpu_register(int n) { return n < A0 ? cpu.d[n] : cpu.a[n - A0]; }

constexpr os9_register kept_registers[] = {D1, D2, D3, D4, D5, D6, D7, A0, A1, A2};

static void load_registers(const guest::call_registers &registers) {
    check_a5();
    for (int n = D0; n < nowhere; n++) cpu_register(n) = registers.values[n];
    spend(12);
}

static i32 outcome(int result) {
    if (!cpu.c) return result == nowhere ? 0 : static_cast<i32>(cpu_register(result));
    module_errno() = cpu.d[1] & 0xFFFF;
    return -1;
}

i32 guest::system_call(os9_code code, const call_registers &registers, os9_register result) {
    const cpu_state caller = cpu;
    load_registers(registers);
    const u32 after_trap = guest::trap_of(code) + 4;
    if (os9_syscall(code, after_trap) != after_trap) log_fatal("system call %02x must be awaited", code);
    const i32 value = outcome(result);
    std::copy_n(caller.d + D2, 6, cpu.d + D2);
    std::copy_n(caller.a, 3, cpu.a);
    return value;
}

void guest::pending_system_call::start(u32 return_address) const {
    push(return_address);
    for (const os9_register n : kept_registers) push(cpu_register(n));
    push(result);
    load_registers(registers);
    go_on_at = guest::trap_of(code);
}

static u32 make_call(u32 trap) {
    spend(1);
    return os9_syscall((trap - guest::trap_of(os9_code{})) / guest::trap_distance, trap + 4);
}

static u32 end_call(u32) {
    const i32 result = outcome(static_cast<int>(std::min(pop(), u32{nowhere})));
    for (auto n = std::size(kept_registers); n > 0; n--) cpu_register(kept_registers[n - 1]) = pop();
    cpu.d[0] = static_cast<u32>(result);
    if (cpu.guest_clock >= cpu.guest_deadline) cpu.cpu_yield_flag = 1; // the caller may make this call in a loop
    return guest::back_to_caller();
}

static const struct known_traps {
    known_traps() {
        for (const os9_code code :
             {F_Wait, F_Exit, F_Send, F_Sleep, F_RTE, F_Event, I_Create, I_Delete, I_Write, I_SetStt}) {
            disp_enter(guest::trap_of(code), make_call);
            disp_enter_inside(guest::trap_of(code) + 4, end_call);
        }
    }
} known;

// The handler returns to the call that ends the signal.
u32 guest::enter_signal_handler(u32 at) {
    cpu.d[0] = cpu.d[1];
    push(guest::trap_of(F_RTE));
    return at + 1;
}

// ---- calls that do a little more

constexpr system_call<i32(i32 path, pointer<u8> to, i32 size)> read_bytes{
    I_Read, {D0, A0, D1},
     D1
};
constexpr system_call<i32(i32 path, pointer<u8> to, i32 size)> read_to_return{
    I_ReadLn, {D0, A0, D1},
     D1
};
constexpr system_call<i32(i32 path, i32 position)> set_position{
    I_Seek, {D0, D1}
};

static i32 nothing_at_the_end(i32 size) { return size == -1 && module_errno() == os9_end_of_file ? 0 : size; }

i32 read_path(i32 path, pointer<u8> to, i32 size) { return nothing_at_the_end(read_bytes(path, to, size)); }
i32 read_line(i32 path, pointer<u8> to, i32 size) { return nothing_at_the_end(read_to_return(path, to, size)); }

bool read_directory(i32 path, text name) {
    constexpr i32 longest_name = 28, entry_size = 32;
    guest_local<array<char, entry_size>> entry;
    while (read_path(path, bytes_of(entry.value), entry_size) == entry_size) {
        if (!entry.value[0]) continue; // a deleted file
        strncpy(name, entry.value, longest_name);
        name[longest_name] = 0;
        return true;
    }
    return false;
}

i32 seek_path(i32 path, i32 offset, i32 origin) {
    const i32 start = origin == from_here ? file_position(path) : origin == from_end ? file_size(path) : 0;
    if (start == -1) return -1;
    const i32 position = start + offset;
    return set_position(path, position) == -1 ? -1 : position;
}
