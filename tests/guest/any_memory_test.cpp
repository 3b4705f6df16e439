// A damaged disc, saved game or saved state can put anything into guest memory. No function of ours may then leave its own
// memory, or the table that a number chooses from, or run for ever: the player can still load another game.
#include <gtest/gtest.h>

#include <cstdlib>
#include <random>

#include "guest/library/system_calls.h"
#include "tests/support/fresh_machine.h"
#include "tests/support/guest_run.h"

constexpr u32 back = library + 0x7F0, functions_of_tests = tribes + 0x20000;

// Half of them are small numbers or lead to where there is something.
static u32 any_value(std::minstd_rand &random) {
    const u32 value = static_cast<u32>(random()) << 8 ^ static_cast<u32>(random());
    constexpr u32 extremes[] = {0, ~0u, 0x7FFFFFFF, 0x80000000, guest_ram_size - 1, 1, 0xFFFF, 0x8000};
    switch (value >> 28) {
    case 0:
    case 1: return extremes[value & 7];
    case 2:
    case 3:
    case 4: return value & 0xFF;
    case 5:
    case 6: return value & 0xFFFF;
    case 7:
    case 8:
    case 9:
    case 10: return scratch + (value & 0x1FFFF);
    default: return value;
    }
}

static void run_at(u32 function, const std::vector<u8> &memory, std::minstd_rand &random) {
    store_bytes(0, memory.data(), static_cast<u32>(memory.size()));
    for (int n = 0; n < 8; n++) cpu.d[n] = any_value(random), cpu.a[n] = any_value(random);
    cpu.d[1] |= 1; // to divide by 0 ends the program, as it should
    cpu.a[5] = cpu.a[6] = data_area + 0x8000;
    cpu.a[7] = stack_top;
    push(back);
    cpu.pc = function;
    log_message(0, "%s at %06x", disp_symbol_for(function), function); // the last one was it
    const i64 enough = cpu.guest_clock + guest_clock_rate / 10;
    for (int turns = 0; turns < 100 && cpu.pc != back && disp_lookup(cpu.pc) && cpu.guest_clock < enough; turns++)
        if (disp_turn()) os9_service();
}

TEST(GuestMemory, CanHoldAnything) {
    for (const os9_code ending : {F_Exit, F_RTE}) stand_in(guest::trap_of(ending), [](u32) { return back; });
    stand_in(back, [](u32 at) { return at; });

    const char *const seed = std::getenv("VANTORIX_SEED"); // another number finds other faults
    std::minstd_rand random(seed ? std::atoi(seed) : 1);
    std::vector<u8> memory(scratch_end);
    for (u32 at = 0; at < memory.size(); at += 4) {
        const u32 value = swap_bytes(any_value(random));
        std::memcpy(&memory[at], &value, sizeof value);
    }
    for (u32 at = translated_start, count = 0; at < translated_end; at += 2) { // waits lie at odd addresses
        if (!disp_lookup(at) || (at >= functions_of_tests && at < space)) continue;
        if (count++ % 20 == 0) fresh_machine();
        run_at(at, memory, random);
    }
}
