// The CD file manager: open disc files, and real-time play of interleaved sectors into the guest's buffers.
#pragma once
#include "runtime/machine/devices.h"

struct save_stream;

void cdfm_reset();
void cdfm_state_io(save_stream &stream);

// ---- shared by its two halves: cdfm.cpp reads files, cdfm_play.cpp plays them

struct cdfm_slot {
    u32 in_use;
    i32 file; // its place in the disc's directory, -1 in a free slot
    u32 position;
};
inline cdfm_slot cdfm_slots[cdfm_slot_count];

struct cdfm_play_state { // there is one play at a time
    i32 playing;
    i32 slot;
    u32 control_block; // the guest's
    u32 next_sector;   // within the file
    u32 sector_count;
    i32 pid;          // who started it and gets its signals
    u32 last_overrun; // the full buffer that the log spoke of last; no part of a save state
};
inline cdfm_play_state cdfm_play;

const struct disc_dir_entry &cdfm_file(int slot);
void cdfm_play_start(int slot, u32 control_block);
void cdfm_play_abort();
