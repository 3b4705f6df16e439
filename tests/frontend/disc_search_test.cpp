/*
 * Checks how a disc image is found and how the program's settings are kept. Both groups of tests
 * share one fixture, which makes a folder four levels deep, takes it as the program's folder and
 * also works in it. They meet in the "rom" setting, which the search reads before it looks around.
 * Results are compared as paths, so their exact form, such as a leading "./", is part of what is
 * checked.
 */
#include "frontend/disc_search.h"

#include <gtest/gtest.h>

#include <filesystem>

#include "frontend/program.h"
#include "frontend/program_settings.h"
#include "runtime/machine/files.h"
#include "runtime/machine/log.h"
#include "runtime/machine/text.h"
#include "tests/disc/test_disc.h"
#include "tests/support/fresh_machine.h"

namespace {

// An empty name asks for a search. Slashes are made alike so that the same text is expected on
// every platform.
std::string found() { return std::filesystem::path(disc_find_image("")).generic_string(); }

struct ProgramFolder : testing::Test {
    std::string top;

    void SetUp() override {
        fresh_machine();
        top = saves_dir;
        exe_dir = top + "/1/2/3/4";
        host_create_folder(exe_dir);
        // The current folder belongs to the whole process, so TearDown() has to put it back for
        // the tests that follow.
        before = std::filesystem::current_path();
        std::filesystem::current_path(exe_dir);
    }
    void TearDown() override { std::filesystem::current_path(before); }

  private:
    std::filesystem::path before;
};

} // namespace

using DiscSearch = ProgramFolder;
using ProgramSettings = ProgramFolder;

TEST_F(DiscSearch, FollowsCueSheets) {
    test_disc().write(top + "/game.bin");
    // The first line that starts with FILE in capitals and has a quoted name decides, even if that
    // image does not exist. A byte order mark before it is allowed, a space is not.
    const struct {
        const char *sheet;
        bool found;
    } sheets[] = {
        {"REM FILE \"other.bin\"\r\nFILE game.bin BINARY\nFILE \"game.bin\" BINARY\nFILE \"other.bin\"\n", true },
        {" FILE \"game.bin\" BINARY\n",                                                                    false},
        {"file \"game.bin\" BINARY\n",                                                                     false},
        {"FILE \"other.bin\" BINARY\nFILE \"game.bin\" BINARY\n",                                          false},
        {"\357\273\277FILE \"game.bin\" BINARY\n",                                                         true },
        {"FILE \"in another code page: \xFC.bin\" BINARY\n",                                               false},
    };
    for (const auto &[sheet, found] : sheets) {
        host_write_file(top + "/game.CUE", sheet);
        EXPECT_EQ(disc_find_image(top + "/game.CUE"), found ? top + "/game.bin" : "") << sheet;
    }
    // A sheet named without a folder gives an image without one, and its last line needs no line
    // end.
    host_write_file("game.cue", "FILE \"beside.bin\" BINARY");
    test_disc().write("beside.bin");
    EXPECT_EQ(disc_find_image("game.cue"), "beside.bin");
}

#ifdef _WIN32
TEST_F(DiscSearch, ReadsCueSheetsInTheCodePageOfTheirWindows) {
    // The byte 0xFC stands for different letters in different code pages, so the expected name is
    // worked out with the one in use here.
    const std::string folder = top + "/größer", image = folder + "/" + to_utf8(to_wide("\xFC")) + ".bin";
    host_create_folder(folder);
    test_disc().write("game.bin");
    ASSERT_TRUE(host_replace_file("game.bin", image));
    host_write_file(folder + "/game.cue", "FILE \"\xFC.bin\" BINARY");
    EXPECT_EQ(disc_find_image(folder + "/game.cue"), image);
}
#endif

TEST_F(DiscSearch, LooksUpToFourFoldersAbove) {
    host_create_folder(top + "/rom");
    // Has the right ending and a name before b.BIN, but must be passed over for its content.
    host_write_file(top + "/rom/a.bin", "no disc");
    test_disc().write(top + "/rom/b.BIN");
    EXPECT_EQ(found(), "./../../../../rom/b.BIN");
    // A name that was asked for and is missing gives nothing, although a search would find b.BIN.
    EXPECT_EQ(disc_find_image("named.bin"), "");
    // One level deeper the folder lies five above and is out of reach.
    exe_dir += "/5";
    host_create_folder(exe_dir);
    std::filesystem::current_path(exe_dir);
    EXPECT_EQ(found(), "");
}

TEST_F(DiscSearch, RemembersTheLastDisc) {
    host_create_folder(top + "/discs");
    const std::string image = top + "/discs/game.bin";
    test_disc().write(image);
    // Would be found if the remembered disc were not looked at first.
    test_disc().write("near.bin");
    // The setting may name the image itself or the folder that holds it.
    for (const std::string &remembered : {image, top + "/discs"}) {
        host_ini_set("rom", remembered);
        EXPECT_EQ(found(), image);
    }
    host_ini_set("rom", top + "/gone.bin");
    EXPECT_EQ(found(), "./near.bin");
}

// The player's editor decides how the file is written.
TEST_F(ProgramSettings, CanBeKeptInAnyUnicode) {
    const std::string path = exe_dir + "/vantorix.ini", text = "; größer, 日本 and 𝄞\nrom=ü\n";
    const std::u16string units = u"; größer, 日本 and 𝄞\r\nrom=ü\r\n";
    std::string little = "\xFF\xFE", big = "\xFE\xFF";
    // The same units in both byte orders: 0x00FC becomes FC 00 in the first and 00 FC in the
    // second.
    for (const char16_t unit : units)
        for (const int shift : {0, 8})
            little += static_cast<char>(unit >> shift), big += static_cast<char>(unit >> (8 - shift));
    for (const std::string &content : {little, big, "\xEF\xBB\xBF" + text, text}) {
        host_write_file(path, content);
        EXPECT_EQ(host_ini_get("rom"), "ü");
        host_ini_set("update_check", "0");
        // Read back as text, all four files must be the same, with plain line ends and the new
        // setting last.
        EXPECT_EQ(host_read_text(path), text + "update_check=0\n");
    }
    // The length is given because the text holds a zero byte, which must survive the change.
    host_write_file(path, std::string("a=\0\nb=1\n", 8));
    host_ini_set("c", "2");
    EXPECT_EQ(host_read_file(path, 100), std::string("a=\0\nb=1\nc=2\n", 12));
}

TEST_F(ProgramSettings, KeepTheLinesOfOthers) {
    EXPECT_FALSE(host_ini_get("rom"));
    // Names ignore case and the last one counts. Setting it removes both older lines and adds one
    // at the end, while romance, which only begins alike, stays.
    host_write_file(exe_dir + "/vantorix.ini", "; mine\r\nROM=old\nupdate_check=0\nrom=newer\r\nromance=yes");
    EXPECT_EQ(host_ini_get("rom"), "newer");
    host_ini_set("rom", "C:\\Spiele\\größer=besser.bin");
    EXPECT_EQ(host_ini_get("Rom"), "C:\\Spiele\\größer=besser.bin");
    EXPECT_EQ(host_read_text(exe_dir + "/vantorix.ini"),
              "; mine\nupdate_check=0\nromance=yes\nrom=C:\\Spiele\\größer=besser.bin\n");
}
