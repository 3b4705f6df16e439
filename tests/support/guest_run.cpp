/*
 * Runs a single guest function and returns its registers, memory and notes. run_guest does this
 * twice, once straight through and once with many short stops at which the machine may be saved
 * and restored elsewhere, and expects the same from both. Functions put in place by stand_in can
 * write notes about their arguments, which makes the order of calls part of the comparison.
 */
#include "tests/support/guest_run.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <map>

#include "frontend/save_state.h"
#include "guest/abi/modules.h"
#include "runtime/machine/dispatch.h"
#include "runtime/machine/os9.h"
#include "tests/support/fresh_machine.h"

// run_once pushes this as the return address, so the function's return leads to finish, which ends
// the loop.
constexpr u32 behind_the_function = library + 0x7FE;
constexpr i64 longest_run = 5 * 60 * guest_clock_rate;

static bool finished;
static std::string notes;

static u32 finish(u32 at) {
    finished = true;
    return at;
}
static const bool known = (disp_enter(behind_the_function, finish), true);

text put_text(u32 address, const std::string &content) {
    // The size is one more than the text's, so the closing zero is stored too.
    store_bytes(address, content.c_str(), static_cast<u32>(content.size()) + 1);
    return text(address);
}

std::string read_text(text from) {
    std::string content;
    for (i32 i = 0; from[i]; i++) content += from[i];
    return content;
}

void note(const std::string &what) { notes += what + "|"; }

static std::map<u32, translated_fn *> replaced;

struct end_of_stand_ins : testing::EmptyTestEventListener {
    void OnTestEnd(const testing::TestInfo &) override {
        // Replacements last for one test. Otherwise later tests in the same process would still
        // run them.
        for (const auto &[address, function] : replaced) disp_replace(address, function);
        replaced.clear();
    }
};

void stand_in(u32 address, translated_fn *function) {
    static const bool listening = (testing::UnitTest::GetInstance()->listeners().Append(new end_of_stand_ins), true);
    static_cast<void>(listening);
    // emplace keeps an entry that is already there. When an address is replaced twice, the first
    // function remains noted as the one to put back.
    replaced.emplace(address, disp_replace(address, function));
}

struct named_stand_in {
    const char *name;
    i32 result;
    u32 register_arguments;

    u32 argument(u32 n) const {
        // The return address lies on top of the stack, hence the 4. With two register arguments,
        // argument 3 is read from A7 + 8.
        return n < register_arguments ? cpu.d[n] : load(cpu.a[7] + 4 + 4 * (n - register_arguments));
    }
};
static std::map<u32, named_stand_in> named;

void stand_in(u32 address, const char *name, i32 result, u32 register_arguments) {
    named[address] = {name, result, register_arguments};
    // A plain function pointer can hold no captured values, so the name and result are found by
    // the address called.
    stand_in(address, [](u32 at) {
        const named_stand_in &function = named.at(at);
        std::string line;
        u32 count = 0;
        for (const char *c = function.name; *c; c++) {
            if (*c != '%') {
                line += *c;
                continue;
            }
            const u32 value = function.argument(count++);
            // %s reads a guest text, and any other letter after % gives a signed number.
            line += *++c == 's' ? read_text(text(value)) : std::to_string(static_cast<i32>(value));
        }
        note(line);
        cpu.d[0] = static_cast<u32>(function.result);
        return guest::back_to_caller();
    });
}

// The machine goes on in other memory. What it leaves behind becomes useless.
static void save_and_restore() {
    static u8 *other_memory = static_cast<u8 *>(std::calloc(guest_ram_size + guest_ram_spare, 1));
    static save_stream state; // to allocate such large blocks again and again takes most of a test's time
    ASSERT_EQ(save_snapshot_mem(state), 0);
    // The old memory and registers are filled with a pattern after saving. A pointer that still
    // leads there, or a register that is not restored, then changes the result.
    std::memset(guest_ram, 0xDB, os9_high_water);
    std::memset(&cpu, 0xDB, sizeof cpu);
    std::swap(guest_ram, other_memory);
    ASSERT_EQ(save_restore_mem(state), 0);
}

static guest_run run_once(u32 function, const std::function<void()> &prepare, bool interrupted) {
    fresh_machine();
    notes.clear();
    finished = false;
    cpu.a[5] = cpu.a[6] = data_area + 0x8000;
    cpu.a[7] = stack_top;
    prepare();
    // This comes after prepare, which may have pushed arguments: the return address must lie above
    // them.
    push(behind_the_function);
    cpu.pc = function;
    // The first stop comes after one tick, and each later one is set at the end of the loop.
    if (interrupted) cpu.guest_deadline = cpu.guest_clock + 1;

    guest_run run{};
    std::map<u32, int> visits;
    while (!finished) {
        if (cpu.guest_clock > longest_run) log_fatal("the function waits for ever");
        if (!disp_turn()) continue;
        if (!interrupted) {
            os9_service();
            continue;
        }
        // Loops and waits come by the same place thousands of times, and are left in peace more and more.
        const int visit = visits[cpu.pc]++;
        // The first ten visits to a place and then every thousandth are saved and restored.
        if (visit < 10 || visit % 1000 == 0) save_and_restore();
        run.interruptions++;
        os9_service();
        // The gap grows with the visits: at visit 250 it is 3 ticks. An earlier deadline stays, or
        // the kernel's own events would come late.
        cpu.guest_deadline = std::min(cpu.guest_deadline, cpu.guest_clock + 1 + visit / 100);
    }
    run.cpu = cpu;
    run.memory.assign(guest_ram, guest_ram + os9_high_water);
    run.notes = notes;
    return run;
}

guest_run run_guest(u32 function, const std::function<void()> &prepare) {
    guest_run whole = run_once(function, prepare, false);
    const guest_run pieces = run_once(function, prepare, true);
    for (int i = 0; i < 8; i++) {
        EXPECT_EQ(pieces.cpu.d[i], whole.cpu.d[i]) << "D" << i << " of the interrupted function";
        EXPECT_EQ(pieces.cpu.a[i], whole.cpu.a[i]) << "A" << i << " of the interrupted function";
    }
    EXPECT_EQ(pieces.cpu.guest_clock, whole.cpu.guest_clock);
    EXPECT_EQ(pieces.notes, whole.notes);
    // Comparing offsets, not whole blocks, makes a failure name the first byte that differs.
    const auto difference = std::mismatch(whole.memory.begin(), whole.memory.end(), pieces.memory.begin());
    EXPECT_EQ(difference.first - whole.memory.begin(), whole.memory.end() - whole.memory.begin())
        << "memory differs there";
    // The count is taken over from the second run, since the first has none.
    whole.interruptions = pieces.interruptions;
    return whole;
}
