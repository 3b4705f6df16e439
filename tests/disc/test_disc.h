// Disc images of our own. game.h has those of the game.
#pragma once
#include <string>
#include <vector>

#include "runtime/machine/disc.h"

// A sector of an interleaved file. What is missing of its data is zeros.
struct disc_sector {
    u8 file_number, channel, submode, coding;
    std::vector<u8> data;
};

struct test_disc {
    struct file {
        std::string name;
        u32 size; // in bytes, 2,048 a sector
        u8 file_number;
        std::vector<disc_sector> sectors;
    };
    std::vector<file> files;

    // One of tests/disc/programs runs on it, in place of the game's launcher. Without a name the disc is empty.
    explicit test_disc(const std::string &program = {});

    void add_file(const std::string &name, const std::vector<u8> &content);
    void add_realtime_file(const std::string &name, u8 file_number, std::vector<disc_sector> sectors);
    void write(const std::string &path) const;
};

std::vector<u8> guest_program(const std::string &name); // the module assembled from NAME.s in a folder of tests/disc
