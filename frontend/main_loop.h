// The main loop: input, one field of the guest, its picture, sixty times a second.
#pragma once
#include "runtime/drivers/video.h"
#include "runtime/machine/cpu.h"

inline int dump_every;   // --dump: every n-th picture becomes a file
inline int frames_limit; // --frames: the program ends after as many pictures

inline bool main_loop_active;                          // from now on the guest stops after every field
inline bool field_stop_flag;                           // it is to stop
inline u64 host_field_count;                           // pictures presented so far
inline u32 present_buffer[frame_width * frame_height]; // the front end draws on this, never on the frame buffer

[[noreturn]] void host_main_loop();
void host_run_field(); // the guest, until its next picture is complete
void host_present_frame(const u32 *picture, const cursor_overlay &cursor);
void host_present(const u32 *picture, int width, int height);
double host_pace(double now); // when the turn that shows its picture now may end, in seconds
