// The launcher with a game of stand-ins: they are interpreted and call for all that it can do (tests/disc/cdi_space.s).
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "guest/launcher/launcher.h"
#include "runtime/drivers/video_state.h"
#include "runtime/machine/host.h"
#include "runtime/machine/log.h"
#include "tests/support/fresh_machine.h"
#include "tests/support/guest_run.h"
#include "tests/support/played_program.h"
#include "tests/support/test_disc.h"

TEST(Launcher, RunsTheGamesProgramsInTurn) {
    fresh_machine();
    const std::string image = saves_dir + "/disc.bin", folder = saves_dir + "/home";
    test_disc("game_launcher").write(image);
    std::filesystem::create_directories(folder + "/saves/nvr_game6"); // so that no file of this name can be written

    // The console is compared as a whole, so the order and number of the programs count as well as
    // what they find. `cdi_nvrui` runs twice for 884 bytes: with 471 free the next program finds
    // 10, with 6635 it finds 7.
    const played_program game = play(folder, image);
    EXPECT_EQ(game.status, 0);
    EXPECT_EQ(game.console, R"(cdi_bumperanim 0
/vid 480
in PAL 0
cdi_space 1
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
cdi_nvrui 0
Test adventure 1
needed 884
free 471
cdi_space 10
energy 300
cdi_nvrui 0
Test adventure 1
needed 884
free 6635
cdi_space 7
energy 300
cdi_tribes 5
cdi_space 3
energy 311
)");

    // Folder and disc are the same, but now the launcher itself is interpreted. It finds no game,
    // yet must end with status 0.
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
    // The play must also have been interrupted often, or reaching its end would show little.
    EXPECT_GT(game.interruptions, 10000);
}
