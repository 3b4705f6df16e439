#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <iterator>

#include "runtime/machine/host.h"
#include "runtime/machine/log.h"
#include "runtime/machine/os9_tables.h"
#include "runtime/machine/save_stream.h"
#include "tests/disc/test_disc.h"
#include "tests/support/fresh_machine.h"
#include "tests/support/system_call.h"

static constexpr u32 write_mode = 2, buffer = 0xA000;

static int with_name(os9_code code, const std::string &name, u32 mode = 1) {
    cpu.a[0] = put_text(name + " and more");
    cpu.d[0] = mode;
    return system_call(code);
}

// The path's number; the test fails when there is none.
static u32 open(os9_code code, const std::string &name, u32 mode = 1) {
    EXPECT_EQ(with_name(code, name, mode), 0) << name;
    return cpu.d[0];
}

static int with_path(os9_code code, u32 path, u32 d1 = 0) {
    cpu.d[0] = path;
    cpu.d[1] = d1;
    cpu.a[0] = buffer;
    return system_call(code);
}

static int put(u32 path, const std::string &text, os9_code code = I_Write) {
    store_bytes(buffer, text.data(), static_cast<u32>(text.size()));
    return with_path(code, path, static_cast<u32>(text.size()));
}

static std::string get(u32 path, u32 count, os9_code code = I_Read) {
    if (const int error = with_path(code, path, count)) return "error " + std::to_string(error);
    std::string text(cpu.d[1], 0);
    load_bytes(text.data(), buffer, cpu.d[1]);
    return text;
}

static int status(u32 path, u32 code) { return with_path(I_GetStt, path, code); }

static std::string on_disk(const std::string &name) {
    std::ifstream file(saves_dir + "/" + name, std::ios::binary);
    return file ? std::string(std::istreambuf_iterator<char>(file), {}) : "no file";
}

TEST(NvramFiles, KeepWhatIsWritten) {
    fresh_machine();
    const u32 path = open(I_Create, "/NVR/Save1.dat", write_mode);
    EXPECT_EQ(load<char>(cpu.a[0]), ' ') << "A0 is behind the name";
    EXPECT_EQ(put(path, "AB\rCD", I_WritLn), 0);
    EXPECT_EQ(cpu.d[1], 3u);
    EXPECT_EQ(put(path, "CD\rEF"), 0);
    EXPECT_EQ(status(path, SS_EOF), os9_end_of_file);
    EXPECT_EQ(get(path, 1), "error 211");

    EXPECT_EQ(with_path(I_Seek, path, 1), 0);
    EXPECT_EQ(with_path(I_Seek, path, 0xFFFFFFFF), 0) << "a place before the file is ignored";
    EXPECT_EQ(get(path, 100, I_ReadLn), "B\r");
    EXPECT_EQ(status(path, SS_Pos), 0);
    EXPECT_EQ(cpu.d[2], 3u);
    EXPECT_EQ(get(path, 100), "CD\rEF");
    EXPECT_EQ(status(path, SS_Size), 0);
    EXPECT_EQ(cpu.d[2], 8u);
    EXPECT_EQ(with_path(I_Seek, path, 1), 0);
    EXPECT_EQ(put(path, "xx"), 0);
    EXPECT_EQ(with_path(I_Close, path), 0);
    EXPECT_EQ(with_path(I_Close, path), os9_bad_path);
    EXPECT_EQ(on_disk("nvr_save1.dat"), "AxxCD\rEF");

    const u32 again = open(I_Open, "/nvrsave1.dat");
    EXPECT_EQ(get(again, 100), "AxxCD\rEF");
    EXPECT_EQ(put(again, "!"), os9_write_failed) << "it was opened for reading";
    EXPECT_EQ(with_name(I_Delete, "/nvr/save1.dat"), 0);
    EXPECT_EQ(with_name(I_Delete, "/nvr/save1.dat"), 0) << "there is nothing left to delete";
    EXPECT_EQ(with_name(I_Open, "/nvr/save1.dat"), os9_path_not_found);
    EXPECT_EQ(get(again, 1), "error 211");
}

// Until then the old file stays: the program may be ended before the new one is whole.
TEST(NvramFiles, ComeToTheDiskWhenNobodyWritesThemAnyMore) {
    fresh_machine();
    put(open(I_Create, "/nvr/save"), "old");
    with_path(I_Close, cpu.d[0]);
    const u32 path = open(I_Create, "/nvr/save", write_mode), reader = open(I_Open, "/nvr/save");
    with_path(I_Dup, path);
    const u32 copy = cpu.d[0], other = open(I_Open, "/nvr/SAVE", write_mode);
    EXPECT_EQ(get(reader, 10), "error 211") << "the guest sees that it is empty now";
    put(path, "new");
    put(copy, "er");
    put(other, "N");
    EXPECT_EQ(get(reader, 10), "Newer");
    for (const u32 closed : {path, reader, other}) {
        EXPECT_EQ(with_path(I_Close, closed), 0);
        EXPECT_EQ(on_disk("nvr_save"), "old");
    }
    EXPECT_EQ(with_path(I_Close, copy), 0);
    EXPECT_EQ(on_disk("nvr_save"), "Newer");

#ifndef _WIN32 // where the program that ends has another folder
    put(open(I_Open, "/nvr/save", write_mode), "last");
    cpu.d[1] = 0;
    EXPECT_EXIT(system_call(F_Exit), testing::ExitedWithCode(0), "");
    EXPECT_EQ(on_disk("nvr_save"), "lastr") << "a program's end closes its files";
#endif
}

TEST(NvramFiles, HaveNamesThatMeanTheSameOnEveryHost) {
    fresh_machine();
    for (const char *name : {"../x", "a/b", "/x", "a\\b", "c:x", "..", ".", "save.", "a..b", "sav~1.dat", "a*", "a?",
                             "a|b", "\"a\"", "<a>", "sav\xE9", "a\tb", "a\x7F"})
        for (const os9_code code : {I_Create, I_Open, I_Delete})
            EXPECT_EQ(with_name(code, std::string("/nvr/") + name, write_mode), os9_path_not_found) << name;
    EXPECT_EQ(with_name(I_Delete, "/cd/save"), os9_path_not_found);
    int files = 0;
    for (const auto &file : std::filesystem::directory_iterator(saves_dir)) files += file.exists();
    EXPECT_EQ(files, 1) << "nvr_csd";

    for (const char *name : {"con", "nul.txt", "a-b_c$1!.x"})
        EXPECT_EQ(put(open(I_Create, std::string("/nvr/") + name), name), 0);
    os9_close_paths_of(1);
    EXPECT_EQ(on_disk("nvr_con"), "con");
    EXPECT_EQ(on_disk("nvr_nul.txt"), "nul.txt");
}

TEST(NvramFiles, TellTheGuestWhenTheyCannotBeKept) {
    fresh_machine();
    std::filesystem::create_directories(saves_dir + "/nvr_stuck/inside");
    EXPECT_EQ(with_name(I_Delete, "/nvr/stuck"), os9_write_failed);
    EXPECT_EQ(with_path(I_Close, open(I_Create, "/nvr/stuck")), os9_write_failed);
    const u32 path = open(I_Create, "/nvr/save");
    EXPECT_EQ(with_path(I_Seek, path, 0x7FFFFFFF), 0);
    EXPECT_EQ(put(path, "x"), os9_write_failed) << "no memory holds such a file";
    saves_dir += "/gone";
    EXPECT_EQ(with_path(I_Close, path), os9_write_failed);
    EXPECT_EQ(with_name(I_Open, "/nvr/save"), os9_path_not_found);
}

TEST(NvramFiles, FillTheNvram) {
    fresh_machine();
    const u32 file = open(I_Open, "/nvr/csd"), device = open(I_Open, "/nvr/");
    const auto free_bytes = [&] { return status(device, SS_Free), cpu.d[2]; };
    std::ofstream(saves_dir + "/nvr_a~new") << "what an ended program has left";
    EXPECT_EQ(free_bytes(), 8192u) << "the console's own file does not count";
    put(open(I_Create, "/nvr/a"), std::string(100, 'a'));
    put(open(I_Create, "/nvr/b"), std::string(200, 'b'));
    EXPECT_EQ(free_bytes(), 7764u);
    put(open(I_Create, "/nvr/c"), std::string(9000, 'c'));
    EXPECT_EQ(free_bytes(), 0u);
    EXPECT_EQ(get(file, 1), "0");
    EXPECT_EQ(get(device, 1), "error 211");
    EXPECT_EQ(put(device, "lost"), 0);
    EXPECT_EQ(status(device, SS_Size), os9_unknown_service);
}

TEST(NvramFiles, DescribeTheConsole) {
    fresh_machine();
    const u32 path = open(I_Open, "/nvr/csd");
    EXPECT_EQ(get(path, 1000).size(), 128u);
    with_path(I_Seek, path, 0);
    EXPECT_EQ(get(path, 1000, I_ReadLn), "0::RV=\"1.1\":\r");
    EXPECT_EQ(get(path, 1000, I_ReadLn), "1:/cd:SP#27:\r");

    saves_dir += "/gone";
    os9_init();
    EXPECT_EQ(get(open(I_Open, "/nvr/csd"), 1000).size(), 128u) << "the game can be played where nothing is kept";
}

// What is undone again must not have happened.
TEST(NvramFiles, WaitWhileTheMachineRunsAhead) {
    fresh_machine();
    const u32 path = open(I_Create, "/nvr/save");
    const auto waits = [](int error) { return error == 0 && cpu.pc == call_address && cpu.cpu_yield_flag; };
    runahead_shadow = true;
    EXPECT_TRUE(waits(put(path, "x")));
    EXPECT_TRUE(waits(with_name(I_Create, "/NVRsave")));
    EXPECT_TRUE(waits(with_name(I_Delete, "/nvr/save")));
    runahead_shadow = false;
    EXPECT_EQ(put(path, "x"), 0);
    EXPECT_EQ(cpu.pc, behind_call);

    save_stream real_field;
    os9_state_io(real_field);
    runahead_shadow = true;
    EXPECT_EQ(with_path(I_Close, path), 0);
    EXPECT_EQ(on_disk("nvr_save"), "no file");
    EXPECT_EQ(get(open(I_Open, "/nvr/save"), 10), "x");
    runahead_shadow = false;
    real_field.reading = true;
    os9_state_io(real_field);
    EXPECT_EQ(with_path(I_Close, path), 0);
    EXPECT_EQ(on_disk("nvr_save"), "x");
}

static void insert_disc() {
    test_disc disc;
    disc.add_file("story.txt", {'O', 'n', 'c', 'e', '\r', 'u', 'p', 'o', 'n'});
    disc.write(saves_dir + "/disc.bin");
    ASSERT_EQ(disc_open(saves_dir + "/disc.bin"), 0);
}

TEST(Paths, AreSharedByTheirCopies) {
    fresh_machine();
    insert_disc();
    put(open(I_Create, "/nvr/story"), "Once upon");
    for (const char *name : {"/cd/Story.txt", "story.txt", "/nvr/story"}) {
        const u32 path = open(I_Open, name), other = open(I_Open, name);
        EXPECT_EQ(with_path(I_Dup, path), 0);
        const u32 copy = cpu.d[0];
        EXPECT_EQ(get(path, 2), "On");
        EXPECT_EQ(get(copy, 2), "ce") << "it goes on where the other stopped";
        EXPECT_EQ(get(other, 2), "On") << "opened for itself";
        EXPECT_EQ(with_path(I_Close, path), 0);
        EXPECT_EQ(status(copy, SS_Pos), 0);
        EXPECT_EQ(cpu.d[2], 4u);
        EXPECT_EQ(status(copy, SS_EOF), 0);
        EXPECT_EQ(get(copy, 100).substr(1), "upon");
        EXPECT_EQ(status(copy, SS_EOF), os9_end_of_file);
        with_path(I_Close, copy);
        with_path(I_Close, other);
    }
    EXPECT_EQ(with_path(I_Dup, 20), os9_bad_path);
    for (int i = 0; i < 40; i++) { // no slot of the disc's files is lost
        const u32 path = open(I_Open, "story.txt");
        with_path(I_Dup, path);
        with_path(I_Close, cpu.d[0]);
        with_path(I_Close, path);
    }
}

TEST(Paths, LeadToDevices) {
    fresh_machine();
    insert_disc();
    const u32 null_device = open(I_Open, "/term");
    std::memset(ram_at(buffer), 1, 200);
    EXPECT_EQ(status(null_device, SS_Opt), 0);
    EXPECT_EQ(load(buffer + 124), 0u);
    EXPECT_EQ(load<u8>(buffer + 128), 1);
    EXPECT_EQ(status(null_device, SS_Ready), os9_not_ready);
    EXPECT_EQ(status(null_device, 99), os9_unknown_service);
    EXPECT_EQ(put(null_device, "lost"), 0);
    EXPECT_EQ(cpu.d[1], 4u);
    EXPECT_EQ(get(null_device, 1), "error 211");

    EXPECT_EQ(with_name(I_Open, "/foo"), os9_path_not_found);
    EXPECT_EQ(with_name(I_Open, "foo"), os9_path_not_found);
    EXPECT_EQ(with_name(I_Open, "/cd/foo"), os9_path_not_found);
    for (const u32 closed : {4u, 31u, 32u, 0xFFFFu}) {
        for (const os9_code code : {I_Read, I_Write, I_Close, I_GetStt, I_SetStt, I_Dup})
            EXPECT_EQ(with_path(code, closed), os9_bad_path);
        EXPECT_EQ(with_path(I_Seek, closed), closed < 32 ? 0 : os9_bad_path);
    }
    for (const char *name : {"/vid", "/dev/vid1", "/cdikeys", "/ptr", "/ap", "/cd", "/CD/", "/kb"}) open(I_Open, name);
    while (cpu.d[0] < 31) open(I_Open, "/nil");
    EXPECT_EQ(with_name(I_Open, "/nil"), os9_path_table_full);
}

TEST(Paths, WriteTheConsoleToTheLog) {
    fresh_machine();
    testing::internal::CaptureStderr();
    EXPECT_EQ(put(1, "Hello\rthere", I_WritLn), 0);
    EXPECT_EQ(cpu.d[1], 6u);
    EXPECT_EQ(put(2, std::string(600, 'x')), 0);
    EXPECT_EQ(cpu.d[1], 511u);
    EXPECT_EQ(with_path(I_Close, 1), 0);
    EXPECT_EQ(put(1, "still open"), 0);
    EXPECT_EQ(testing::internal::GetCapturedStderr(),
              "[console] Hello\n\n[console] " + std::string(511, 'x') + "\n[console] still open\n");
}
