#include <benchmark/benchmark.h>

#include <algorithm>
#include <chrono>

#include "frontend/main_loop.h"
#include "frontend/save_state.h"
#include "hd/block_search.h"
#include "hd/upscaler.h"
#include "tests/support/recorded_run.h"
#include "tests/disc/test_pictures.h"

// All that a turn can have to do: three fields ahead and six to look ahead, a search in two pictures that have nothing in
// common, and one between them that is new everywhere. Its parts are shown in milliseconds.
static void longest_turn(benchmark::State &state) {
    using clock = std::chrono::steady_clock;
    start_walk();
    hd_upscale_init();
    save_stream real, looked_ahead;
    picture a = photograph(0), b = photograph(40), between(a.size());
    for (u32 &pixel : b) pixel ^= 0x040404;

    std::vector<double> turns;
    for (auto _ : state) {
        const auto start = clock::now();
        auto last = start;
        const auto part = [&](const char *name, const auto &work) {
            work();
            const auto now = clock::now();
            state.counters[name] += std::chrono::duration<double, std::milli>(now - last).count();
            last = now;
        };
        part("field", [] { host_run_field(); });
        part("snapshots", [&] { save_snapshot_mem(real); });
        part("field", [] {
            for (int i = 0; i < 9; i++) host_run_field();
        });
        part("snapshots", [&] { save_snapshot_mem(looked_ahead), save_restore_mem(real); });
        part("search", [&] { hd_block_motion(a.data(), b.data()); });
        part("between", [&] { hd_block_render(between.data(), a.data(), b.data(), 0.5f); });
        part("upscaler", [&] { hd_upscale_frame(between.data(), frame_width, frame_height, 2); });
        turns.push_back(std::chrono::duration<double, std::milli>(last - start).count());
        std::swap(a, b);
    }
    for (auto &[name, counter] : state.counters) counter.flags = benchmark::Counter::kAvgIterations;
    std::ranges::sort(turns);
    state.counters["median"] = turns[turns.size() / 2];
    state.counters["99_of_100"] = turns[turns.size() * 99 / 100];
}
BENCHMARK(longest_turn)->Unit(benchmark::kMillisecond)->UseRealTime()->MinTime(5);
