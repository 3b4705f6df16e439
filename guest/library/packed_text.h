// The short texts in a saved game's file, packed: a character of the module's table of 14 takes 4 bits, any other 8 or 12.
#pragma once
#include "runtime/machine/memory.h"

constexpr i32 longest_packed = 64; // 40 characters of 12 bits, and a byte that is always begun
constexpr i32 packed_width = 4;

i32 pack_text(text from, pointer<u8> to, i32 count, text table); // the number of bytes

// Returns the number of characters, and puts no NUL behind them. The manager of saved games reads otherwise: behind a
// character that follows another one without a code, it wants at least one more bit.
template <i32 bits_behind_run = 0>
i32 unpack_text(pointer<u8> from, text to, i32 size, text table, i32 width = packed_width);
