/*
 * A turn's input is built anew in a fixed order: the keyboard gives the start, the pad adds to it,
 * random input replaces both, and the script has the last word. The result goes to
 * host_pointer_input. Key events merely change the key table and the tap counters, which
 * host_poll_input reads after pumping the platform's events. Hotkeys from keys and scripts are
 * queued, to be carried out by the main loop, and a wish to quit waits until the poll is over.
 */
#include "frontend/input.h"

#include <algorithm>
#include <charconv>
#include <cstdlib>
#include <deque>
#include <vector>

#include "frontend/main_loop.h"
#include "frontend/platform/window.h"
#include "frontend/screen.h"
#include "frontend/settings.h"
#include "runtime/machine/log.h"

constexpr i32 pointer_step = 6, fast_pointer_step = 12; // pixels in a field

// ---- hotkeys

static std::deque<hotkey_action> hotkey_queue;

void host_queue_hotkey(hotkey_action action) {
    // With 16 waiting, a new action is dropped and the older ones stay.
    if (hotkey_queue.size() < 16) hotkey_queue.push_back(action);
}

hotkey_action host_pop_hotkey() {
    if (hotkey_queue.empty()) return no_action;
    const hotkey_action oldest = hotkey_queue.front();
    hotkey_queue.pop_front();
    return oldest;
}

// ---- keys

static void change_display(int &setting) {
    // The mask keeps the setting within 0 to 3, so 3 is followed by 0.
    setting = (setting + 1) & 3;
    host_update_title();
    host_settings_write();
}

// The guest sees a key for two fields at least: a tap can begin and end within a single turn.
struct tapped_key {
    int fields_to_see;
    // Released while the count still ran; end_taps then lets the key go.
    bool is_up;
};
static tapped_key tapped_keys[256];

static void end_taps() {
    for (int key = 0; key < 256; key++) {
        auto &[fields, is_up] = tapped_keys[key];
        // A tap within one turn is seen by that poll, which leaves 1, and by the next, which
        // leaves 0 and clears the key.
        if (fields > 0 && --fields == 0 && is_up) host_key_state[key] = false;
    }
}

void host_key_down(int key, bool repeated) {
    host_key_state[key & 0xFF] = true;
    // The host's key repeat must not start the count again. The mask keeps odd key codes inside
    // the table.
    if (!repeated) tapped_keys[key & 0xFF] = {2, false};
    const bool with_alt = host_key_state[key_alt];
    constexpr hotkey_action from_f2_on[] = {save_slot_action,     next_slot_action,     load_slot_action,
                                            invincibility_action, interpolation_action, runahead_action,
                                            upscaler_action};

    if (key == key_escape || (key == key_f4 && with_alt)) quit_flag = true;
    else if (key >= key_f2 && key <= key_f8 && !repeated) host_queue_hotkey(from_f2_on[key - key_f2]);
    else if (key == key_f9) change_display(host_settings.aspect);
    else if (key == key_f10) change_display(host_settings.filter);
    else if ((key == key_f11 || (key == key_enter && with_alt)) && !repeated) host_toggle_fullscreen();
    if (key == key_enter && with_alt) host_key_state[key_enter] = false; // it is no button
}

void host_key_up(int key) {
    tapped_keys[key & 0xFF].is_up = true;
    // After the two fields the key goes up at once; before, this is left to end_taps.
    if (!tapped_keys[key & 0xFF].fields_to_see) host_key_state[key & 0xFF] = false;
}
// The release of a held key may go to another window, and the key would stay down here.
void host_focus_lost() { std::ranges::fill(host_key_state, false); }

static pointer_input read_keyboard() {
    const auto down = [](auto... keys) { return (host_key_state[int{keys}] || ...); };
    const i32 step = down(key_shift) ? fast_pointer_step : pointer_step;
    return {
        .dx = step * (down(key_right) - down(key_left)),
        .dy = step * (down(key_down) - down(key_up)),
        .button1 = down('Z', 'A', key_space, 'C', key_enter),
        .button2 = down('X', 'S', key_control, 'C', key_enter),
    };
}

// ---- pads

static i32 stick_movement(i32 deflection) {
    constexpr i32 dead_zone = 8000, fastest = 10;
    // What lies beyond the dead zone counts from 0, so the pointer starts gently: 8000 gives 0,
    // 20000 gives 10 * 12000 / 24767 = 4, and 32767 gives 10.
    const i32 beyond = deflection - std::clamp(deflection, -dead_zone, dead_zone);
    return fastest * beyond / (0x7FFF - dead_zone);
}

void host_add_pad(pointer_input &input, const pad_state &pad) {
    const auto down = [&](int buttons) { return (pad.buttons & buttons) != 0; };
    input.dx += stick_movement(pad.stick_x) + pointer_step * (down(pad_right) - down(pad_left));
    // The stick counts upwards and the picture downwards, hence the minus.
    input.dy += -stick_movement(pad.stick_y) + pointer_step * (down(pad_down) - down(pad_up));
    input.button1 |= down(pad_a | pad_x | pad_start);
    input.button2 |= down(pad_b | pad_y | pad_x | pad_start);
}

// ---- random input, held for up to 41 fields

static void fuzz(pointer_input &input) {
    static u32 random;
    static int fields_left;
    static pointer_input held;
    // Zero means not yet seeded. The sequence depends on the seed alone, so a run's random input
    // can be repeated.
    if (!random) random = static_cast<u32>(fuzz_seed) * 0x9E3779B1 + 1;
    if (--fields_left <= 0) {
        random = random * 1103515245 + 12345;
        // The low bits of such a generator repeat after few steps, so higher ones are used. The
        // nine directions form a 3 by 3 grid: 5 gives column 2 and row 1, which is right, and 4
        // stands still.
        const u32 bits = random >> 8, direction = (random >> 14) % 9;
        fields_left = static_cast<int>(bits % 40) + 2;
        held.dx = pointer_step * (static_cast<i32>(direction % 3) - 1);
        held.dy = pointer_step * (static_cast<i32>(direction / 3) - 1);
        held.button1 = (bits >> 10 & 3) == 0;
        held.button2 = (random >> 21) % 6 == 0;
    }
    input = held;
}

// ---- scripted input: FIELD:COMMAND:DURATION, and more after commas

struct script_entry {
    i32 field;
    char command;
    i32 duration;
};
static std::vector<script_entry> script;

static bool take(char c, std::string_view &text) {
    if (!text.starts_with(c)) return false;
    text.remove_prefix(1);
    return true;
}

static i32 take_number(std::string_view &text) {
    while (take(' ', text)) {}
    i32 number = 0;
    // Without digits nothing is consumed and the number stays 0. One too large for 32 bits is
    // passed over and gives 0 too.
    const char *end = std::from_chars(text.data(), text.data() + text.size(), number).ptr;
    text.remove_prefix(end - text.data());
    return number;
}

void host_parse_script(std::string_view text) {
    while (!text.empty() && script.size() < 256) {
        // Command and duration may be left out at the end: "120:R:30,200" gives right for 30
        // fields from 120 on, then button 1 for 6 fields from 200 on.
        script_entry entry = {take_number(text), '1', 6};
        take(':', text);
        if (!text.empty()) {
            entry.command = text.front();
            text.remove_prefix(1);
        }
        if (take(':', text)) entry.duration = take_number(text);
        script.push_back(entry);
        if (!take(',', text)) break;
    }
}

static void play_script(pointer_input &input) {
    const auto now = static_cast<i64>(host_field_count);
    for (const script_entry &entry : script) {
        // A hotkey fires at the entry's first field alone, whatever its duration, or it would be
        // queued again and again.
        if (now == entry.field) {
            switch (entry.command) {
            case 'S': host_queue_hotkey(save_slot_action); break;
            case 'N': host_queue_hotkey(next_slot_action); break;
            case 'O': host_queue_hotkey(load_slot_action); break;
            case 'I': host_queue_hotkey(invincibility_action); break;
            }
        }
        // The end is not included: field 120 with duration 30 covers 120 to 149. The sum is made
        // in 64 bits, where it cannot overflow.
        if (now < entry.field || now >= i64{entry.field} + entry.duration) continue;
        switch (entry.command) {
        case '1': input.button1 = 1; break;
        case '2': input.button2 = 1; break;
        // Movement is set and not added, so it overrules keys and pad; a button can be pressed by
        // the script but not released.
        case 'L': input.dx = -pointer_step; break;
        case 'R': input.dx = pointer_step; break;
        case 'U': input.dy = -pointer_step; break;
        case 'D': input.dy = pointer_step; break;
        }
    }
}

// ---- once a turn

void host_poll_input() {
    if (!headless) platform_pump_events();
    pointer_input input = read_keyboard();
    if (pad_state pad; !headless && platform_read_pad(pad)) host_add_pad(input, pad);
    if (fuzz_seed) fuzz(input);
    play_script(input);
    host_pointer_input = input;
    tab_held = host_key_state[key_tab];
    // This must follow read_keyboard, or a tap would lose one of its fields.
    end_taps();

    if (!quit_flag) return;
    log_message(1, "quit requested");
    // std::exit runs the functions registered with atexit, which complete the WAV file and close
    // the sound device.
    std::exit(0);
}
