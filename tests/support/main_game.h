// The main game on a disc of our own, as its functions find it: start values, devices, display, and the block and memory that
// the launcher shares. Signals reach it.
//
//     const guest_run landing = run_guest(load_area.address, [] { start_main_game(our_world()); });
#pragma once
#include "tests/disc/test_disc.h"

const test_disc &our_world();
void start_main_game(const test_disc &disc);
