// Finds the player's disc image: named on the command line, remembered, or lying nearby.
#pragma once
#include <string>

// The path of the image, or nothing.
std::string disc_find_image(const std::string &named); // a .cue, a .bin, or nothing for a search
std::string disc_ask_for_image();                      // in a dialog; the choice is remembered

// Why what the player has named will not do, and which file that is about: a cue sheet stands for its image.
std::string disc_refusal(const std::string &named);
