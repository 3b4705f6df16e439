// The player's disc image: raw sectors, and the files that its directory names.
#pragma once
#include <string>
#include <vector>

#include "runtime/machine/cpu.h"

constexpr u32 disc_raw_sector_size = 2352, disc_user_data = 24; // where the data begins
constexpr u32 disc_sector_size = 2048, disc_form_2_size = 2324; // of the data

// These bytes of a raw sector say what it belongs to in an interleaved file.
enum subheader { sector_file_number = 16, sector_channel, sector_submode, sector_coding };

enum submode : u8 {
    end_of_record = 0x01,
    video_sector = 0x02,
    audio_sector = 0x04,
    data_sector = 0x08,
    trigger_sector = 0x10,
    form_2 = 0x20,
    realtime_sector = 0x40,
    end_of_file_sector = 0x80,
};

struct disc_dir_entry {
    char name[32]; // cut to 31 characters
    u32 start_sector;
    u32 size; // in bytes
    u8 file_number;
    u16 attributes;

    u32 sector_count() const { return size / disc_sector_size + (size % disc_sector_size != 0); }
};

bool disc_is_cdi_image(const std::string &path);
int disc_open(const std::string &path); // 0, or -1 when it is no CD-i disc
u32 disc_identity();                    // tells the open disc from others
int disc_count();
const disc_dir_entry *disc_entry(int index);                // null when there is none
const disc_dir_entry *disc_lookup(const char *name);        // in any letter case; null when there is none
std::vector<u8> disc_read_file(const disc_dir_entry &file); // no more than guest memory can hold
void disc_read_sector(u32 sector, u8 *raw);                 // all zeros behind the end of the image
