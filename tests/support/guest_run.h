// Runs a guest function on the whole machine: once in one piece, and again with interruptions wherever there can be one
// (in a long loop: at many places). At each the machine is saved, all that it holds is overwritten, and the saved state
// restored. Both runs must end with the same registers, clock and memory.
//
//     const guest_run box = run_guest(message_box.address, [] { cpu.d[0] = put_text(scratch, "Hello").address; });
//     EXPECT_EQ(box.notes, "clear|click|");
#pragma once
#include <functional>
#include <string>
#include <vector>

#include "guest/abi/function.h"

// The function finds the data area of a module, whose registers point 0x8000 behind its start, and a stack. The rest of
// the room below the memory pool is the test's own.
constexpr u32 data_area = 0x101000, stack_top = 0x115000, scratch = 0x115000, scratch_end = 0x140000;

struct guest_run {
    cpu_state cpu;
    std::vector<u8> memory;
    std::string notes; // in their order, with a bar behind each
    int interruptions;

    template <class T = u8> T at(u32 address) const {
        T value;
        std::memcpy(&value, &memory.at(address), sizeof value);
        return swap_bytes(value);
    }
};

// `prepare` sets up the fresh machine: registers D0 and D1, more arguments on the stack, the module's data.
guest_run run_guest(
    u32 function, const std::function<void()> &prepare = [] {});

text put_text(u32 address, const std::string &content); // into guest memory
std::string read_text(text from);

void note(const std::string &what);

// Until the test ends something else stands where a guest function lies.
//
//     stand_in(draw_tile, "tile %d at %d");           // notes this, with its arguments; %s is a text
//     stand_in(ask_player, "ask", 1);                 // and returns 1
//     stand_in<always_heads>(toss_coin);              // a C++ function of the test
void stand_in(u32 address, const char *name, i32 result = 0, u32 register_arguments = 2);
void stand_in(u32 address, translated_fn *function);

template <class T>
concept declared_function = guest::guest_address<T> && requires {
    T::register_arguments;
};
void stand_in(const declared_function auto &f, const char *name, i32 result = 0) {
    stand_in(f.address, name, result, f.register_arguments);
}
template <auto Function, class Declared> void stand_in(const Declared &f) {
    if constexpr (declared_function<Declared>) stand_in(f.address, guest::leaf<Function>::template enter<Declared>);
    else stand_in(u32{f}, guest::leaf<Function>::template enter<in_registers>);
}
