/*
 * Checks what reaches the log file: ordinary messages, and the report that a fatal error leaves
 * before the program exits. The report is made in a child process and read here afterwards,
 * together with the dump of guest memory, so both processes have to use the same folder.
 */
#include "runtime/machine/log.h"

#include <gtest/gtest.h>

#include <filesystem>

#include "frontend/platform/platform.h"
#include "runtime/machine/cpu.h"
#include "runtime/machine/dispatch.h"
#include "runtime/machine/files.h"
#include "runtime/machine/host.h"
#include "tests/support/fresh_machine.h"

TEST(Log, KeepsWhatMayBeSaid) {
    fresh_machine();
    log_open();
    log_message(1, "%s", std::string(2000, 'x').c_str());
    // From here on messages of level 1 are dropped, while level 0 still gets through.
    runahead_shadow = true;
    log_message(1, "never happened");
    log_message(0, "the end");
    EXPECT_EQ(host_read_text(saves_dir + "/recomp.log"), std::string(1023, 'x') + "\nthe end\n");
}

TEST(Log, ReportsWhatEndsTheProgram) {
    // In this style the child runs the test again from its start, so it sets up the same registers
    // and memory.
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    fresh_machine();
    // The program that dies is another one: this data folder is for both.
    saves_dir = platform_program_path() + ".fatal_report";
    host_create_folder(saves_dir);

    for (u32 i = 0; i < 8; i++) cpu.d[i] = i, cpu.a[i] = 0xA0 + i;
    cpu.pc = 0xC1234;
    cpu.a[7] = 0x200001;
    store(0x200001 + 4, 0xC2000);
    // The end of the translated code is exclusive, so this value is not listed.
    store(0x200001 + 8, translated_end);
    // The last of the 64 long words looked at, at offset 0xfc.
    store(0x200001 + 63 * 4, 0xC3001);
    store(0x200001 + 64 * 4, 0xC4000); // too far down
    EXPECT_EXIT(
        {
            log_open();
            log_fatal("%s of %d", "end", 7);
        },
        testing::ExitedWithCode(1), "FATAL: end of 7");

    EXPECT_EQ(host_read_text(saves_dir + "/recomp.log"),
              "FATAL: end of 7\n"
              "  pc=0c1234 d=00000000 00000001 00000002 00000003 00000004 00000005 00000006 00000007\n"
              "  a=000000a0 000000a1 000000a2 000000a3 000000a4 000000a5 000000a6 00200001\n"
              "  stack+004: 0c2000 (" +
                  std::string(disp_symbol_for(0xC2000)) +
                  ")\n"
                  "  stack+0fc: 0c3001 (" +
                  disp_symbol_for(0xC3001) + ")\n");
    // One byte more than expected, so that a dump that is too long is noticed.
    std::vector<u8> dump(guest_ram_size + 1);
    std::FILE *file = host_open_file(saves_dir + "/ramdump.bin", "rb");
    ASSERT_NE(file, nullptr);
    EXPECT_EQ(std::fread(dump.data(), 1, dump.size(), file), guest_ram_size);
    std::fclose(file);
    EXPECT_EQ(std::memcmp(dump.data(), guest_ram, guest_ram_size), 0);
    std::filesystem::remove_all(saves_dir);
}
