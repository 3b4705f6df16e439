#include <benchmark/benchmark.h>

#include "frontend/save_state.h"
#include "runtime/machine/os9.h"
#include "tests/support/fresh_machine.h"

// What run-ahead does in every turn, with 4 MiB of guest memory in use.
static void snapshot_and_restore(benchmark::State &state) {
    fresh_machine();
    os9_mem_alloc((4 << 20) - os9_high_water);
    save_stream snapshot;
    for (auto _ : state) {
        save_snapshot_mem(snapshot);
        save_restore_mem(snapshot);
    }
    state.SetBytesProcessed(state.iterations() * snapshot.data.size());
}
BENCHMARK(snapshot_and_restore)->Unit(benchmark::kMillisecond);
