// CRC-32: tells one file from another, and a whole one from a damaged one.
#pragma once
#include <cstddef>

#include "runtime/machine/cpu.h"

u32 crc_32(const void *bytes, std::size_t size, u32 before = 0); // `before`: that of all in front of them
