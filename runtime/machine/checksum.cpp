/*
 * Works out CRC-32 a byte at a time, from a table built at compile time.
 */
#include "runtime/machine/checksum.h"

#include <array>

static constexpr auto remainders = [] {
    std::array<u32, 256> table{};
    for (u32 i = 0; i < 256; i++) {
        u32 crc = i;
        for (int bit = 0; bit < 8; bit++) crc = crc >> 1 ^ (crc & 1 ? 0xEDB88320 : 0);
        table[i] = crc;
    }
    return table;
}();

u32 crc_32(const void *bytes, std::size_t size, u32 before) {
    // Undoes the final inversion of the call before, so that pieces chain; 0 starts from all ones.
    u32 crc = ~before;
    for (const u8 *at = static_cast<const u8 *>(bytes), *end = at + size; at != end; at++)
        crc = crc >> 8 ^ remainders[(crc ^ *at) & 0xFF];
    return ~crc;
}
