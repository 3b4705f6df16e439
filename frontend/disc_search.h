// Finds the player's disc image: named on the command line, remembered, or lying nearby.
#pragma once
#include <string>

int disc_find_image(const std::string &named, std::string &image); // 0 when found
std::string disc_ask_for_image();                                  // in a dialog; the choice is remembered

bool disc_is_cdi_image(const std::string &path);
std::string disc_parse_cue(const std::string &cue);                // the image that it names, else itself
int disc_scan_bins(const std::string &folder, std::string &image); // 0 when the folder has one
