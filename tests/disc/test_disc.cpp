#include "tests/disc/test_disc.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <iterator>

#include "runtime/machine/disc.h"

constexpr u32 label_sector = 16, path_table_sector = 18, root_sector = 19;

std::vector<u8> guest_program(const std::string &name) {
    constexpr const char8_t *folder = GUEST_PROGRAMS; // wherever the project lies
    std::ifstream file(std::filesystem::path(folder) / (name + ".bin"), std::ios::binary);
    if (!file) std::fprintf(stderr, "no guest program %s\n", name.c_str()), std::exit(1);
    return {std::istreambuf_iterator<char>(file), {}};
}

test_disc::test_disc(const std::string &program) {
    if (!program.empty()) add_file("cdi_launcher", guest_program(program));
}

void test_disc::add_file(const std::string &name, const std::vector<u8> &content) {
    std::vector<disc_sector> sectors;
    for (std::size_t at = 0; at < content.size(); at += disc_sector_size) {
        const auto begin = content.begin() + at;
        const auto size = std::min<std::size_t>(disc_sector_size, content.size() - at);
        sectors.push_back({
            0, 0, data_sector, 0, {begin, begin + size}
        });
    }
    if (!sectors.empty()) sectors.back().submode |= end_of_file_sector | end_of_record;
    files.push_back({name, static_cast<u32>(content.size()), 0, std::move(sectors)});
}

void test_disc::add_realtime_file(const std::string &name, u8 file_number, std::vector<disc_sector> sectors) {
    const u32 size = static_cast<u32>(sectors.size()) * disc_sector_size;
    files.push_back({name, size, file_number, std::move(sectors)});
}

static void put(std::vector<u8> &bytes, std::size_t at, u32 value, int size = 4) {
    if (bytes.size() < at + size) bytes.resize(at + size);
    for (int i = size - 1; i >= 0; i--, value >>= 8) bytes[at + i] = static_cast<u8>(value);
}

static std::vector<u8> directory_record(const std::string &name, u32 sector, u32 size, u32 attributes, u8 file_number) {
    const std::size_t system_use = (33 + name.size() + 1) & ~std::size_t{1};
    std::vector<u8> record(system_use + 10);
    record[0] = static_cast<u8>(record.size());
    record[32] = static_cast<u8>(name.size());
    std::copy(name.begin(), name.end(), record.begin() + 33);
    put(record, 6, sector);
    put(record, 14, size);
    put(record, system_use + 4, attributes, 2);
    record[system_use + 8] = file_number;
    return record;
}

static std::vector<u8> directory(const std::vector<test_disc::file> &files, u32 sectors) {
    constexpr u32 folder = 0x8000;
    const u32 size = sectors * disc_sector_size;
    std::vector<std::vector<u8>> records{directory_record({'\0'}, root_sector, size, folder, 0),
                                         directory_record({'\1'}, root_sector, size, folder, 0)};
    u32 sector = root_sector + sectors;
    for (const auto &file : files) {
        records.push_back(directory_record(file.name, sector, file.size, 0, file.file_number));
        sector += static_cast<u32>(file.sectors.size());
    }
    std::vector<u8> bytes;
    for (const auto &record : records) {
        const std::size_t room = disc_sector_size - bytes.size() % disc_sector_size;
        if (record.size() > room) bytes.resize(bytes.size() + room); // no record crosses into the next sector
        bytes.insert(bytes.end(), record.begin(), record.end());
    }
    return bytes;
}

void test_disc::write(const std::string &path) const {
    std::ofstream image(path, std::ios::binary);
    u32 number = 0;
    const auto write_sector = [&](const disc_sector &sector) {
        if (!sector.submode && sector.data.empty()) { // nothing, which takes no room
            image.seekp(i64{++number} * disc_raw_sector_size);
            return;
        }
        static constexpr auto bcd = [](u32 n) { return static_cast<u8>(n / 10 << 4 | n % 10); };
        const u32 time = number++ + 150;
        u8 raw[disc_raw_sector_size] = {0, 255, 255, 255, 255, 255, 255, 255, 255, 255, 255, 0};
        raw[12] = bcd(time / 75 / 60), raw[13] = bcd(time / 75 % 60), raw[14] = bcd(time % 75), raw[15] = 2;
        const u8 subheader[] = {sector.file_number, sector.channel, sector.submode, sector.coding};
        std::copy_n(subheader, 4, raw + 16);
        std::copy_n(subheader, 4, raw + 20);
        std::copy_n(sector.data.begin(), std::min<std::size_t>(sector.data.size(), 2324), raw + disc_user_data);
        image.write(reinterpret_cast<const char *>(raw), sizeof raw);
    };
    const auto write_bytes = [&](const std::vector<u8> &bytes, u32 sectors) {
        for (u32 i = 0; i < sectors; i++) {
            const std::size_t begin = std::min<std::size_t>(i * disc_sector_size, bytes.size());
            const std::size_t end = std::min<std::size_t>(begin + disc_sector_size, bytes.size());
            write_sector({
                0, 0, data_sector, 0, {bytes.begin() + begin, bytes.begin() + end}
            });
        }
    };

    const u32 directory_sectors =
        static_cast<u32>((directory(files, 0).size() + disc_sector_size - 1) / disc_sector_size);

    std::vector<u8> label{1, 'C', 'D', '-', 'I', ' ', 1};
    put(label, 148, path_table_sector);
    std::vector<u8> path_table{1, 0};
    put(path_table, 2, root_sector);

    write_bytes({}, label_sector);
    write_bytes(label, path_table_sector - label_sector);
    write_bytes(path_table, root_sector - path_table_sector);
    write_bytes(directory(files, directory_sectors), directory_sectors);
    for (const auto &file : files)
        for (const auto &sector : file.sectors) write_sector(sector);
}
