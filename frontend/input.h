// The player's keys, pads and scripts, and what they do: they move the CD-i pointer, queue hotkey actions, or end the
// program. The platform tells of keys; nothing here knows where they come from.
#pragma once
#include <atomic>
#include <string_view>

#include "runtime/machine/host.h"

// Windows' numbers serve as key codes on every host. Letters are their capitals.
enum host_key {
    key_tab = 0x09,
    key_enter = 0x0D,
    key_shift = 0x10,
    key_control = 0x11,
    key_alt = 0x12,
    key_escape = 0x1B,
    key_space = 0x20,
    key_left = 0x25,
    key_up = 0x26,
    key_right = 0x27,
    key_down = 0x28,
    key_f2 = 0x71,
    key_f3,
    key_f4,
    key_f5,
    key_f6,
    key_f7,
    key_f8,
    key_f9,
    key_f10,
    key_f11,
};
inline bool host_key_state[256];

void host_key_down(int key, bool repeated); // repeated: it was down already
void host_key_up(int key);
void host_focus_lost();

enum hotkey_action {
    no_action,
    save_slot_action,
    next_slot_action,
    load_slot_action,
    invincibility_action,
    runahead_action, // from here on only the HD edition has them
    interpolation_action,
    upscaler_action,
};
void host_queue_hotkey(hotkey_action action);
hotkey_action host_pop_hotkey(); // the oldest one

inline std::atomic<bool> quit_flag; // the update thread sets it too
inline bool tab_held;               // as fast as the host can

// A game pad as it lies in the hand; the buttons' numbers are those of Windows too.
struct pad_state {
    i16 stick_x, stick_y; // right and up
    u16 buttons;
};
enum pad_button {
    pad_up = 0x0001,
    pad_down = 0x0002,
    pad_left = 0x0004,
    pad_right = 0x0008,
    pad_start = 0x0010,
    pad_a = 0x1000,
    pad_b = 0x2000,
    pad_x = 0x4000,
    pad_y = 0x8000,
};
void host_add_pad(pointer_input &input, const pad_state &pad);

inline i32 fuzz_seed;                          // --fuzz: random input, 0 for none
void host_parse_script(std::string_view text); // --script: input by picture number

void host_poll_input(); // once a turn
