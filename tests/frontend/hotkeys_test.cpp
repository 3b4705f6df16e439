/*
 * Presses hotkeys and checks the messages, the settings file and the state of the machine. press()
 * queues an action, lets the hotkeys run at once and returns what they wrote to the error output.
 * Slots, settings and the machine are global, so the order of presses within a test matters, and
 * the tests set hd_settings back at their end or start.
 */
#include "frontend/hotkeys.h"

#include <gtest/gtest.h>

#include <fstream>

#include "frontend/input.h"
#include "frontend/main_loop.h"
#include "frontend/settings.h"
#include "runtime/machine/dispatch.h"
#include "runtime/machine/files.h"
#include "runtime/machine/log.h"
#include "tests/support/fresh_machine.h"

// The messages that it gives.
static std::string press(hotkey_action action) {
    testing::internal::CaptureStderr();
    host_queue_hotkey(action);
    host_hotkeys();
    return testing::internal::GetCapturedStderr();
}

TEST(Hotkeys, SaveAndLoadTheChosenSlot) {
    fresh_machine_with("mixed_work");
    // From slot 10 the next one is slot 1 again.
    hd_settings = {.slot = 10};
    main_loop_active = true;
    host_run_field();

    EXPECT_EQ(press(next_slot_action), "Slot 1  (empty)\n");
    EXPECT_EQ(host_read_text(saves_dir + "/hd_settings.ini"), "runahead=2\ninterpolation=1\nupscaler=2\nslot=1\n");
    EXPECT_EQ(press(load_slot_action), "Slot 1 is empty\n");
    // The next field moves the clock on, so only a real load can bring this value back.
    const i64 saved_at = cpu.guest_clock;
    EXPECT_EQ(press(save_slot_action), "Saved to slot 1\n");
    host_run_field();
    EXPECT_EQ(press(load_slot_action), "Loaded slot 1\n");
    EXPECT_EQ(cpu.guest_clock, saved_at);

    // The slot counts as used and shows a date, yet loading it must be refused.
    std::ofstream(saves_dir + "/quick_02.state") << "something else";
    EXPECT_TRUE(press(next_slot_action).starts_with("Slot 2  (20"));
    EXPECT_EQ(press(load_slot_action), "Slot 2: cannot load (not a save of this version)\n");
    // A folder under the name of the save file makes writing fail.
    host_create_folder(saves_dir + "/quick_03.state");
    hd_settings.slot = 3;
    EXPECT_EQ(press(save_slot_action), "Slot 3: save failed\n");
    hd_settings = {};
}

// The machine may be saved within a function of ours. It goes on there only where that function is the same.
TEST(Hotkeys, LoadNothingOfABuildWhoseFunctionsWaitElsewhere) {
    fresh_machine_with("mixed_work");
    hd_settings = {};
    EXPECT_EQ(press(save_slot_action), "Saved to slot 1\n");
    constexpr u32 new_wait = 0xC0F01;
    // Added after the save, so the waiting places no longer match those saved.
    disp_enter_inside(new_wait, [](u32 at) { return at; });
    cpu.d[7] = 0x12345678;
    EXPECT_EQ(press(load_slot_action), "Slot 1: cannot load (not a save of this version)\n");
    // A refused load must leave the registers untouched.
    EXPECT_EQ(cpu.d[7], 0x12345678u);
}

TEST(Hotkeys, ChangeTheGameAndItsPicture) {
    fresh_machine();
    hd_settings = {.runahead = 3, .interpolation = true, .upscaler = 2};
    // Each press builds on the one before. Run-ahead goes from 3 back to 0, while the upscaler
    // counts down from 2 to 0 and starts again at 2.
    const struct {
        hotkey_action action;
        const char *message;
    } presses[] = {
        {invincibility_action, "Invincibility: on\n"                },
        {invincibility_action, "Invincibility: off\n"               },
        {runahead_action,      "Run-ahead: 0 fields\n"              },
        {runahead_action,      "Run-ahead: 1 field\n"               },
        {interpolation_action, "Sprite interpolation: off\n"        },
        {interpolation_action, "Sprite interpolation: on (60 fps)\n"},
        {upscaler_action,      "Upscaler: Cartoon HD\n"             },
        {upscaler_action,      "Upscaler: off (original pixels)\n"  },
        {upscaler_action,      "Upscaler: Cartoon HD+\n"            },
        {upscaler_action,      "Upscaler: Cartoon HD\n"             },
    };
    for (const auto &[action, message] : presses) EXPECT_EQ(press(action), message);
    EXPECT_EQ(host_read_text(saves_dir + "/hd_settings.ini"), "runahead=1\ninterpolation=1\nupscaler=1\nslot=1\n");
    hd_settings = {};
}
