// vantorix.ini in the program folder: where the disc image is, and whether to look for updates.
#pragma once
#include <string>

int host_ini_get(const char *key, std::string &value); // 0 when the key is there
void host_ini_set(const char *key, const std::string &value);
