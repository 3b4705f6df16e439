#include <benchmark/benchmark.h>

#include <algorithm>
#include <memory>

#include "hd/sprite_layer.h"

// Both figures take a step, and are as large as they can be.
static void match_sprites(benchmark::State &state) {
    constexpr int width = 56, height = 48, cell_size = 8;
    const auto a = std::make_unique<sprite_layer>(), b = std::make_unique<sprite_layer>();
    a->valid = b->valid = true;
    for (int who : {0, 1}) {
        const int left = 60 + 80 * who;
        const u8 colour = who ? 192 : 208;
        b->cells[who].column = 1;
        for (int y = 60; y < 60 + height; y++) {
            std::fill_n(&a->shown[y][left], width, colour);
            std::fill_n(&b->shown[y][left + cell_size], width, colour);
        }
    }
    for (auto _ : state) {
        hd_sprite_match(*a, *b);
        for (const int who : {0, 1}) hd_sprite_follow(who, *a, *b, *b);
    }
}
BENCHMARK(match_sprites)->Unit(benchmark::kMillisecond)->UseRealTime();
