// The sound on its way to the device, which takes it in blocks and by a clock of its own.
#pragma once
#include "frontend/platform/sound.h"
#include "runtime/drivers/audio.h"

// So many frames are in hand, here and in the device, when the next field's sound comes.
constexpr int sound_in_hand = audio_rate / 12;

struct sound_queue {
    int count;
    bool silent = true;                  // until enough is in hand
    bool leaves_out;                     // what comes, until little enough is in hand
    stereo_frame last;                   // of the field before
    stereo_frame frames[audio_rate / 2]; // more than ever wait
};

// `in_device` is how many frames the device has yet to play.
void sound_queue_add(sound_queue &queue, const stereo_frame *frames, int count, int in_device);
bool sound_queue_take(sound_queue &queue, stereo_frame *block, int in_device); // false while it is better to wait
