/*
 * Runs the launcher on a small test disc and checks what it hands over, sets up and leaves behind.
 * In the first test `take_turn` replaces the programs and walks through `turns`: it compares the
 * shared block with the table, writes the next request there, and the launcher answers it before
 * the next turn. The other tests prepare a fresh machine, open the devices before displays are
 * created, and then look at the launcher's variables, the video tables, the loaded modules and the
 * free memory.
 */
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "frontend/main_loop.h"
#include "guest/launcher/launcher.h"
#include "guest/library/system_calls.h"
#include "runtime/drivers/video_state.h"
#include "runtime/machine/host.h"
#include "runtime/machine/log.h"
#include "runtime/machine/os9.h"
#include "tests/disc/game.h"
#include "tests/support/fresh_machine.h"
#include "tests/support/guest_run.h"

// ---- what the programs ask for

// In place of the flight and the main game: each finds the game as the launcher hands it over, and leaves it with a request.
enum { nothing = -1, go_on = 5, save_slot = 7, load_slot = 8, save_file = 20, load_file = 21 };
// `found` and `energy_found` are what the launcher must hand over, the last three fields what the
// program leaves for it. The energy shows where a record came from: one turn saves slot 5 with
// 200, the next asks for that slot but leaves 1, and the one after must find 200 again.
constexpr struct turn {
    const char *program;
    i32 found, energy_found;
    i32 request, slot, energy;
} turns[] = {
    {"cdi_space",  restart,     0,   restart,   0, 0  },
    {"cdi_space",  restart,     0,   new_game,  0, 100},
    {"cdi_tribes", new_game,    100, lost_life, 0, 111},
    {"cdi_space",  lost_life,   111, load_slot, 5, 111}, // where there is nothing yet
    {"cdi_space",  load_failed, 111, save_slot, 5, 200},
    {"cdi_space",  save_slot,   200, load_slot, 5, 1  },
    {"cdi_space",  load_slot,   200, load_file, 2, 200}, // nothing either
    {"cdi_space",  load_failed, 200, save_file, 2, 300},
    {"cdi_space",  save_file,   300, load_file, 2, 1  },
    {"cdi_space",  load_file,   300, save_file, 6, 300}, // a file that cannot be written
    {"cdi_space",  save_failed, 300, go_on,     0, 300},
    {"cdi_tribes", go_on,       300, flew_away, 0, 311},
    {"cdi_space",  flew_away,   311, nothing,   0, 311}, // then the main game is next
    {"cdi_tribes", nothing,     311, flew_away, 0, 322},
    {"cdi_space",  flew_away,   322, finish,    0, 322},
};
static const turn *next_turn;

static void take_turn(pointer<text> program) {
    ASSERT_LT(next_turn, std::end(turns));
    const turn &now = *next_turn;
    // `now` is bound before this line moves `next_turn` on, so the checks below still see the turn
    // being played.
    SCOPED_TRACE("turn " + std::to_string(next_turn++ - turns));
    EXPECT_EQ(read_text(program[0]), now.program);
    EXPECT_EQ(shared_block->handover_state, now.found);
    EXPECT_EQ(shared_block->record.energy, now.energy_found);
    shared_block->handover_state = static_cast<i8>(now.request);
    // The slot lies above three other bits: slot 5 becomes 0x28.
    shared_block->save_slot_byte = static_cast<u8>(now.slot << 3);
    shared_block->record.energy = now.energy;
}

TEST(Launcher, DoesWhatTheGamesProgramsAskFor) {
    stand_in<take_turn>(run_program);
    run_guest(launcher_main.address, [] {
        fresh_machine_with(game_programs());
        skip_render = true;
        // A directory of this name stops game file 6 from being written, which the turn that
        // expects `save_failed` relies on.
        std::filesystem::create_directory(saves_dir + "/nvr_game6");
        next_turn = turns;
    });
    EXPECT_EQ(next_turn, std::end(turns));
}

// ---- start and end

TEST(Launcher, FitsThePictureToTheTelevision) {
    // 525 lines give 240 rows, 625 give 280 and PAL. `TV:` widens the picture to 384 even when it
    // stands with another device, as in the third player. That player has no `CL=` either and gets
    // pointer kind 1, like `r`.
    const struct {
        const char *configuration;
        i32 width, height;
        u8 pal, pointer_kind;
    } players[] = {
        {"3:/vid:LI=\"525\":\r5:/ptr:CL=\"r\":\r",     360, 240, 0, 1},
        {"3:/vid:LI=\"525\":TV:\r5:/ptr:CL=\"m\":\r",  384, 240, 0, 0},
        {"2:/ap:TV:\r3:/vid:LI=\"625\":\r5:/ptr:X:\r", 384, 280, 1, 1},
    };
    for (const auto &player : players) {
        SCOPED_TRACE(player.configuration);
        fresh_machine_with(game_programs());
        std::ofstream(saves_dir + "/nvr_csd", std::ios::binary) << player.configuration;
        open_video(&launcher_video_name);
        open_pointer(&launcher_pointer_name);
        open_audio(&launcher_audio_name);
        EXPECT_EQ(launcher_width, player.width);
        EXPECT_EQ(launcher_height, player.height);
        EXPECT_EQ(launcher_pal, player.pal);
        EXPECT_EQ(launcher_pointer_kind, player.pointer_kind);
        EXPECT_EQ(read_text(launcher_video_name), "/vid");
        // A path is open exactly when a name was found. This holds for players with and without
        // such a device.
        EXPECT_EQ(launcher_audio_path == -1, !launcher_audio_name);
    }
}

// In PAL each plane has 20 more rows above the others, and the last row repeats itself.
TEST(Launcher, ShowsBothPlanes) {
    for (const bool pal : {false, true}) {
        const guest_run run = run_guest(show_displays.address, [=] {
            test_disc disc = game_programs();
            if (!pal) disc.files.resize(1); // no animation
            fresh_machine_with(disc);
            open_video(&launcher_video_name);
            launcher_pal = pal;
            create_displays();
        });
        const auto row = [](i32 table, int number) { return &video_lct[table].entries[number * lct_columns]; };
        const fct &b = video_fct[launcher_field_table_b];
        EXPECT_TRUE(std::all_of(&b.entries[5], &b.entries[11], [](u32 word) { return word == no_operation; }));
        EXPECT_EQ(video.exec_fct[0], launcher_field_table_a);
        EXPECT_EQ(video.exec_fct[1], launcher_field_table_b);
        if (!pal) {
            EXPECT_EQ(b.linked_lct, launcher_line_table_b);
            EXPECT_EQ(launcher_extra_table_b, 0);
            continue;
        }
        EXPECT_EQ(b.linked_lct, launcher_extra_table_b);
        EXPECT_EQ(video_lct[launcher_extra_table_b].rows, 20);
        // The extra table has rows 0 to 19, so its last row must lead on to row 0 of the plane's
        // own table.
        EXPECT_EQ(row(launcher_extra_table_b, 19)[7], dc_link(launcher_line_table_b, 0));
        EXPECT_EQ(row(launcher_line_table_b, 240)[7], dc_link(launcher_line_table_b, 240));
        EXPECT_EQ(row(launcher_line_table_a, 240)[1], 0xD0000000);
    }
}

TEST(Launcher, LeavesNothingOpenWhenItIsStopped) {
    for (const int signal : {2, 3, 4}) {
        const guest_run run = run_guest(launcher_signal.address, [=] {
            fresh_machine_with(game_programs());
            open_video(&launcher_video_name);
            create_displays();
            // The program is loaded twice, yet one signal of 2 or 3 must be enough to remove it.
            load_module(launcher_space[0], 0, plane_a_memory);
            load_module(launcher_space[0], 0, plane_a_memory);
            cpu.d[0] = signal;
        });
        const bool stopped = signal != 4;
        EXPECT_EQ(os9_module_end(space) == 0, stopped);
        EXPECT_EQ(video_fct[launcher_field_table_a].in_use == 0, stopped);
    }
}

TEST(Launcher, EndsWhenThereIsNoMemory) {
    constexpr u32 memory = 704, names = 3 * 16; // too little for the animation's pictures and for the shared block
    run_guest(launcher_main.address, [] {
        fresh_machine_with(game_programs());
        u32 block = 0;
        // The first size that succeeds is the largest free block, to within 16 bytes. Giving back
        // only its first 704 bytes leaves the launcher that much to work with.
        for (u32 size = os9_pool_end - os9_pool_start; !block; size -= 16) block = os9_mem_alloc(size);
        os9_mem_free(block, memory);
    });
    EXPECT_EQ(os9_module_end(tribes), 0u);
    EXPECT_EQ(os9_module_end(bumper), 0u);
    // Up to 48 bytes may stay taken. A free block of 656 shows that the launcher gave back the
    // rest.
    EXPECT_NE(os9_mem_alloc(memory - names), 0u);
}

TEST(Launcher, SaysWhichProgramADamagedDiscLacks) {
    const auto play = [] {
        test_disc disc = game_programs();
        disc.files.resize(1); // the launcher's own
        fresh_machine_with(disc);
        main_loop_active = true;
        // The loop has no end of its own: `EXPECT_EXIT` runs it in a child process, which the
        // error message must end with status 1.
        for (;;) host_run_field();
    };
    EXPECT_EXIT(play(), testing::ExitedWithCode(1), "program module 'cdi_space' cannot be started from the disc");
}
