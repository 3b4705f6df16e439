// A bored child plays our disc: it pushes anything, saves and loads all the time, ends the program and starts it again.
// VANTORIX_SEED makes it another child, and VANTORIX_MINUTES is how long it plays.
#include <gtest/gtest.h>

#include <cstdlib>
#include <optional>
#include <random>
#include <string_view>

#include "frontend/hotkeys.h"
#include "frontend/input.h"
#include "frontend/runahead.h"
#include "frontend/settings.h"
#include "tests/support/flight.h"
#include "tests/support/fresh_machine.h"
#include "tests/support/journey.h"
#include "tests/support/offered_calls.h"
#include "tests/support/whole_file.h"

static std::minstd_rand chance;
static bool once_in(u32 times) { return (chance() >> 8) % times == 0; }

static std::size_t hash(const void *from, std::size_t size) {
    return std::hash<std::string_view>()({static_cast<const char *>(from), size});
}

// ---- quick-save slots

// What was saved is there again when the game goes on in the same way.
static std::size_t what_follows() {
    skip_render = false;
    for (int i = 0; i < 20; i++) run_field(nothing);
    return hash(frame_buffer, sizeof frame_buffer) ^ hash(guest_ram, os9_high_water);
}

static void use_slots() {
    static std::optional<std::size_t> followed[11];
    constexpr hotkey_action keys[] = {save_slot_action, next_slot_action, load_slot_action};
    const hotkey_action key = keys[(chance() >> 8) % 3];
    host_queue_hotkey(key);
    host_hotkeys();
    auto &expected = followed[hd_settings.slot];
    if (key == save_slot_action) expected = what_follows();
    if (key != load_slot_action || !expected) return;
    EXPECT_EQ(what_follows(), *expected) << "slot " << hd_settings.slot;
}

// ---- the game's own panel

constexpr pointer_input to_first_zone{-6, -6, 0, 0};

static bytes played_record() {
    bytes record(sizeof(game_record));
    load_bytes(record.data(), bytes_of(shared->record).address, sizeof(game_record));
    return record;
}
static bytes saved_record() {
    const bytes file = read_file(saves_dir + "/nvr_adventure_save_1.save");
    return {file.end() - std::min(file.size(), sizeof(game_record)), file.end()};
}

static void use_panel(bool saves) {
    for (int i = 0; i < 60; i++) run_field(nothing);
    if (!is_asked()) return; // it was just closing
    chosen_answer = nothing_chosen;
    play({
        {"The first zone",       to_first_zone,              [] { return pointer_zone == 0; }                     },
        {"More commands",        to_right,                   chooses<more_commands>                               },
        {"are listed",           button,                     [] { return command > more_commands; }               },
        {"To save is the first", to_first_zone,              chooses<save_command>                                },
        {"To load is beside it", saves ? nothing : to_right, saves ? chooses<save_command> : chooses<load_command>},
        {"There are slots",      button,                     [] { return chosen_answer != nothing_chosen; }       },
        {"The first",            to_first_zone,              [] { return chosen_answer == 1; }                    },
        {"is taken",             button,                     [] { return shared->handover_state != play_on; }     },
    });
    const bytes before = played_record();
    play({
        {"The panel opens again", nothing, is_asked}
    });
    EXPECT_TRUE(saved_record() == (saves ? before : played_record())) << (saves ? "save" : "load");
}

// ---- the program, again and again

static void start_program() {
    static bool has_saved;
    start_game_again();
    hd_reset_key_frames();
    play(skip_the_opening());
    use_panel(!std::exchange(has_saved, true));
}

static void play_a_second() {
    const bool in_hd = once_in(16);
    for (int field = 0; field < 60; field++) {
        skip_render = field % 8;
        host_poll_input();
        if (!in_hd || !hd_runahead_field()) host_run_field();
    }
}

static void do_anything() {
    play_a_second();
    if (once_in(7)) use_slots();
    else if (is_asked() && once_in(3)) use_panel(once_in(2));
    else if (once_in(120)) start_program();
}

static int number_from(const char *name, int otherwise) {
    const char *const text = std::getenv(name);
    return text ? std::atoi(text) : otherwise;
}

TEST(WholeGame, BearsABoredChild) {
    constexpr int patience = 60; // seconds
    const int seconds = 60 * number_from("VANTORIX_MINUTES", 3);
    fuzz_seed = number_from("VANTORIX_SEED", 1);
    chance.seed(static_cast<u32>(fuzz_seed));
    hd_settings.upscaler = 0;
    main_loop_active = true;
    throw_at_programs_end();
    fresh_machine();
    start_program();
    std::size_t shown = 0;
    for (int second = 0, still_since = 0; second < seconds && !HasFailure(); second++) {
        try {
            do_anything();
        } catch (program_has_ended) {
            start_program();
        }
        if (shown != std::exchange(shown, hash(frame_buffer, sizeof frame_buffer))) still_since = second;
        EXPECT_LT(second - still_since, patience) << "the game has stopped at " << second;
    }
    offered_calls = nullptr;
}
