// The short texts in a saved game's file, packed: a character of the module's table of 14 takes 4 bits, any other 8 or 12.
#pragma once
#include "runtime/machine/memory.h"

constexpr i32 longest_packed = 64; // 40 characters of 12 bits, and a byte that is always begun

i32 pack_text(text from, pointer<u8> to, i32 count, text table);  // the number of bytes
i32 unpack_text(pointer<u8> from, text to, i32 size, text table); // the number of characters; no NUL behind them
