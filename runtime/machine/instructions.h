// The 68000's instruction set: one host function for every opcode.
#pragma once
#include "runtime/machine/cpu.h"

// Carries out the instruction on `cpu` and guest memory. It is given the address behind the opcode, and returns the one of
// the next instruction.
using instruction = u32(u32 pc, u32 opcode);
extern instruction *instructions[0x10000];
