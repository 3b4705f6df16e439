// The start of the program: its options, its folders, the disc image, the machine.
#pragma once
#include <string>
#include <vector>

inline std::string exe_dir = "."; // the program's own folder

// Both take the command line without the program's name.
[[noreturn]] void main_program(const std::vector<std::string> &arguments);
std::string read_options(const std::vector<std::string> &arguments); // puts them into force; the disc's path, if any

void start_machine(); // without a program
