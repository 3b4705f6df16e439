#include "frontend/disc_search.h"

int disc_find_image(const std::string &, std::string &) { return -1; }
std::string disc_ask_for_image() { return {}; }
bool disc_is_cdi_image(const std::string &) { return false; }
std::string disc_parse_cue(const std::string &cue) { return cue; }
int disc_scan_bins(const std::string &, std::string &) { return -1; }
