// A CD-i disc keeps its files in ISO 9660's way, with numbers as the 68000 has them:
//
//     label (sector 16)   1 "CD-I "   148 sector of the path table
//     path table          2 sector of the root directory
//     directory record    0 length of the record, 0 behind the last one of a sector
//                         6 first sector   14 size in bytes   32 length of the name   33 name
//                         then, from an even offset:   4 attributes, 16 bits   8 file number
//
// The first record of a directory is its own, the second its parent's; both have names of one control character.
#include "runtime/machine/disc.h"

#include <algorithm>
#include <cstdio>

#include "runtime/machine/checksum.h"
#include "runtime/machine/files.h"
#include "runtime/machine/log.h"
#include "runtime/machine/text.h"

constexpr u32 label_sector = 16;
constexpr u16 is_directory = 0x8000;
constexpr int most_directory_sectors = 256; // more than so few files can need

static std::FILE *image;
static disc_dir_entry entries[64];
static int entry_count;
static u32 identity;

template <class T = u32> static T number_at(const u8 *bytes) {
    T value;
    std::memcpy(&value, bytes, sizeof value);
    return swap_bytes(value);
}

static void read_raw(std::FILE *from, u32 sector, u8 *raw) {
    const bool whole = from && host_seek(from, i64{sector} * disc_raw_sector_size) &&
                       std::fread(raw, disc_raw_sector_size, 1, from) == 1;
    if (!whole) std::memset(raw, 0, disc_raw_sector_size);
}

void disc_read_sector(u32 sector, u8 *raw) { read_raw(image, sector, raw); }

// Directories and the beginnings of all files make a disc what it is.
static void read_characteristic_sector(u32 sector, u8 *raw) {
    disc_read_sector(sector, raw);
    identity = crc_32(raw + disc_user_data, disc_sector_size, identity);
}

u32 disc_identity() { return identity; }

static bool has_label(std::FILE *file) {
    u8 raw[disc_raw_sector_size];
    read_raw(file, label_sector, raw);
    return std::memcmp(raw + disc_user_data + 1, "CD-I ", 5) == 0;
}

bool disc_is_cdi_image(const std::string &path) {
    std::FILE *file = host_open_file(path, "rb");
    if (!file) return false;
    const bool labelled = has_label(file);
    std::fclose(file);
    return labelled;
}

static disc_dir_entry decode(const u8 *record) {
    disc_dir_entry entry{};
    const u32 length = record[0], name_length = record[32];
    std::memcpy(entry.name, record + 33, std::min<std::size_t>(name_length, sizeof entry.name - 1));
    entry.start_sector = number_at(record + 6);
    entry.size = number_at(record + 14);
    const u32 system_use = (33 + name_length + 1) & ~1u;
    if (length >= system_use + 6) entry.attributes = number_at<u16>(record + system_use + 4);
    if (length >= system_use + 9) entry.file_number = record[system_use + 8];
    return entry;
}

// The files of all directories go into one table. A directory can claim any size and even contain itself: the walk ends
// when it has seen too many sectors of directories.
static void disc_walk_dir(u32 sector, u32 size, int &sectors_left) {
    for (u32 i = 0; u64{i} * disc_sector_size < size; i++) {
        if (sectors_left-- <= 0) return;
        u8 raw[disc_raw_sector_size];
        read_characteristic_sector(sector + i, raw);
        const u8 *record = raw + disc_user_data, *end = record + disc_sector_size;
        for (; record + 33 < end && record[0]; record += record[0]) {
            const u32 length = record[0], name_length = record[32];
            if (length < 33 + name_length || record + length > end) break; // damaged, and so is what follows
            if (name_length == 1 && record[33] <= 1) continue;

            const disc_dir_entry entry = decode(record);
            if (entry.attributes & is_directory) disc_walk_dir(entry.start_sector, entry.size, sectors_left);
            else if (entry_count < static_cast<int>(std::size(entries))) entries[entry_count++] = entry;
        }
    }
}

int disc_open(const std::string &path) {
    if (image) std::fclose(image);
    entry_count = 0;
    identity = 0;
    log_known_fault.clear();
    image = host_open_file(path, "rb");
    if (!image) return -1;
    if (!has_label(image)) {
        log_message(1, "not a CD-i disc");
        std::fclose(image);
        image = nullptr;
        return -1;
    }

    u8 raw[disc_raw_sector_size];
    const u8 *const data = raw + disc_user_data;
    disc_read_sector(label_sector, raw);
    disc_read_sector(number_at(data + 148), raw);
    const u32 root = number_at(data + 2);
    disc_read_sector(root, raw);
    int sectors_left = most_directory_sectors;
    disc_walk_dir(root, number_at(data + 14), sectors_left);

    u64 end = 0;
    for (int i = 0; i < entry_count; i++) {
        const disc_dir_entry &file = entries[i];
        read_characteristic_sector(file.start_sector, raw);
        end = std::max(end, u64{file.start_sector} + file.sector_count());
        log_message(1, "disc: %-14s lsn %6u size %9u fnum %u", file.name, file.start_sector, file.size,
                    file.file_number);
    }
    if (end * disc_raw_sector_size > static_cast<u64>(host_file_size(path))) {
        log_known_fault = path + " ends before the disc's files do.";
        log_message(1, "%s", log_known_fault.c_str());
    }
    return 0;
}

int disc_count() { return entry_count; }

const disc_dir_entry *disc_entry(int index) { return index >= 0 && index < entry_count ? entries + index : nullptr; }

const disc_dir_entry *disc_lookup(const char *name) {
    for (int i = 0; i < entry_count; i++)
        if (equal_ignoring_case(entries[i].name, name)) return entries + i;
    return nullptr;
}

std::vector<u8> disc_read_file(const disc_dir_entry &file) {
    std::vector<u8> content(std::min(file.size, guest_ram_size));
    u8 raw[disc_raw_sector_size];
    for (u32 at = 0; at < content.size(); at += disc_sector_size) {
        disc_read_sector(file.start_sector + at / disc_sector_size, raw);
        std::copy_n(raw + disc_user_data, std::min<std::size_t>(disc_sector_size, content.size() - at), &content[at]);
    }
    return content;
}
