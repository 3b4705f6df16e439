// What the update check needs of the operating system. Only the Windows program looks for updates.
#pragma once
#include <string>

// False for any answer but 200, and for one with more bytes than expected.
bool upd_http_get(const std::string &agent, const std::string &url, std::size_t most, std::string &body);
std::string platform_sha256(const std::string &bytes); // in lower-case hexadecimal

// A new folder for temporary files that no other user can touch: its path with a separator at its end, or nothing.
std::string platform_private_folder(const std::string &name_start);
unsigned long platform_process_id();
bool platform_start_powershell(const std::string &command_line); // in the background, without a window
