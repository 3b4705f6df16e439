#include <benchmark/benchmark.h>

#include "runtime/machine/interpreter.h"
#include "tests/disc/test_disc.h"
#include "tests/support/fresh_machine.h"

// Guest instructions a second, in the common mix.
static void interpreter(benchmark::State &state) {
    constexpr u32 module = 0x200000, entry = module + 48, field = 5916;
    fresh_machine();
    const std::vector<u8> program = guest_program("mixed_work");
    store_bytes(module, program.data(), static_cast<u32>(program.size()));
    cpu.a[6] = 0x308000;
    cpu.a[7] = 0x400000;

    const i64 start = cpu.guest_clock;
    for (u32 pc = module + load(entry); auto _ : state) {
        cpu.guest_deadline = cpu.guest_clock + field;
        cpu.cpu_yield_flag = 0;
        pc = interp_run(pc);
    }
    state.SetItemsProcessed(cpu.guest_clock - start);
}
BENCHMARK(interpreter);
