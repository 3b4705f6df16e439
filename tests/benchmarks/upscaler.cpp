#include <benchmark/benchmark.h>

#include "hd/upscaler.h"
#include "hd/worker_pool.h"
#include "tests/support/test_pictures.h"

// Arguments: the upscaler's mode, and how many threads work (0: all).
static void upscale(benchmark::State &state, picture one, picture other) {
    hd_upscale_init();
    if (state.range(1)) pool_threads = static_cast<int>(state.range(1));
    for (auto _ : state) {
        hd_upscale_frame(one.data(), 768, 240, static_cast<int>(state.range(0)));
        std::swap(one, other);
    }
}
static void upscale_changes(benchmark::State &state) { upscale(state, photograph(0), photograph(100)); }
static void upscale_sprite(benchmark::State &state) { upscale(state, line_drawing(0), line_drawing(4)); }
static void upscale_still(benchmark::State &state) { upscale(state, photograph(), photograph()); }

static void settings(benchmark::internal::Benchmark *benchmark) {
    benchmark
        ->ArgsProduct({
            {1, 2},
            {1, 0}
    })
        ->ArgNames({"mode", "threads"})
        ->Unit(benchmark::kMillisecond)
        ->UseRealTime();
}
BENCHMARK(upscale_changes)->Apply(settings);
BENCHMARK(upscale_sprite)->Apply(settings);
BENCHMARK(upscale_still)->Apply(settings);
