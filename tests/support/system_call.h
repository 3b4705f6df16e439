// System calls as a guest program makes them: arguments in registers, results in registers.
#pragma once
#include <string>
#include <vector>

#include "runtime/machine/os9.h"

constexpr u32 call_address = 0x1000, behind_call = call_address + 4; // of every TRAP

// The error, 0 for none. Whatever the call, a failed one may change nothing but the error number.
int system_call(u32 code);

// The same for a call that may wait: time passes until it is over, or until a signal's handler is entered.
int waiting_call(u32 code);

std::vector<u32> sent_signals(); // that wait for the main process, the oldest first; afterwards none does

u32 put_text(const std::string &text); // somewhere in guest memory, with a NUL behind it
