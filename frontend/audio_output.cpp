// Each field's sound goes to the WAV file and to the sound device. The device runs on a clock of its own: to keep it from
// running dry or falling behind, the sound for it is made longer or shorter by a few frames a field, which nobody hears.
#include <algorithm>

#include "frontend/capture.h"
#include "frontend/platform/sound.h"
#include "runtime/drivers/audio.h"
#include "runtime/machine/host.h"
#include "runtime/machine/log.h"

// Blocks of 1/30 s that wait in the device.
constexpr int fewest_waiting = 2, enough_to_start = 3, most_waiting = 4;

static bool have_device;
static int next_block, block_fill;
static stereo_frame block[sound_block_frames];

void host_audio_open(int rate) {
    if (headless) return;
    have_device = platform_open_sound(rate);
    if (!have_device) log_message(1, "waveOutOpen failed; audio disabled");
}

static int blocks_waiting() {
    int waiting = 0;
    for (int i = 0; i < sound_blocks; i++) waiting += !platform_sound_block_free(i);
    return waiting;
}

static void play(stereo_frame frame) {
    if (!platform_sound_block_free(next_block)) return; // far behind: this sound is lost
    block[block_fill++] = frame;
    if (block_fill < sound_block_frames) return;
    platform_play_sound_block(next_block, block);
    next_block = (next_block + 1) % sound_blocks;
    block_fill = 0;
}

void host_audio_write(const stereo_frame *frames, int count) {
    host_wav_write(frames, count);
    if (!have_device || count <= 0) return;

    const int waiting = blocks_waiting();
    static bool starting; // the device has run dry, and starts again when it has something in hand
    if (!starting && waiting == 0) platform_pause_sound(starting = true);
    if (starting && waiting >= enough_to_start) platform_pause_sound(starting = false);

    static stereo_frame last; // of the field before
    const int surplus = starting ? 0 : waiting - std::clamp(waiting, fewest_waiting, most_waiting);
    const int stretched = std::max(count - 2 * surplus, 1);
    for (int i = 1; i <= stretched; i++) {
        const double at = static_cast<double>(i) * count / stretched;
        const int before = std::min(static_cast<int>(at), count - 1);
        play(audio_between(before ? frames[before - 1] : last, frames[before], at - before));
    }
    last = frames[count - 1];
}
