// The machine as it is when the program has started and no guest code has run.
#pragma once
#include <string>

void fresh_machine(); // a data folder of its own, emptied; headless; no disc
void fresh_machine_with(const std::string &program); // the test disc's launcher is about to run it
