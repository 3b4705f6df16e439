// The machine as it is when the program has started and no guest code has run.
#pragma once
#include <string>

#include "runtime/machine/cpu.h"

void fresh_machine(); // a data folder of its own, emptied; headless; no disc

// A disc is inserted, and its launcher about to run as process 1. Where the disc has none it is one that does nothing.
void fresh_machine_with(const struct test_disc &disc);
void fresh_machine_with(const std::string &program); // of tests/disc/programs, on a disc of its own
void fresh_machine_with_game();                      // the one that `play` shows who has no disc
void fresh_machine_with_damaged_game(const char *file, u32 first_sector, u32 count); // which cannot be read
void start_game_again(); // with what the last start has saved
