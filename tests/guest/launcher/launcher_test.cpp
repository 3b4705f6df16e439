// The launcher with a game of stand-ins: they are interpreted and call for all that it can do (tests/disc/cdi_space.s).
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "guest/launcher/launcher.h"
#include "guest/library/system_calls.h"
#include "runtime/drivers/video_state.h"
#include "runtime/machine/host.h"
#include "runtime/machine/log.h"
#include "runtime/machine/os9.h"
#include "tests/support/fresh_machine.h"
#include "tests/support/guest_run.h"
#include "tests/support/played_program.h"
#include "tests/disc/test_disc.h"

TEST(Launcher, RunsTheGamesProgramsInTurn) {
    fresh_machine();
    const std::string image = saves_dir + "/disc.bin", folder = saves_dir + "/home";
    test_disc("game_launcher").write(image);
    std::filesystem::create_directories(folder + "/saves/nvr_game6"); // so that no file of this name can be written

    const played_program game = play(folder, image);
    EXPECT_EQ(game.status, 0);
    EXPECT_EQ(game.console, R"(cdi_space 1
energy 0
cdi_space 1
energy 0
cdi_tribes 4
cdi_space 3
energy 111
cdi_space 11
energy 111
cdi_space 7
energy 200
cdi_space 8
energy 200
cdi_space 11
energy 200
cdi_space 20
energy 300
cdi_space 21
energy 300
cdi_space 10
energy 300
write another file 0
write another file 0
cdi_space 7
energy 300
cdi_space 10
energy 300
cdi_tribes 5
cdi_space 3
energy 311
cdi_tribes 255
cdi_space 3
energy 322
)");

    const played_program interpreted = play(folder, "--interp " + image);
    EXPECT_EQ(interpreted.status, 0);
    EXPECT_EQ(interpreted.console, R"(the launcher is interpreted
there is no game
)");
}

TEST(Launcher, GoesOnWhereverItIsInterrupted) {
    const guest_run game = run_guest(launcher_main.address, [] {
        fresh_machine_with("game_launcher");
        skip_render = true;
        std::filesystem::create_directory(saves_dir + "/nvr_game6");
    });
    EXPECT_GT(game.interruptions, 10000);
}

// A launcher made by hand has texts and tables, and no library.
TEST(Launcher, StartsProgramsOnItsOwn) {
    const guest_run run = run_guest(run_program.address, [] {
        fresh_machine_with("game_launcher");
        constexpr u32 library_code = launcher + 0x31FC, its_end = launcher + 0x4DE4;
        std::memset(ram_at(library_code), 0, its_end - library_code);
        load_module(put_text(scratch, "program_c_params"), 0, any_memory);
        cpu.d[0] = pointer<text>(launcher_animation).address;
    });
    EXPECT_EQ(run.cpu.d[0], 2u) << "the process that has ended";
    EXPECT_EQ(os9_module_end(bumper), 0u) << "it knew its name";
}

TEST(Launcher, FitsThePictureToTheTelevision) {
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
        fresh_machine_with("game_launcher");
        std::ofstream(saves_dir + "/nvr_csd", std::ios::binary) << player.configuration;
        open_video(&launcher_video_name);
        open_pointer(&launcher_pointer_name);
        open_audio(&launcher_audio_name);
        EXPECT_EQ(launcher_width, player.width);
        EXPECT_EQ(launcher_height, player.height);
        EXPECT_EQ(launcher_pal, player.pal);
        EXPECT_EQ(launcher_pointer_kind, player.pointer_kind);
        EXPECT_EQ(read_text(launcher_video_name), "/vid");
        EXPECT_EQ(launcher_audio_path == -1, !launcher_audio_name);
    }
}

// In PAL each plane has 20 more rows above the others, and the last row repeats itself.
TEST(Launcher, ShowsBothPlanes) {
    for (const bool pal : {false, true}) {
        const guest_run run = run_guest(show_displays.address, [=] {
            test_disc disc("game_launcher");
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
        EXPECT_EQ(row(launcher_extra_table_b, 19)[7], dc_link(launcher_line_table_b, 0));
        EXPECT_EQ(row(launcher_line_table_b, 240)[7], dc_link(launcher_line_table_b, 240));
        EXPECT_EQ(row(launcher_line_table_a, 240)[1], 0xD0000000);
    }
}

TEST(Launcher, LeavesNothingOpenWhenItIsStopped) {
    for (const int signal : {2, 3, 4}) {
        const guest_run run = run_guest(launcher_signal.address, [=] {
            fresh_machine_with("game_launcher");
            open_video(&launcher_video_name);
            create_displays();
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
        fresh_machine_with("game_launcher");
        u32 block = 0;
        for (u32 size = os9_pool_end - os9_pool_start; !block; size -= 16) block = os9_mem_alloc(size);
        os9_mem_free(block, memory);
    });
    EXPECT_EQ(os9_module_end(tribes), 0u);
    EXPECT_EQ(os9_module_end(bumper), 0u);
    EXPECT_NE(os9_mem_alloc(memory - names), 0u);
}
