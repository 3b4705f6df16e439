// All that a player or a later run could notice of a program that was played.
#pragma once
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "frontend/main_loop.h"
#include "runtime/machine/host.h"

struct recorded_run {
    std::vector<pointer_input> hand;          // in each field
    std::vector<std::size_t> pictures;        // a hash of each that was drawn
    std::map<std::string, std::string> files; // the data folder's, with log and sound, and with the machine in slot 10
};

// `play` moves the hand (hand.h), and the machine runs in `run_it`.
recorded_run record(const std::function<void()> &play, const std::function<void()> &run_it = host_run_field);
void expect_same_end(const recorded_run &run, const recorded_run &other);

void walk_about(int fields); // the hand moves all the time, with stops
