#include <benchmark/benchmark.h>

#include <limits>

#include "guest/main_game/tribes.h"
#include "tests/support/fresh_machine.h"
#include "tests/support/guest_run.h"
#include "tests/disc/test_disc.h"

constexpr u32 back = library + 0x7F1;
static const bool known = (disp_enter(back, [](u32 at) { return at; }), true);

static void prepare_machine() {
    fresh_machine();
    cpu.guest_deadline = std::numeric_limits<i64>::max();
    cpu.a[6] = data_area + 0x8000;
    cpu.a[7] = stack_top;
}

static void call(u32 address) {
    push(back);
    cpu.pc = address;
    while (cpu.pc != back) disp_turn();
}

// ---- a call and its return

constexpr function<i32(i32 a, i32 b, i32 c)> add{tribes + 0x21600};
constexpr function<i32(i32 calls)> add_often{tribes + 0x21700};

GUEST_FUNCTION(add, i32 a, i32 b, i32 c)
BEGIN:
    return a + b + c;
END

GUEST_FUNCTION(add_often, i32 calls)
    i32 sum;
BEGIN:
    for (; calls > 0; calls--) await(sum = add(sum, 1, 2));
    return sum;
END

static void translated_call(benchmark::State &state) {
    constexpr i32 calls = 1000;
    prepare_machine();
    for (auto _ : state) {
        cpu.d[0] = calls;
        call(add_often.address);
    }
    state.SetItemsProcessed(state.iterations() * calls);
}
BENCHMARK(translated_call);

// ---- a figure of 2,688 pixels, 1,008 of them its own

constexpr u32 field = scratch, frame = scratch + 0x19400;

static void prepare_figure() {
    prepare_machine();
    tribes_field_buffer = field;
    tribes_field_rows[5] = 8 * 5 * 640;
    tribes_frame_table[0] = frame;
    u32 at = frame;
    for (u32 row = 0; row < 48; row++)
        for (u32 group = 0; group < 3; group++) {
            for (u32 i = 0; i < 7; i++) *ram_at(at++) = 210;
            *ram_at(at++) = 0, *ram_at(at++) = group < 2 ? 11 : 13;
        }
}

static void translated_figure(benchmark::State &state) {
    prepare_figure();
    for (auto _ : state) {
        cpu.d[0] = 0, cpu.d[1] = 3;
        push(0), push(5);
        call(draw_figure.address);
        cpu.a[7] += 8;
    }
}
BENCHMARK(translated_figure);

static void interpreted_figure(benchmark::State &state) {
    constexpr u32 module = 0x200000, entry = module + 48;
    prepare_figure();
    const std::vector<u8> program = guest_program("figure");
    store_bytes(module, program.data(), static_cast<u32>(program.size()));
    for (auto _ : state) {
        cpu.a[0] = frame, cpu.a[1] = field;
        call(module + load(entry));
    }
}
BENCHMARK(interpreted_figure);
