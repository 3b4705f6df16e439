// From guest addresses to the host functions written for them, and the loop that runs the guest.
//
// A translated function is entered at one of its guest addresses and returns the one at which the machine goes on. A call
// returns too, with the callee's address, so that nothing of the guest's progress lies on the host's stack. All other
// code of the guest is interpreted.
#pragma once
#include "runtime/machine/cpu.h"

using translated_fn = u32(u32 at);

// The modules that can have translated functions lie between these addresses.
constexpr u32 translated_start = 0xC0048, translated_end = 0x100DF4;
constexpr bool in_translated_range(u32 address) { return address >= translated_start && address < translated_end; }

inline bool interp_mode; // every instruction is interpreted, as if nothing were translated

// These make a function known, before `main` runs: where it starts, how much it keeps on the guest's stack, and each
// further address at which it can be entered.
// The 68000 has no code at odd addresses. A wait that corresponds to no place in the original can take one, and never
// covers code that is interpreted.
void disp_enter(u32 address, translated_fn *function, u32 frame_size = 0);
void disp_enter_inside(u32 address, translated_fn *function);

// Puts another function, or none, where one is entered, and returns what was there. For tests.
translated_fn *disp_replace(u32 address, translated_fn *function);

translated_fn *disp_lookup(u32 address); // null where the interpreter has to run
u32 disp_checksum();                     // over all entries and frames: saved states hold them

// How far the interpreter gets from an address on without asking again: to the next entry, or to the end of the module.
// 0 where there is nothing to run.
u32 disp_interpreted_end(u32 address);

bool disp_turn(); // to the next change of control; true when the kernel must be served before the guest goes on
void disp_run_loop(const bool &stop_flag); // until it is set

// `module+offset` of the translated function that starts at or before an address, or "?"
const char *disp_symbol_for(u32 address);
[[noreturn]] void disp_bad_entry(u32 at, u32 function);
