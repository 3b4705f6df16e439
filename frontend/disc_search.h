// Finds the player's disc image: named on the command line, remembered, or lying nearby.
#pragma once
#include <string>

// The path of the image, or nothing.
std::string disc_find_image(const std::string &named); // a .cue, a .bin, or nothing for a search
std::string disc_ask_for_image();                      // in a dialog; the choice is remembered

// For a player who has named something else, and the file that this was about: a cue sheet stands for its image.
constexpr const char *disc_refusal = "That file is not a CD-i disc image (raw 2352-byte sectors, .bin with its .cue).";
std::string disc_file_meant(const std::string &named);
