// The log, and the one way in which the program ends when it cannot go on.
#pragma once
#include <string>

// Lines of level 0 are always written, all others unless the machine runs ahead. Callers look at `log_level` before they
// write one of level 2 or 3, so that nothing is formatted in vain.
inline int log_level = 1;
[[gnu::format(printf, 2, 3)]] void log_message(int level, const char *format, ...);

// Writes the message, the guest's registers, the functions found on its stack and a dump of its memory, tells the player
// and ends the program with status 1.
[[noreturn, gnu::format(printf, 1, 2)]] void log_fatal(const char *format, ...);

inline std::string log_known_fault; // something that was wrong before: the fatal report names it too

// The program itself has crashed: the host's code for it, the instruction, and the address it was to read or write.
[[noreturn]] void log_crash(unsigned long code, const void *instruction, const void *address);

inline std::string saves_dir; // the data folder: all that the program writes lies there
void log_open();              // recomp.log in the data folder, emptied
void log_ram_dump();          // ramdump.bin in the data folder: guest memory as it is now
