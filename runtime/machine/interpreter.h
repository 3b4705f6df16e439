// The 68000 interpreter: runs guest code that has no translation, straight from the module's bytes.
//
// An instruction is carried out in three steps. The loop in interpreter.cpp reads the opcode, counts the time and calls the
// opcode's function; instructions.cpp has these functions, and the table of them; addressing.h finds their operands.
#pragma once
#include "runtime/machine/cpu.h"

// Interprets from an address until control reaches translated code or the guest must yield. Returns where the machine goes
// on.
u32 interp_run(u32 address);

inline u32 interp_pc; // for one step at a time:
void interp_step();   // the instruction that lies there
