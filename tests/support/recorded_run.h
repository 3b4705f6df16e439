// Runs the test disc's `walk` field by field, and keeps all that a player or a later run could notice of it.
#pragma once
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "runtime/machine/cpu.h"

struct recorded_run {
    std::vector<std::size_t> pictures;        // a hash of each
    std::map<std::string, std::string> files; // the data folder's, with the log and the sound, and guest memory

    bool operator==(const recorded_run &) const = default;
};

void start_walk(); // its picture stands, music and a sound are playing

// The player's hand moves all the time, with stops.
recorded_run record_fields(int count, const std::function<void()> &run_field);
