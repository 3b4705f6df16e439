#include "frontend/program_settings.h"

int host_ini_get(const char *, std::string &) { return -1; }
void host_ini_set(const char *, const std::string &) {}
