// Plays a disc with the whole program, without a window and in a folder of its own, as everybody's first time.
#pragma once
#include <string>

struct played_program {
    int status; // with which it ended
    std::string log, memory;
    std::string console; // the lines that guest programs wrote
};

// The data folder may hold files already. The last option is the disc.
played_program play(const std::string &folder, const std::string &options);
