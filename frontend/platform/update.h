// What the update check needs of the operating system. Only the Windows program looks for updates.
#pragma once
#include <string>

// False for any answer but 200.
bool upd_http_get(const std::string &agent, const std::string &url, std::string &body);
std::string platform_sha256(const std::string &bytes); // in lower-case hexadecimal

std::string platform_temporary_folder(); // with a separator at its end
unsigned long platform_process_id();
bool platform_start_powershell(const std::string &command_line); // in the background, without a window
