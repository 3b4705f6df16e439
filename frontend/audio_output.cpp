// Each field's sound goes to the WAV file and to the sound device. The device runs on a clock of its own: to keep it from
// running dry or falling behind, the sound for it is made longer or shorter by a few frames a field, which nobody hears.
// When the program stands still or time flies, that is not enough. Then there is silence, or sound is left out, and a
// short fade keeps either from being a click.
#include "frontend/audio_output.h"

#include <algorithm>
#include <chrono>
#include <cstdlib>
#include <mutex>
#include <thread>

#include "frontend/capture.h"
#include "frontend/platform/platform.h"
#include "runtime/machine/log.h"

constexpr int fade = audio_rate / 200;
constexpr int last_moment = 3 * sound_block_frames; // a device with less would be dry before the next block comes

void sound_queue_add(sound_queue &queue, const stereo_frame *frames, int count, int in_device) {
    const int surplus = queue.count + in_device - sound_in_hand;
    if (surplus > sound_in_hand) queue.leaves_out = true;
    if (queue.leaves_out && surplus > 0) return;

    const int most_stretch = count / 200;
    const int stretched = count - std::clamp(surplus / 300, -most_stretch, most_stretch);
    const int joint = queue.leaves_out ? std::min({fade, queue.count, stretched}) : 0;
    stereo_frame *const to = queue.frames + queue.count - joint;
    for (int i = 0; i < stretched; i++) {
        const double at = static_cast<double>(i + 1) * count / stretched;
        const int before = std::min(static_cast<int>(at), count - 1);
        const stereo_frame frame = audio_between(before ? frames[before - 1] : queue.last, frames[before], at - before);
        to[i] = i < joint ? audio_between(to[i], frame, static_cast<double>(i) / joint) : frame;
    }
    queue.count += stretched - joint;
    queue.leaves_out = false;
    queue.last = frames[count - 1];
}

bool sound_queue_take(sound_queue &queue, stereo_frame *block, int in_device) {
    if (queue.silent && queue.count < sound_in_hand) return false;
    const bool goes_on = queue.count >= sound_block_frames + fade; // there is always enough left to fade out
    if (!goes_on && in_device > last_moment) return false;

    const int taken = std::min(queue.count, sound_block_frames);
    std::fill_n(std::copy_n(queue.frames, taken, block), sound_block_frames - taken, stereo_frame{});
    for (int i = 0; i < fade; i++) {
        const double volume = static_cast<double>(i) / fade;
        if (queue.silent) block[i] = audio_between({}, block[i], volume);
        if (!goes_on) block[taken - 1 - i] = audio_between({}, block[taken - 1 - i], volume);
    }
    queue.count -= taken;
    std::copy_n(queue.frames + taken, queue.count, queue.frames);
    queue.silent = !goes_on;
    return true;
}

// ---- the device

static bool have_device;
static std::timed_mutex lock; // of the queue and the device
static sound_queue queue;

static int in_device() {
    int frames = 0;
    for (int i = 0; i < sound_blocks; i++) frames += platform_sound_block_free(i) ? 0 : sound_block_frames;
    return frames;
}

// A thread of its own, since the device plays on whatever keeps the main thread.
static void feed_device() {
    for (int next = 0;; platform_sleep(0.005)) {
        const std::lock_guard hold(lock);
        stereo_frame block[sound_block_frames];
        while (platform_sound_block_free(next) && sound_queue_take(queue, block, in_device())) {
            platform_play_sound_block(next, block);
            next = (next + 1) % sound_blocks;
        }
    }
}

// Left open, some systems' devices crash the program as it ends. From here on the thread waits for the lock.
static void close_device() {
    if (lock.try_lock_for(std::chrono::seconds(1))) platform_close_sound();
}

void host_audio_open(int rate) {
    if (headless) return;
    have_device = platform_open_sound(rate);
    if (!have_device) {
        log_message(1, "waveOutOpen failed; audio disabled");
        return;
    }
    std::atexit(close_device);
    std::thread(feed_device).detach();
}

void host_audio_write(const stereo_frame *frames, int count) {
    host_wav_write(frames, count);
    if (!have_device || count <= 0) return;
    const std::lock_guard hold(lock);
    sound_queue_add(queue, frames, count, in_device());
}
