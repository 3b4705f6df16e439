// The sound device, as a ring of blocks of 16-bit stereo frames.
#pragma once
#include "runtime/machine/host.h"

constexpr int sound_blocks = 24, sound_block_frames = 441;

bool platform_open_sound(int rate);
bool platform_sound_block_free(int block);                             // the device has played it
void platform_play_sound_block(int block, const stereo_frame *frames); // sound_block_frames of them
void platform_close_sound();
