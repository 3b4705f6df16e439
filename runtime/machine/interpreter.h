// The 68000 interpreter: runs guest code that has no translation, straight from the module's bytes.
#pragma once
#include "runtime/machine/cpu.h"

// Interprets from an address until control reaches translated code, leaves through a system call, or must yield.
// Returns where the machine goes on.
u32 interp_run(u32 address);

inline u32 interp_pc; // the interpreter's own program counter
void interp_step();   // the one instruction at interp_pc
