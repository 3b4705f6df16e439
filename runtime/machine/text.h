// Texts as players and Windows write them, and names in any letter case.
#pragma once
#include <string>
#include <string_view>

// In UTF-8, however the player's editor keeps it; lines end in \n.
std::string text_as_utf8(const std::string &written);

// ASCII, as all names of the guest
bool equal_ignoring_case(const char *a, const char *b);
bool ends_ignoring_case(const std::string &text, const char *ending); // and has something before it
std::string lower_case(std::string text);

#ifdef _WIN32
std::wstring to_wide(const std::string &text); // for the functions of Windows
std::string to_utf8(std::wstring_view text);
#endif
