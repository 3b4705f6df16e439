/*
 * Makes system calls on the machine's own registers and checks that a failed call spoils none of
 * them. A waiting call is repeated, with the system served in between, until it is over or the
 * program counter has left the call.
 */
#include "tests/support/system_call.h"

#include <gtest/gtest.h>

#include <cstring>
#include <utility>

#include "runtime/machine/os9_tables.h"

int system_call(u32 code) {
    const cpu_state before = cpu;
    os9_syscall(code, behind_call);
    if (!cpu.c) return 0;

    const int error = cpu.d[1] & 0xFFFF;
    cpu_state expected = before;
    expected.pc = behind_call;
    expected.c = 1;
    // Only the low word takes the error: 0x12345678 with error 0xD8 becomes 0x123400D8.
    expected.d[1] = (before.d[1] & 0xFFFF0000) | error;
    EXPECT_EQ(std::memcmp(&cpu, &expected, sizeof cpu), 0) << "call " << std::hex << code << " failed and changed more";
    return error;
}

int waiting_call(u32 code) {
    for (int turns = 0; turns < 100'000; turns++) {
        cpu.guest_clock++; // the TRAP
        if (const int error = system_call(code)) return error;
        if (!cpu.cpu_yield_flag) return 0;
        cpu.cpu_yield_flag = 0;
        os9_service();
        if (cpu.pc != call_address) return 0;
    }
    ADD_FAILURE() << "call " << std::hex << code << " never ends";
    return -1;
}

std::vector<u32> sent_signals() {
    os9_process &process = kernel.processes.main;
    return {process.signals, process.signals + std::exchange(process.signal_count, 0)};
}

u32 put_text(const std::string &text) {
    constexpr u32 first = 0x2000, last = 0x8000;
    static u32 next = first;
    // Texts lie one behind the other and start again at 0x2000 when the room is used up, so an
    // address holds its text only until then.
    if (next + text.size() >= last) next = first;
    const u32 address = next;
    store_bytes(address, text.c_str(), static_cast<u32>(text.size()) + 1);
    next += static_cast<u32>(text.size()) + 1;
    return address;
}
