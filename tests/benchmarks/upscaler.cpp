#include <benchmark/benchmark.h>

#include "hd/upscaler.h"
#include "hd/worker_pool.h"
#include "tests/disc/test_pictures.h"

// Arguments: the upscaler's mode, and whether all threads work or one.
static void upscale(benchmark::State &state, picture one, picture other) {
    hd_upscale_init();
    if (!state.range(1)) pool_threads = 1;
    for (auto _ : state) {
        hd_upscale_frame(one.data(), 768, 240, static_cast<int>(state.range(0)));
        std::swap(one, other);
    }
}
static picture negative(picture of) {
    for (u32 &pixel : of) pixel ^= 0xFFFFFF;
    return of;
}
static void upscale_all(benchmark::State &state) { upscale(state, photograph(), negative(photograph())); }
static void upscale_sprite(benchmark::State &state) { upscale(state, line_drawing(0), line_drawing(4)); }
static void upscale_still(benchmark::State &state) { upscale(state, photograph(), photograph()); }

static void settings(benchmark::internal::Benchmark *benchmark) {
    benchmark
        ->ArgsProduct({
            {1, 2},
            {0, 1}
    })
        ->ArgNames({"mode", "pool"})
        ->Unit(benchmark::kMillisecond)
        ->UseRealTime();
}
BENCHMARK(upscale_all)->Apply(settings);
BENCHMARK(upscale_sprite)->Apply(settings);
BENCHMARK(upscale_still)->Apply(settings);
