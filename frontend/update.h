// Looks for a newer release when the program starts, on a thread of its own.
#pragma once
#include <string>

void upd_start(const std::string &program_folder, bool without_asking);
