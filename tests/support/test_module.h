// A module as it lies in a file, for what no assembled program would have in it.
#pragma once
#include <string>
#include <vector>

#include "runtime/machine/cpu.h"

struct test_module {
    std::string name;
    u32 entry = 72, data_size = 0x1000, stack_size = 0x800;
    std::vector<u16> initialised_data{0, 0, 0, 0}; // offset and size, 32 bits each, and the data
    std::vector<u16> references{0, 0, 0, 0};       // two lists: to code, to data

    std::vector<u8> bytes() const;
};
