// System calls that a test answers in place of the kernel and the drivers, which do not offer all that a guest program asks
// for. The test programs are linked so that every TRAP of a guest program comes by here first.
#pragma once
#include <functional>

#include "runtime/machine/cpu.h"

// Gets the call's code, with all else in the registers. False: the kernel answers it. Whoever sets this takes it back.
inline std::function<bool(u32 code)> offered_calls;

// The end of the game ends the program, and with it the test. This throws `program_has_ended` instead.
struct program_has_ended {};
void throw_at_programs_end();
