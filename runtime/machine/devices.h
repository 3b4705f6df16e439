// What the kernel asks of the CD-i drivers.
//
// Status calls find their arguments in the guest's registers and leave their results there. They return 0 or the error
// that the guest gets.
#pragma once
#include "runtime/machine/cpu.h"

int video_getstat(u32 code);
int video_setstat(u32 code);
int ptr_getstat(u32 code);
int ptr_setstat(u32 code);
int audio_getstat(u32 code);
int audio_setstat(u32 code);

// ---- disc files, by slot

constexpr int cdfm_slot_count = 16;

int cdfm_open(const char *name); // the slot, or -1
void cdfm_close(int slot);
int cdfm_read(int slot, u32 address, u32 count, u32 &bytes_read);
u32 cdfm_get_pos(int slot);
void cdfm_set_pos(int slot, u32 position);
u32 cdfm_file_size(int slot);
int cdfm_getstat(u32 code);
int cdfm_setstat(int slot, u32 code);

// ---- timed work

i64 audio_next_event_time();   // when the playing soundmap ends
void audio_soundmap_service(); // it has ended
void cdfm_play_sector();       // 75 times a second
void video_field();            // 60 times a second, and after it
void audio_field_service();
