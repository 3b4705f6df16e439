// Records in guest memory through which guest programs and the drivers speak. Both write them.
#pragma once
#include "runtime/machine/memory.h"

// ---- real-time play: the program hangs a chain of buffers on each channel of the file that it wants

enum play_record_bits { play_ended = 1, play_failed = 0x80, pcl_full = 1, pcl_overrun = 1 };

struct pcl : in_guest_memory { // play control list: one buffer
    u8 control;                // pcl_full
    u8 unused;
    u8 submode, coding; // of the last sector stored
    u16 signal;         // sent when the buffer is full; 0: none
    pointer_to<pcl> next;
    u32 buffer;
    u32 size;   // in sectors
    u32 errors; // pcl_overrun: sectors came while it was full
    u16 unused_too;
    u32 byte_count;
};
static_assert(sizeof(pcl) == 28);

using cil = pointer_to<pointer_to<pcl>>; // channel index list: an array with the current buffer of each channel

struct pcb : in_guest_memory { // play control block
    u8 status;                 // play_ended; play_failed, which does not happen here
    u8 submode;                // of the last sector
    u16 signal;                // sent at the end of records, at triggers and at the end of the play; 0: none
    u32 records;               // the play ends after as many
    u32 channels;              // a bit for each
    u16 heard_channels;        // their sound is played, not stored
    cil video, audio, data;
};
static_assert(sizeof(pcb) == 26);

// ---- soundmaps: ADPCM sound in guest memory, in groups of 128 bytes

struct soundmap_descriptor : in_guest_memory {
    u16 id;
    u16 first, last; // the groups to play
    u16 always_1;
    u16 unused;
    u32 buffer, buffer_size;
    u32 unused_2[2];
    u16 groups;
    u16 unused_3;
    u8 coding;
    u8 unused_4;
    u32 start; // where the first group to play lies
    u32 unused_5[3];
};
static_assert(sizeof(soundmap_descriptor) == 48);

// The games take either bit of the second for the end. Only the first is ever set here.
enum soundmap_status { soundmap_done = 1, soundmap_over = 0x8001 };

struct soundmap_status_block : in_guest_memory {
    u16 status; // soundmap_done: it has ended or was stopped
    u16 signal; // sent then; 0: none
};
