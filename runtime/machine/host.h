// What the machine and its drivers ask of the program around them, and what it tells them.
#pragma once
#include "runtime/machine/cpu.h"

inline bool headless; // no window, no sound device, no dialogs, and a clock that repeats

// Fields that run ahead are rolled back: nothing of them may leave the machine.
inline bool runahead_shadow;
inline bool skip_render;  // nobody will see this field's picture
inline bool defer_cursor; // the front end draws the graphics cursor

// The player's hand in this field: movement in pixels, right and down, and the buttons that are down.
struct pointer_input {
    i32 dx, dy, button1, button2;
    bool operator==(const pointer_input &) const = default;
};
inline pointer_input host_pointer_input;

struct stereo_frame {
    i16 left, right;
};

void host_end_field(); // the field is complete: the run loop stops
void host_audio_open(int rate);
void host_audio_write(const stereo_frame *frames, int count);
void host_fatal_message(const char *text); // shown until the player closes it
