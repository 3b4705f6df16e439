// The program's texts are UTF-8, this host's are UTF-16.
#pragma once
#include <string>

std::wstring to_wide(const std::string &narrow);
std::string to_utf8(const wchar_t *wide);
