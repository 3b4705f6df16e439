// What a guest program writes into its memory to have a real-time file played. It hangs a chain of buffers on each
// channel that it wants; the driver fills them and tells in the same records how far it is.
#pragma once
#include "runtime/machine/memory.h"

enum play_record_bits { play_ended = 1, list_full = 1, list_overrun = 1 };

struct play_list : in_guest_memory { // one buffer
    u8 control;                      // list_full
    u8 unused;
    u8 submode, coding; // of the last sector stored
    u16 signal;         // sent when the buffer is full; 0: none
    pointer_to<play_list> next;
    u32 buffer;
    u32 size;   // in sectors
    u32 errors; // list_overrun: sectors came while it was full
    u16 unused_too;
    u32 byte_count;
};
static_assert(sizeof(play_list) == 28);

using channel_lists = pointer_to<pointer_to<play_list>>; // an array with the current buffer of each channel

struct play_control_block : in_guest_memory {
    u8 status;   // play_ended
    u8 submode;  // of the last sector
    u16 signal;  // sent at the end of records, at triggers and at the end of the play; 0: none
    u32 records; // the play ends after as many
    u32 channels;
    u16 heard_channels; // their sound is played, not stored
    channel_lists video, audio, data;
};
static_assert(sizeof(play_control_block) == 26);
