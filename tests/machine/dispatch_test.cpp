// How the machine goes from translated to interpreted code and back, and when it stops for the kernel.
#include "runtime/machine/dispatch.h"

#include <gtest/gtest.h>

#include "runtime/machine/interpreter.h"
#include "runtime/machine/os9_tables.h"
#include "tests/support/fresh_machine.h"

// A module with untranslated code, where the game's launcher has no functions.
constexpr u32 module = 0xC5C00, module_end = 0xC5E00;
constexpr u32 caller = module, doubling = module + 0x80, adding = module + 0x100, last = module + 0x106;

static void put_code(u32 at, std::initializer_list<u16> words) {
    for (const u16 word : words) store<u16>(at, word), at += 2;
}

static void start_module() {
    fresh_machine();
    interp_mode = false;
    os9_module_register("test", module, module_end - module);
    cpu.a[7] = 0x3000;
    cpu.guest_deadline = 1000;
}

// A translated function that calls interpreted code and waits for its end at an odd address.
static const bool known = [] {
    disp_enter(adding, [](u32) {
        cpu.d[0] += 3;
        push(adding + 1);
        return doubling;
    });
    disp_enter_inside(adding + 1, [](u32) {
        cpu.d[0] += 10;
        return pop();
    });
    return true;
}();

static bool stopped;
static u32 stop(u32 at) {
    stopped = true;
    return at;
}

TEST(RunLoop, TakesWhatIsTranslatedAndInterpretsTheRest) {
    disp_enter(last, stop);
    start_module();
    put_code(caller, {0x6100, adding - caller - 2,       // BSR adding
                      0x5280,                            // ADDQ.L #1,D0
                      0x6000, last - 2 - (caller + 8)}); // BRA to the word before `last`
    put_code(last - 2, {0x4E71});                        // NOP, and on into `last`
    put_code(doubling, {0xE388, 0x4E75});                // LSL.L #1,D0; RTS
    put_code(adding, {0x4E75});

    cpu.pc = caller;
    stopped = false;
    disp_run_loop(stopped);
    EXPECT_EQ(cpu.d[0], (0u + 3) * 2 + 10 + 1);
    EXPECT_EQ(cpu.pc, last);
    EXPECT_EQ(cpu.guest_clock, 6);

    // With nothing translated, the module's own code runs: an RTS, and a loop that ends at the deadline.
    interp_mode = true;
    put_code(last, {0x60FE});
    cpu.d[0] = 0;
    EXPECT_EQ(interp_run(caller), last);
    EXPECT_EQ(cpu.d[0], 1u);
    interp_mode = false;
}

TEST(RunLoop, RefusesWhatIsNoCode) {
    start_module();
    put_code(module, {0x4E90});         // JSR (A0)
    put_code(module + 2, {0x4ED0});     // JMP (A0)
    put_code(module_end - 2, {0x4E71}); // NOP
    const testing::ExitedWithCode ended(1);
    cpu.a[0] = module + 5;
    EXPECT_EXIT(interp_run(module), ended, "call to unrecompiled code address 0c5c05");
    EXPECT_EXIT(interp_run(module + 2), ended, "jump to unrecompiled code address 0c5c05");
    cpu.a[0] = module_end;
    EXPECT_EXIT(interp_run(module), ended, "call to unrecompiled code address 0c5e00");
    EXPECT_EXIT(interp_run(module_end - 2), ended, "jump to unrecompiled code address 0c5e00");
    EXPECT_EXIT(disp_enter(adding, stop), ended, "two functions are entered at 0c5d00");
}

TEST(RunLoop, NamesFunctionsByTheirModules) {
    EXPECT_STREQ(disp_symbol_for(adding + 5), "cdi_launcher+5d00");
    EXPECT_STREQ(disp_symbol_for(0x1000), "?");
}

// Time is looked at where a loop begins anew, and nowhere else.
TEST(Interpreter, YieldsAtLoopsOnly) {
    fresh_machine();
    constexpr u32 here = 0x2000;
    const auto run = [](u32 at, i64 deadline) {
        cpu.guest_clock = cpu.cpu_yield_flag = 0;
        cpu.guest_deadline = deadline;
        return interp_run(at);
    };

    put_code(here, {0x5280, 0x51C9, 0xFFFC, 0x60FE}); // ADDQ.L #1,D0; DBF D1; BRA to itself
    cpu.d[1] = 9;
    EXPECT_EQ(run(here, 20), here + 6);
    EXPECT_EQ(cpu.guest_clock, 21);
    cpu.d[1] = 9;
    EXPECT_EQ(run(here, 7), here);
    EXPECT_EQ(cpu.guest_clock, 8);
    EXPECT_EQ(cpu.cpu_yield_flag, 1);

    // Forward branches, calls and returns pay no attention.
    put_code(here, {0x6002, 0x60FE, 0x6102, 0x60FE, 0x4E75}); // BRA over a loop; BSR over a loop; RTS
    cpu.a[7] = 0x3000;
    EXPECT_EQ(run(here, 0), here + 6);
    EXPECT_EQ(cpu.guest_clock, 4);

    put_code(0xFFFFFFFF, {0x60FE});
    EXPECT_EQ(run(0xFFFFFFFF, 0), 0xFFFFFFFF) << "where a pointer that was never set may lead";
    EXPECT_EQ(cpu.guest_clock, 1);

    put_code(here, {0x4ED0}); // JMP (A0): no loop that a compiler makes, but it must not hold up the machine for ever
    cpu.a[0] = here;
    EXPECT_EQ(run(here, 100), here);
    EXPECT_GT(cpu.guest_clock, 100);

    interp_mode = true;
    std::memset(guest_ram, 0, guest_ram_size); // nothing but ORI.B #0,D0
    run(here, 0);
    EXPECT_LE(cpu.guest_clock, guest_ram_size / 4);
    interp_mode = false;
}

TEST(Interpreter, LeavesAWaitingSystemCallToBeMadeAgain) {
    start_module();
    put_code(module, {0x4E40, F_ID, 0x7000, 0x4E40, F_Sleep}); // MOVEQ #0,D0: until a signal comes
    constexpr u32 sleep = module + 6;
    for (const u32 start : {module, sleep}) {
        cpu.cpu_yield_flag = 0;
        EXPECT_EQ(interp_run(start), sleep);
        EXPECT_EQ(cpu.cpu_yield_flag, 1);
    }
}

TEST(Interpreter, KeepsAnInvinciblePlayersEnergy) {
    fresh_machine();
    interp_mode = true;
    constexpr u32 here = 0x2000, energy_routine = 0xDBD0C;
    put_code(here, {0x4EB9, energy_routine >> 16, energy_routine & 0xFFFF, 0x60FE}); // JSR; BRA to itself
    put_code(energy_routine, {0x7005, 0x4E75});                                      // MOVEQ #5,D0; RTS
    for (const bool invincible : {false, true})
        for (const u32 d1 : {0, 1}) {
            cpu = {};
            cpu.a[7] = 0x3000;
            cpu.d[1] = d1;
            invincible_flag = invincible;
            EXPECT_EQ(interp_run(here), here + 6);
            const bool kept = invincible && !d1;
            EXPECT_EQ(cpu.d[0], kept ? 0u : 5u);
            EXPECT_EQ(cpu.guest_clock, 4);
        }
    interp_mode = false;
    invincible_flag = false;
}
