/*
 * Feeds keys, pads, a random seed and a script to the frontend and checks the pointer input and
 * hotkey actions that come out. Events go in through calls such as host_key_down, host_poll_input
 * turns them into host_pointer_input, and host_pop_hotkey hands out queued actions one by one.
 * Held keys, the queue and the settings are shared state, so tests release keys with
 * host_focus_lost and put back what they changed.
 */
#include "frontend/input.h"

#include <gtest/gtest.h>

#include <vector>

#include "frontend/main_loop.h"
#include "frontend/settings.h"
#include "tests/support/fresh_machine.h"

// What the next field gets, after as many pictures.
static pointer_input input_after(u64 pictures) {
    // Set before the poll, since a script picks its input by this number.
    host_field_count = pictures;
    host_poll_input();
    return host_pointer_input;
}

// Holds the keys together for one poll. Losing the focus releases them, so the input is copied
// first and the next call starts with no key held.
static pointer_input input_with_keys(const std::vector<int> &keys) {
    for (const int key : keys) host_key_down(key, false);
    const pointer_input input = input_after(0);
    host_focus_lost();
    return input;
}

TEST(Input, KeysMoveThePointerAndPressItsButtons) {
    fresh_machine();
    const pointer_input nothing = {};
    // An arrow is worth 6 a field, with y growing downwards. Shift doubles that to 12, and
    // opposite arrows cancel out.
    EXPECT_EQ(input_with_keys({key_right, key_up}), (pointer_input{6, -6, 0, 0}));
    EXPECT_EQ(input_with_keys({key_left, key_down, key_shift}), (pointer_input{-12, 12, 0, 0}));
    EXPECT_EQ(input_with_keys({key_left, key_right}), nothing);
    for (const int key : {int{'Z'}, int{'A'}, int{key_space}})
        EXPECT_EQ(input_with_keys({key}), (pointer_input{0, 0, 1, 0})) << key;
    for (const int key : {int{'X'}, int{'S'}, int{key_control}})
        EXPECT_EQ(input_with_keys({key}), (pointer_input{0, 0, 0, 1})) << key;
    for (const int key : {int{'C'}, int{key_enter}})
        EXPECT_EQ(input_with_keys({key}), (pointer_input{0, 0, 1, 1})) << key;

    // Z is down and up again before any poll, yet shows in the next two and is gone in the third.
    host_key_down('Z', false);
    host_key_down(key_tab, false);
    host_key_up('Z');
    for (int field = 0; field < 2; field++)
        EXPECT_EQ(input_after(0), (pointer_input{0, 0, 1, 0})) << "a tap between two turns counts";
    EXPECT_EQ(input_after(0), nothing);
    EXPECT_TRUE(tab_held);
    host_focus_lost();
    input_after(0);
    EXPECT_FALSE(tab_held);
}

TEST(Input, AltMakesOtherKeysOfEnterAndF4) {
    fresh_machine();
    host_settings = {};
    EXPECT_EQ(input_with_keys({key_alt, key_enter}), pointer_input{});
    // The second argument marks a repeat. The press above has set fullscreen; this repeat must
    // neither switch it back nor press the buttons that Enter stands for without Alt.
    host_key_down(key_alt, false);
    host_key_down(key_enter, true);
    EXPECT_EQ(input_after(0), pointer_input{});
    host_focus_lost();
    EXPECT_TRUE(host_settings.fullscreen);
    host_key_down(key_f11, true);
    EXPECT_TRUE(host_settings.fullscreen) << "who holds the key does not go back and forth";
    EXPECT_EQ(input_with_keys({key_f11}), pointer_input{});
    EXPECT_FALSE(host_settings.fullscreen);

    host_key_down(key_alt, false);
    host_key_down(key_f4, false);
    EXPECT_EQ(host_pop_hotkey(), no_action);
    EXPECT_TRUE(quit_flag);
    // Cleared by hand, or the request to quit would stay set after this test.
    quit_flag = false;
    host_focus_lost();
}

TEST(Input, EscapeEndsTheProgram) {
    fresh_machine();
    // EXPECT_EXIT runs this in a child process, so the held key and the exit do not reach the
    // other tests.
    const auto press_escape = [] {
        host_key_down(key_escape, false);
        host_poll_input();
    };
    EXPECT_EXIT(press_escape(), testing::ExitedWithCode(0), "quit requested");
}

TEST(Input, HotkeysActOnceAPressAndDisplayKeysRepeat) {
    fresh_machine();
    host_settings = {.aspect = 3, .filter = 1};
    // Seven of the nine keys queue one action each in spite of the repeat. The other two step a
    // setting both times: aspect from 3 past the end to 1, filter from 1 to 3.
    for (const int key : {key_f2, key_f3, key_f4, key_f5, key_f6, key_f7, key_f8, key_f9, key_f10}) {
        host_key_down(key, false);
        host_key_down(key, true);
    }
    for (const auto action : {save_slot_action, next_slot_action, load_slot_action, invincibility_action,
                              interpolation_action, runahead_action, upscaler_action, no_action})
        EXPECT_EQ(host_pop_hotkey(), action);
    EXPECT_EQ(host_settings.aspect, 1);
    EXPECT_EQ(host_settings.filter, 3);
    host_settings = {};
    host_focus_lost();
}

TEST(Input, MoreHotkeysThanATurnTakesAreDropped) {
    // Sixteen fit, and the four that come after are dropped, not the oldest. The count works out
    // only if the queue is empty at the start.
    for (int i = 0; i < 20; i++) host_queue_hotkey(i < 16 ? next_slot_action : load_slot_action);
    for (int i = 0; i < 16; i++) EXPECT_EQ(host_pop_hotkey(), next_slot_action);
    EXPECT_EQ(host_pop_hotkey(), no_action);
}

TEST(Input, PadsAddToTheKeys) {
    // The stick adds nothing at 8000 and 10 at its end, with y turned round. Between them the
    // share is cut to a whole number: 12383 of the 24767 steps beyond 8000 give 12383 * 10 / 24767
    // = 4, and 12384 give 5.
    const struct {
        pad_state pad;
        pointer_input expected; // with the right arrow key held
    } cases[] = {
        {{0, 0, pad_right | pad_up},       {12, -6, 0, 0} },
        {{0, 0, pad_left | pad_down},      {0, 6, 0, 0}   },
        {{8000, -8000, 0},                 {6, 0, 0, 0}   },
        {{32767, 32767, 0},                {16, -10, 0, 0}},
        {{-32768, -32768, 0},              {-4, 10, 0, 0} },
        {{8000 + 12383, -8000 - 12384, 0}, {10, 5, 0, 0}  }, // just below half of the way, and half
        {{0, 0, pad_a},                    {6, 0, 1, 0}   },
        {{0, 0, pad_b},                    {6, 0, 0, 1}   },
        {{0, 0, pad_y},                    {6, 0, 0, 1}   },
        {{0, 0, pad_x},                    {6, 0, 1, 1}   },
        {{0, 0, pad_start},                {6, 0, 1, 1}   },
    };
    for (const auto &[pad, expected] : cases) {
        pointer_input input = {6, 0, 0, 0};
        host_add_pad(input, pad);
        EXPECT_EQ(input, expected) << pad.stick_x << " " << pad.stick_y << " " << pad.buttons;
    }
}

TEST(Input, RandomInputIsTheSameForTheSameSeed) {
    fresh_machine();
    fuzz_seed = 1;
    // A row holds from its field until the next row's, so field 30 still expects the row of 23.
    // Fields are polled in order from 0.
    const struct {
        int from;
        pointer_input input;
    } held[] = {
        {0,   {6, 6, 0, 0}  },
        {23,  {-6, -6, 0, 0}},
        {49,  {0, 0, 0, 0}  },
        {57,  {-6, -6, 0, 0}},
        {99,  {6, -6, 1, 0} },
        {125, {-6, -6, 1, 0}},
        {160, {-6, 6, 1, 0} },
        {165, {6, -6, 0, 0} },
        {174, {0, -6, 1, 1} },
        {191, {-6, -6, 1, 0}},
    };
    for (int field = 0, i = 0; field < 200; field++) {
        if (i + 1 < static_cast<int>(std::size(held)) && held[i + 1].from == field) i++;
        EXPECT_EQ(input_after(field), held[i].input) << field;
    }
    fuzz_seed = 0;
}

TEST(Input, AScriptPlaysByPictureNumbers) {
    fresh_machine();
    host_parse_script("");
    // An entry is a picture, what to press and for how many pictures. The length is 6 if left out:
    // 1050:1 lasts from 1050 to 1055. Entries may overlap and stand in any order, and each call
    // adds to the script.
    host_parse_script("1020:R:30,1050:1, 1053:2:1,1040:U:2,1060:D,1062:L:1,1070:S:0,1071:I");
    host_parse_script("1080");
    host_parse_script("1090:N,");
    const struct {
        u64 pictures;
        pointer_input expected;
    } cases[] = {
        {1019, {}           },
        {1020, {6, 0, 0, 0} },
        {1041, {6, -6, 0, 0}},
        {1042, {6, 0, 0, 0} },
        {1049, {6, 0, 0, 0} },
        {1050, {0, 0, 1, 0} },
        {1053, {0, 0, 1, 1} },
        {1055, {0, 0, 1, 0} },
        {1056, {}           },
        {1062, {-6, 6, 0, 0}},
        {1085, {0, 0, 1, 0} },
        {1086, {}           },
    };
    for (const auto &[pictures, expected] : cases) EXPECT_EQ(input_after(pictures), expected) << pictures;

    for (u64 pictures = 1070; pictures < 1100; pictures++) input_after(pictures);
    for (const auto action : {save_slot_action, invincibility_action, next_slot_action, no_action})
        EXPECT_EQ(host_pop_hotkey(), action);
}
