#include "runtime/machine/cpu.h"

#include <algorithm>
#include <cstdlib>

#include "runtime/machine/dispatch.h"
#include "runtime/machine/log.h"

void guest_ram_init() {
    constexpr std::size_t size = guest_ram_size + guest_ram_spare;
    if (guest_ram) std::memset(guest_ram, 0, size);
    else guest_ram = static_cast<u8 *>(std::calloc(size, 1));
    if (!guest_ram) log_fatal("no memory for the guest machine");
}

void load_bytes(void *to, u32 address, u32 count) {
    u8 *out = static_cast<u8 *>(to);
    while (count) {
        address &= guest_ram_size - 1;
        const u32 piece = std::min(count, guest_ram_size - address);
        std::memcpy(out, guest_ram + address, piece);
        out += piece, address += piece, count -= piece;
    }
}

void store_bytes(u32 address, const void *from, u32 count) {
    const u8 *in = static_cast<const u8 *>(from);
    while (count) {
        address &= guest_ram_size - 1;
        const u32 piece = std::min(count, guest_ram_size - address);
        std::memcpy(guest_ram + address, in, piece);
        in += piece, address += piece, count -= piece;
    }
}

void cpu_exception(int vector, u32 address) {
    log_fatal("CPU exception %d at %06x (%s)", vector, address, disp_symbol_for(address));
}

void cpu_a5_check_fail(u32 address) {
    log_fatal("A5 changed (%08x, expected %08x) at %06x", cpu.a[5], expected_a5, address);
}

bool cpu_invincible_hook() { return invincible_flag && cpu.d[1] == 0; }
