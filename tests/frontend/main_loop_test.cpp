/*
 * Runs the main loop to its end in a child process and looks at the files it leaves, then checks
 * the pacing of turns with made-up times. host_pace remembers when the next turn is due, so its
 * calls build on each other and their order matters.
 */
#include "frontend/main_loop.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>

#include "runtime/machine/files.h"
#include "runtime/machine/log.h"
#include "tests/support/fresh_machine.h"

TEST(MainLoop, EndsAfterAsManyPicturesAndDumpsWhatWasAskedFor) {
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    fresh_machine_with("mixed_work");
    saves_dir = "main_loop"; // the program that ends is another one, with a data folder of its own
    host_create_folder(saves_dir);
    const auto run = [] {
        // putenv keeps the pointer it is given, so the text must be writable and must outlive the
        // call.
        static char asked_for[] = "VX_DUMP_RANGE=2-3";
        putenv(asked_for);
        dump_every = 5;
        frames_limit = 10;
        host_main_loop();
    };
    EXPECT_EXIT(run(), testing::ExitedWithCode(0), "reached 10 fields, exiting");
    std::string pictures;
    for (const std::string &name : host_list_files(saves_dir))
        if (name.ends_with(".bmp")) pictures += name.substr(6, 6) + " ";
    // 2 and 3 come from the range, 5 and 10 from dump_every.
    EXPECT_EQ(pictures, "000002 000003 000005 000010 ");
    EXPECT_EQ(host_file_size(saves_dir + "/ramdump.bin"), 1 << 24);
    EXPECT_GT(host_file_size(saves_dir + "/video_state.txt"), 0);
    std::filesystem::remove_all(saves_dir);
}

TEST(MainLoop, KeepsItsPaceAndCatchesUpWithShortStalls) {
    constexpr double start = 100, turn = 1.0 / 60;
    EXPECT_DOUBLE_EQ(host_pace(start), start + turn);
    EXPECT_DOUBLE_EQ(host_pace(start + turn + 0.003), start + 2 * turn); // a late picture delays none of the next
    // 0.2 seconds late, the schedule stays and the turns due are made up for. At 0.3 it starts
    // anew from the present.
    const double late = start + 2 * turn + 0.2;
    EXPECT_DOUBLE_EQ(host_pace(late), start + 3 * turn);
    EXPECT_DOUBLE_EQ(host_pace(late), start + 4 * turn);
    const double much_later = start + 4 * turn + 0.3;
    EXPECT_DOUBLE_EQ(host_pace(much_later), much_later + turn);
}
