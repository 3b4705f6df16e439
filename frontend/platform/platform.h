// What only an operating system can do, in the words of this program. Each host has its own folder with the same
// functions; what can be decided without an operating system is decided elsewhere.
#pragma once
#include <string>
#include <vector>

std::vector<std::string> platform_arguments(int count, char **arguments); // in UTF-8, without the program's name
std::string platform_program_path();                                      // empty when it cannot be had
void platform_catch_crashes(); // a crash of the program ends in the fatal report too

double platform_seconds();           // since the first call
void platform_sleep(double seconds); // exact to a millisecond or so

enum platform_icon { icon_error, icon_warning, icon_information };
void platform_message(const char *title, const char *text, platform_icon icon);
bool platform_ask(const char *title, const char *question);
std::string platform_choose_disc(const char *title); // an open-file dialog; empty when it is cancelled
