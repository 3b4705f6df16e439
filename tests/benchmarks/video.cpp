// What a field of video costs, with both planes decoded and mixed, and when its picture is skipped.
#include <benchmark/benchmark.h>

#include <random>
#include <vector>

#include "runtime/machine/host.h"
#include "tests/support/fresh_machine.h"
#include "tests/support/video_call.h"

constexpr u32 picture_a = 0x200000, picture_b = 0x300000;

// Some runs, some single pixels, as drawn pictures have them.
static void write_run_lengths(u32 address) {
    std::mt19937 random(1);
    for (int line = 0; line < 240; line++)
        for (u32 x = 0; x < 384;) {
            const u32 colour = random() & 0x7F, count = random() % 3 ? 1 : std::min<u32>(2 + random() % 40, 384 - x);
            store<u8>(address++, count > 1 ? colour | 0x80 : colour);
            if (count > 1) store<u8>(address++, count);
            x += count;
        }
}

static u32 field_program(const std::vector<u32> &instructions) {
    u32 length = instructions.size();
    video_call(SS_DC, DC_CrFCT, {0, length, 0});
    const u32 id = cpu.d[0];
    for (u32 i = 0; i < length; i++) video_call(SS_DC, DC_WrFI, {id, i, instructions[i]});
    return id;
}

static void field(benchmark::State &state, std::vector<u32> a, std::vector<u32> b, bool run_lengths = false) {
    fresh_machine();
    std::mt19937 random(1);
    for (u32 i = 0; i < 0x200000; i += 4) store(picture_a + i, random());
    if (run_lengths) write_run_lengths(picture_a), write_run_lengths(picture_b);
    a.insert(a.end(), {0x40000000 | picture_a, 0xC4101010, 0xC1810101});
    b.insert(b.end(), {0x40000000 | picture_b, 0xC6101010});
    for (u32 i = 0; i < 256; i++) {
        if (i % 64 == 0) a.push_back(0xC3000000 | i / 64);
        a.push_back((0x80 + i % 64) << 24 | (i % 4 ? random() & 0xFFFFFF : 0x101010));
    }
    const u32 program_a = field_program(a), program_b = field_program(b);
    for (u32 program : {program_a, program_b}) {
        video_call(SS_DC, DC_CrLCT, {0, 240, 1});
        video_call(SS_DC, DC_FLnk, {program, cpu.d[0], 0});
    }
    video_call(SS_DC, DC_Exec, {program_a, program_b});

    skip_render = state.range(0);
    for (auto _ : state) video_field();
    skip_render = false;
}

#define FIELD(name, ...)                                                                                               \
    BENCHMARK_CAPTURE(field, name, __VA_ARGS__)->ArgName("skipped")->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond)
using program = std::vector<u32>;
FIELD(clut8_clut7, program{0xC0000301}, program{});
FIELD(dyuv_clut7, program{0xC0000305}, program{});
FIELD(dyuv_dyuv, program{0xC0000505}, program{});
FIELD(rl7_rl7, program{0xC0000303, 0x78000002}, program{0x78000002}, true);
FIELD(rgb555, program{0xC0000100}, program{});
FIELD(clut4_768_pixels, program{0xC0000B0B, 0x78000100}, program{0x78000100});
FIELD(weights, program{0xC0000301, 0xDB000020}, program{0xDC000030});
FIELD(mosaic, program{0xC0000301, 0xD9800003}, program{0xDA800004});
FIELD(regions, program{0xC0000301, 0xD0800000 | 101, 0xD1900000 | 300, 0xD2D08000 | 400, 0xD3C0F000 | 500}, program{});
