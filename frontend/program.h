// The start of the program: its options, its folders, the disc image, the machine.
#pragma once
#include <string>
#include <vector>

inline std::string exe_dir = "."; // the program's own folder

[[noreturn]] void main_program(const std::vector<std::string> &arguments); // the program's name is not among them
