// vantorix.ini in the program folder: where the disc image is, and whether to look for updates. The player may edit it.
#pragma once
#include <optional>
#include <string>

std::optional<std::string> host_ini_get(const std::string &key);
void host_ini_set(const std::string &key, const std::string &value); // the file's other lines stay
