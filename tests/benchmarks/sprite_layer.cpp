#include <benchmark/benchmark.h>

#include <memory>

#include "hd/sprite_layer.h"
#include "hd/worker_pool.h"

// Six large figures side by side, the most that a scene can have before it counts as something else.
static void match_sprites(benchmark::State &state) {
    constexpr int figures = 6, width = 40, height = 50;
    const auto a = std::make_unique<sprite_layer>(), b = std::make_unique<sprite_layer>();
    a->valid = b->valid = true;
    for (int i = 0; i < figures * width * height; i++) {
        const int x = i / height % width + i / height / width * (width + 10), y = i % height;
        a->sprites[60 + y][x + 5] = b->sprites[61 + y][x + 8] = 1;
    }
    hd_pool_start();
    for (auto _ : state) hd_sprite_match(*a, *b);
}
BENCHMARK(match_sprites)->Unit(benchmark::kMillisecond)->UseRealTime();
