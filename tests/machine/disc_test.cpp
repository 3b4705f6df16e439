/*
 * Builds small disc images in memory, writes them to the saves folder and checks what the disc
 * reader makes of them: its flat list of files, lookup by name, whole files and single raw
 * sectors. A test adds records and contents to an image first and opens it afterwards, since
 * opening writes the bytes out as they are at that moment. Broken sizes, folders that contain
 * themselves and images that end too early are tried as well as good ones.
 */
#include "runtime/machine/disc.h"

#include <gtest/gtest.h>

#include <numeric>

#include "runtime/machine/files.h"
#include "runtime/machine/log.h"
#include "tests/support/fresh_machine.h"

namespace {

constexpr u32 root = 20;
constexpr u16 folder = 0x8000;

// An image written sector by sector, with all the mistakes that one can make.
struct disc_image {
    std::vector<u8> raw;

    disc_image(u32 root_size = disc_sector_size) {
        std::memcpy(data(16), "\1CD-I \1", 7);
        // Sector 16 names sector 18 at offset 148, and sector 18 names the root folder's sector 20
        // at offset 2.
        number(16, 148, 18);
        number(18, 2, root);
        // This name is a single zero byte; the literal "\0" alone would become an empty string.
        add(root, 0, std::string(1, '\0'), root, root_size, folder);
        add(root, 48, "\1", root, root_size, folder);
    }
    u8 *data(u32 sector) {
        // Growing may move the bytes, so a pointer from an earlier call holds only until a higher
        // sector is asked for.
        raw.resize(std::max<std::size_t>(raw.size(), (sector + 1) * disc_raw_sector_size));
        return &raw[sector * disc_raw_sector_size + disc_user_data];
    }
    void number(u32 sector, u32 offset, u32 value) {
        value = swap_bytes(value);
        std::memcpy(data(sector) + offset, &value, sizeof value);
    }
    // All records have the same length here, that of the longest name.
    void add(u32 sector, u32 offset, const std::string &name, u32 start, u32 size, u16 attributes = 0, u8 file = 0) {
        u8 *const record = data(sector) + offset;
        // A name of 4 characters takes bytes 33 to 36 and its system use is written up to byte 46,
        // so 48 is enough. Longer names get 96, and callers must space their offsets to match.
        record[0] = name.size() > 4 ? 96 : 48;
        record[32] = static_cast<u8>(name.size());
        std::copy(name.begin(), name.end(), record + 33);
        number(sector, offset + 6, start);
        number(sector, offset + 14, size);
        // Rounds the end of the name up to an even offset: 3 characters give 36, 4 give 38.
        u8 *const system_use = record + ((33 + name.size() + 1) & ~std::size_t{1});
        system_use[4] = static_cast<u8>(attributes >> 8);
        system_use[8] = file;
    }
    int open() const {
        const std::string path = saves_dir + "/disc.bin";
        std::FILE *file = host_open_file(path, "wb");
        std::fwrite(raw.data(), 1, raw.size(), file);
        std::fclose(file);
        return disc_open(path);
    }
};

std::vector<std::string> names() {
    std::vector<std::string> found;
    for (int i = 0; i < disc_count(); i++) found.push_back(disc_entry(i)->name);
    return found;
}

} // namespace

TEST(Disc, ListsTheFilesOfAllFoldersInTheOrderOfTheirRecords) {
    fresh_machine();
    const std::string long_name = "a_name_of_more_than_thirty_one_characters";
    disc_image disc(2 * disc_sector_size);
    disc.add(root, 96, "one", 40, 1);
    disc.add(root, 144, "sub", 30, disc_sector_size, folder);
    disc.add(root, 192, "last", 41, 1);
    disc.add(root + 1, 0, long_name, 42, 1);
    disc.add(30, 0, "two", 43, 5000, 0, 7);
    disc.add(30, 48, "one", 44, 1);
    ASSERT_EQ(disc.open(), 0);

    // A folder's files stand where its record stood, so "two" and the second "one" come before
    // "last". Folders themselves are not listed.
    EXPECT_EQ(names(), (std::vector<std::string>{"one", "two", "one", "last", long_name.substr(0, 31)}));
    EXPECT_EQ(disc_entry(disc_count()), nullptr);
    EXPECT_EQ(disc_lookup("ONE"), disc_entry(0));
    EXPECT_EQ(disc_lookup("sub"), nullptr);
    const disc_dir_entry &two = *disc_lookup("Two");
    EXPECT_EQ(two.start_sector, 43u);
    EXPECT_EQ(two.size, 5000u);
    EXPECT_EQ(two.file_number, 7);
}

TEST(Disc, ReadsWholeFilesAndZerosWhereTheImageEnds) {
    fresh_machine();
    disc_image disc;
    disc.add(root, 96, "file", 21, disc_sector_size * 2 + 100);
    std::iota(disc.data(21), disc.data(21) + disc_sector_size, u8{1});
    std::iota(disc.data(22), disc.data(22) + disc_sector_size, u8{5});
    // One byte less leaves sector 22 incomplete, so none of its contents are expected, only zeros.
    disc.raw.resize(disc.raw.size() - 1);
    ASSERT_EQ(disc.open(), 0);

    std::vector<u8> expected(disc_sector_size * 2 + 100);
    std::iota(expected.begin(), expected.begin() + disc_sector_size, u8{1});
    EXPECT_EQ(disc_read_file(*disc_lookup("file")), expected);
}

TEST(Disc, ReadsBehindFourGigabytes) {
    fresh_machine();
    ASSERT_EQ(disc_image().open(), 0);
    constexpr u32 sector = 2'000'000;
    const std::vector<u8> written(disc_raw_sector_size, 0x5A);
    std::FILE *file = host_open_file(saves_dir + "/disc.bin", "r+b");
    // Widened before multiplying, as the product does not fit 32 bits. The disc is already open
    // here, so the read below must reach the file itself.
    ASSERT_TRUE(host_seek(file, i64{sector} * disc_raw_sector_size));
    std::fwrite(written.data(), 1, written.size(), file);
    std::fclose(file);

    std::vector<u8> read(disc_raw_sector_size);
    disc_read_sector(sector, read.data());
    EXPECT_EQ(read, written);
    disc_read_sector(0xFFFFFFFF, read.data());
    EXPECT_EQ(read, std::vector<u8>(disc_raw_sector_size));
}

TEST(Disc, RefusesWhatIsNoDisc) {
    fresh_machine();
    disc_image disc;
    disc.add(root, 96, "file", 21, 1);
    ASSERT_EQ(disc.open(), 0);
    std::memcpy(disc.data(16) + 1, "CD-IX", 5);
    EXPECT_EQ(disc.open(), -1);
    // A failed opening also drops the list of the disc that was open before.
    EXPECT_EQ(disc_count(), 0);
    EXPECT_EQ(disc_open(saves_dir + "/none.bin"), -1);
    EXPECT_EQ(disc_open(saves_dir), -1);
}

TEST(Disc, EndsItsWalkThroughFoldersThatDoNotEnd) {
    fresh_machine();
    disc_image disc(0xFFFFFFFF);
    disc.add(root, 96, "file", 0xFFFFFFFF, 0xFFFFFFFF);
    // These 37 records all lead back to the folder they stand in, so only a bound on the walk can
    // end it.
    for (u32 offset = 144; offset < 1900; offset += 48) disc.add(root, offset, "sub", root, 0xFFFFFFFF, folder);
    ASSERT_EQ(disc.open(), 0);
    ASSERT_NE(disc_lookup("file"), nullptr);
    EXPECT_LE(disc_read_file(*disc_lookup("file")).size(), guest_ram_size);
}

TEST(Disc, LeavesOutRecordsThatDoNotFit) {
    fresh_machine();
    disc_image disc(2 * disc_sector_size);
    disc.add(root, 96, "whole", 21, 1);
    disc.add(root, 192, "name", 21, 1);
    disc.data(root)[192 + 32] = 200; // longer than its record
    disc.add(root + 1, 0, "next", 21, 1);
    // 40 records fill bytes 48 to 1967. The 96 bytes of "overrun" would end at 2064, past the 2048
    // of a sector.
    for (u32 offset = 48; offset < 1968; offset += 48) disc.add(root + 1, offset, "file", 21, 1);
    disc.add(root + 1, 1968, "overrun", 21, 1); // 96 bytes
    ASSERT_EQ(disc.open(), 0);
    EXPECT_EQ(disc_count(), 2 + 40);
    EXPECT_NE(disc_lookup("next"), nullptr);
    EXPECT_EQ(disc_lookup("overrun"), nullptr);
}
