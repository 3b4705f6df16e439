// What a field of sound costs, and the start of a sound effect.
#include <benchmark/benchmark.h>

#include "frontend/save_state.h"
#include "runtime/drivers/audio.h"
#include "runtime/drivers/codes.h"
#include "runtime/machine/devices.h"
#include "tests/disc/test_sounds.h"
#include "tests/support/fresh_machine.h"

static void sound_call(u32 function, u32 d3, u32 d4 = 0) {
    cpu.d[2] = function, cpu.d[3] = d3, cpu.d[4] = d4, cpu.a[0] = 0;
    audio_setstat(SS_SM);
}

static u32 effect(double seconds) {
    const auto sound = test_tone(440, seconds, mono | rate_18900);
    sound_call(SM_Creat, mono | rate_18900, static_cast<u32>(sound.size() / xa_group_size));
    store_bytes(cpu.a[0], sound.data(), static_cast<u32>(sound.size()));
    return cpu.d[0];
}

// Real-time sound, as many sectors of it as the disc delivers in the time, under a soundmap that never ends.
static void audio_field(benchmark::State &state, int coding, bool with_effect) {
    fresh_machine_with(test_disc());
    const auto tone = test_tone(440, 0.3, coding);
    u8 raw[disc_raw_sector_size] = {};
    raw[sector_coding] = static_cast<u8>(coding);
    std::copy_n(tone.begin(), 18 * xa_group_size, raw + disc_user_data);
    const u32 id = with_effect ? effect(1) : 0;

    for (i64 sector = 0; auto _ : state) {
        cpu.guest_clock += field_period;
        const i64 frames_of_a_sector = 18 * (coding & eight_bit ? 112 : 224) / (coding & stereo ? 2 : 1);
        for (; sector * frames_of_a_sector * guest_clock_rate < cpu.guest_clock * audio_xa_rate(coding); sector++)
            audio_decode_xa_sector(raw);
        audio_field_service();
        if (id && audio_next_event_time() > cpu.guest_clock + guest_clock_rate) sound_call(SM_Out, id);
    }
}
BENCHMARK_CAPTURE(audio_field, speech, mono | rate_18900, false)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(audio_field, best_stereo, stereo | rate_37800 | eight_bit, false)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(audio_field, with_effect, mono | rate_18900, true)->Unit(benchmark::kMicrosecond);

static void start_of_effect(benchmark::State &state) {
    fresh_machine_with(test_disc());
    const u32 id = effect(0.5);
    for (auto _ : state) {
        sound_call(SM_Out, id);
        sound_call(SM_Off, id);
    }
}
BENCHMARK(start_of_effect)->Unit(benchmark::kMicrosecond);

// Run-ahead takes snapshots all the time, also while the longest of all soundmaps plays.
static void snapshot_of_long_sound(benchmark::State &state) {
    fresh_machine_with(test_disc());
    sound_call(SM_Creat, mono | rate_18900, 16384);
    sound_call(SM_Out, cpu.d[0]);
    save_stream snapshot;
    for (auto _ : state) {
        save_snapshot_mem(snapshot);
        save_restore_mem(snapshot);
    }
}
BENCHMARK(snapshot_of_long_sound)->Unit(benchmark::kMicrosecond);
