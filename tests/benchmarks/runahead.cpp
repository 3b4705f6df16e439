// What a turn of the main loop costs at most, in each of the game's programs, while somebody plays who pushes anything.
#include <benchmark/benchmark.h>

#include <algorithm>
#include <chrono>
#include <map>

#include "frontend/input.h"
#include "frontend/main_loop.h"
#include "frontend/save_state.h"
#include "guest/abi/modules.h"
#include "hd/block_search.h"
#include "hd/sprite_layer.h"
#include "hd/upscaler.h"
#include "runtime/machine/host.h"
#include "tests/disc/test_pictures.h"
#include "tests/support/fresh_machine.h"
#include "tests/support/offered_calls.h"

static void play_on(u32 program) {
    constexpr int fields_between_turns = 20;
    skip_render = true;
    for (int field = 0; field < fields_between_turns || !os9_child_data_ptr(program); field++) {
        host_poll_input();
        if (program == bumper) host_pointer_input = {}; // a button would end it
        try {
            if (program == bumper && os9_child_data_ptr(space)) start_game_again();
            host_run_field();
        } catch (program_has_ended) {
            start_game_again();
        }
    }
    skip_render = false;
}

static picture shown() { return {std::begin(frame_buffer), std::end(frame_buffer)}; }

using turn_parts = std::map<std::string, double>; // in milliseconds

static void measure(benchmark::State &state, u32 program, turn_parts (*turn)()) {
    fuzz_seed = 1;
    main_loop_active = true;
    throw_at_programs_end();
    fresh_machine_with_game();
    std::vector<double> turns;
    for (auto _ : state) {
        play_on(program);
        double sum = 0;
        for (const auto &[name, time] : turn()) state.counters[name] += time, sum += time;
        turns.push_back(sum);
        state.SetIterationTime(sum / 1000);
    }
    offered_calls = nullptr;
    for (auto &[name, counter] : state.counters) counter.flags = benchmark::Counter::kAvgIterations;
    std::ranges::sort(turns);
    state.counters["median"] = turns[turns.size() / 2];
    state.counters["99_of_100"] = turns[turns.size() * 99 / 100];
}

static void time_part(double &sum, const auto &work) {
    const auto start = std::chrono::steady_clock::now();
    work();
    sum += std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
}

// Three fields ahead and six to look ahead, a search for figures and then in pictures that have nothing in common, and one
// between them that is new everywhere.
static turn_parts longest_turn() {
    static save_stream real, looked_ahead;
    static sprite_layer layer_a, layer_b;
    turn_parts parts;
    time_part(parts["field"], [] { host_run_field(); });
    time_part(parts["snapshots"], [] { save_snapshot_mem(real); });
    runahead_shadow = true;
    time_part(parts["field"], [] {
        for (int i = 1; i <= 3; i++) skip_render = i < 3, host_run_field();
    });
    const picture a = shown();
    time_part(parts["figures"], [&] { hd_sprite_extract(layer_a, a.data(), layer_a); });
    time_part(parts["field"], [] {
        for (int i = 0; i < 6; i++) host_run_field();
    });
    picture b = shown(), between(b.size());
    time_part(parts["figures"], [&] {
        hd_sprite_extract(layer_b, b.data(), layer_a);
        hd_sprite_match(layer_a, layer_b);
        for (const int who : {0, 1}) hd_sprite_follow(who, layer_a, layer_b, layer_b);
    });
    time_part(parts["snapshots"], [] {
        save_snapshot_mem(looked_ahead), save_restore_mem(looked_ahead);
        save_restore_mem(real);
    });
    runahead_shadow = false;

    std::ranges::reverse(b);
    time_part(parts["search"], [&] { hd_block_motion(a.data(), b.data()); });
    time_part(parts["between"], [&] { hd_block_render(between.data(), a.data(), b.data(), 0.5f); });
    static u32 tint;
    tint ^= 0x040404;
    for (u32 &pixel : between) pixel ^= tint;
    time_part(parts["upscaler"], [&] { hd_upscale_frame(between.data(), frame_width, frame_height, 2); });
    return parts;
}

static turn_parts standard_turn() {
    turn_parts parts;
    time_part(parts["field"], [] { host_run_field(); });
    return parts;
}

static void standard_edition(benchmark::State &state, u32 program) { measure(state, program, standard_turn); }
static void hd_edition_longest(benchmark::State &state, u32 program) {
    hd_upscale_init();
    measure(state, program, longest_turn);
}

#define PROGRAMS(turn)                                                                                                 \
    BENCHMARK_CAPTURE(turn, animation, bumper)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(1500);      \
    BENCHMARK_CAPTURE(turn, flight, space)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(1500);          \
    BENCHMARK_CAPTURE(turn, main_game, tribes)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(1500)
PROGRAMS(standard_edition);
PROGRAMS(hd_edition_longest);
