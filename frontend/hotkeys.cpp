/*
 * The queue is emptied between two fields, and a table leads from each action to its function.
 * These functions change the settings or go to the save slots, and those that disturb the run of
 * pictures reset the key frames too. Settings that are to last are written at once.
 */
#include "frontend/hotkeys.h"

#include <string>

#include "frontend/edition.h"
#include "frontend/input.h"
#include "frontend/osd.h"
#include "frontend/runahead.h"
#include "frontend/save_state.h"
#include "frontend/settings.h"

static void save_slot() {
    const int slot = hd_settings.slot;
    // The save functions return true for failure, here and when loading.
    if (save_write_slot(slot)) host_osd_message("Slot %d: save failed", slot);
    else host_osd_message("Saved to slot %d", slot);
}

static void next_slot() {
    int &slot = hd_settings.slot;
    // Slots run from 1 to 10: 9 becomes 10, and 10 becomes 1.
    slot = slot % 10 + 1;
    std::string modified;
    if (save_slot_info(slot, &modified)) host_osd_message("Slot %d  (%s)", slot, modified.c_str());
    else host_osd_message("Slot %d  (empty)", slot);
    hd_settings_write();
}

static void load_slot() {
    const int slot = hd_settings.slot;
    if (!save_slot_info(slot)) return host_osd_message("Slot %d is empty", slot);
    if (save_load_slot(slot)) return host_osd_message("Slot %d: cannot load (not a save of this version)", slot);
    // The game has jumped, so key frames gathered before no longer lead up to its state.
    hd_reset_key_frames();
    host_osd_message("Loaded slot %d", slot);
}

static void toggle_invincibility() {
    // Unlike run-ahead and interpolation, this is not written to the settings.
    invincible_flag = !invincible_flag;
    hd_reset_key_frames();
    host_osd_message("Invincibility: %s", invincible_flag ? "on" : "off");
}

static void change_runahead() {
    int &fields = hd_settings.runahead;
    fields = (fields + 1) % 4;
    hd_reset_key_frames();
    host_osd_message("Run-ahead: %d field%s", fields, fields == 1 ? "" : "s");
    hd_settings_write();
}

static void toggle_interpolation() {
    hd_settings.interpolation = !hd_settings.interpolation;
    hd_reset_key_frames();
    host_osd_message("Sprite interpolation: %s", hd_settings.interpolation ? "on (60 fps)" : "off");
    hd_settings_write();
}

static void change_upscaler() {
    // Two steps forward among three are one step back: 0, 2, 1, 0.
    hd_settings.upscaler = (hd_settings.upscaler + 2) % 3;
    host_osd_message("Upscaler: %s", hd_upscaler_name(hd_settings.upscaler));
    hd_settings_write();
}

void host_hotkeys() {
    // The action's number is the index, so the order must be that of hotkey_action. The first
    // entry is not called: no_action ends the loop.
    static constexpr void (*actions[])() = {
        nullptr,         save_slot, next_slot, load_slot, toggle_invincibility, change_runahead, toggle_interpolation,
        change_upscaler,
    };
    while (const hotkey_action action = host_pop_hotkey())
        if (hd_edition || action < runahead_action) actions[action]();
}
