/*
 * Checks how the command line is read and how the program ends with good and bad discs.
 * read_options writes numbers into global settings and returns the disc's path; main_program runs
 * in child processes, where its exit code and its message are compared. Since the options are
 * global, the first test puts them back.
 */
#include "frontend/program.h"

#include <gtest/gtest.h>

#include <filesystem>

#include "frontend/input.h"
#include "frontend/main_loop.h"
#include "frontend/settings.h"
#include "runtime/machine/disc.h"
#include "runtime/machine/dispatch.h"
#include "runtime/machine/files.h"
#include "runtime/machine/host.h"
#include "runtime/machine/log.h"
#include "tests/disc/test_disc.h"
#include "tests/support/fresh_machine.h"

TEST(Options, TakeTheirValuesAndLeaveTheDisc) {
    // Of several paths the last one counts. Numbers are read as far as they go, so -7x is -7 and
    // the word much is 0.
    EXPECT_EQ(read_options({"--trace3", "first.bin", "--frames", "12", "--portable", "--fuzz", "-7x", "second.bin"}),
              "second.bin");
    EXPECT_EQ(log_level, 3);
    EXPECT_EQ(frames_limit, 12);
    EXPECT_EQ(fuzz_seed, -7);
    EXPECT_EQ(read_options({"--aspect", "6", "--filter", "-1", "--dump", "much"}), "");
    // Settings wrap round among four values: 6 becomes 2, and -1 becomes 3.
    EXPECT_EQ(host_settings.aspect, 2);
    EXPECT_EQ(host_settings.filter, 3);
    EXPECT_EQ(dump_every, 0);
    log_level = 1, frames_limit = 0, fuzz_seed = 0;
    host_settings = {};
}

TEST(Options, WithoutTheirValuesAreIgnoredOrTheDisc) {
    // An option at the end has no value to take. Alone it is returned as the disc, but it does not
    // replace a disc named before it. Capitals matter too.
    EXPECT_EQ(read_options({"--frames"}), "--frames");
    EXPECT_EQ(read_options({"disc.bin", "--aspect"}), "disc.bin");
    EXPECT_EQ(read_options({"--Interp"}), "--Interp");
}

TEST(Program, StartsFromADiscOrSaysWhyItCannot) {
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    fresh_machine();
    const std::string game = saves_dir + "/game.bin", other = saves_dir + "/other.bin", cut = saves_dir + "/cut.bin";
    test_disc("hello").write(game);
    test_disc("hello").write(cut);
    std::filesystem::resize_file(cut, 20 * disc_raw_sector_size); // the directory, but no file
    test_disc().write(other);

    const auto start = [](const std::string &disc) { main_program({"--headless", disc}); };
    EXPECT_EXIT(start(game), testing::ExitedWithCode(0), "Hello from the disc");
    EXPECT_EXIT(start(other), testing::ExitedWithCode(1), "program module 'cdi_launcher' not found on the disc");
    EXPECT_EXIT(start(cut), testing::ExitedWithCode(1),
                "program module 'cdi_launcher' not found on the disc.*\n\n.*/cut.bin ends before the disc's files do");
    // The cue sheet exists but names a file that does not, so both cases must complain about
    // lost.bin.
    host_write_file(saves_dir + "/lost.cue", "FILE \"lost.bin\" BINARY");
    for (const char *name : {"/lost.bin", "/lost.cue"})
        EXPECT_EXIT(start(saves_dir + name), testing::ExitedWithCode(1),
                    "as an argument.\n\n.*/lost.bin\nThere is no such file");
}
