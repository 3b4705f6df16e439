// The 68000's addressing modes. An operand is made of the opcode and the words behind it, and can then be read and written
// without a thought to where it lies:
//
//     const ea<u16, predecrement> counter(pc, opcode); // -(An), a word
//     counter.write(counter.read() + 1);
//
// The mode is known when the program is compiled, so that little of this is left when it runs.
#pragma once
#include "runtime/machine/cpu.h"

template <class T> T fetch(u32 &pc) {
    const T value = load<T>(pc);
    pc += sizeof(T);
    return value;
}

// In the opcode's order. Those from absolute_word on are one mode there, told apart by the register.
enum mode : int {
    data,
    address,
    indirect,
    postincrement,
    predecrement,
    displaced,
    indexed,
    absolute_word,
    absolute_long,
    pc_displaced,
    pc_indexed,
    immediate,
};
constexpr int mode_count = immediate + 1;

inline u32 interp_ea_index(u32 base, u32 &pc) {
    const u16 extension = fetch<u16>(pc);
    const u32 n = extension >> 12 & 7, index = extension & 0x8000 ? cpu.a[n] : cpu.d[n];
    return base + static_cast<i8>(extension) + (extension & 0x800 ? index : static_cast<i16>(index));
}

// The number of its register lies at bit `At` of the opcode.
template <class T, mode Mode, int At = 0> struct ea {
    u32 place; // the register's number, an address in memory, or the immediate value

    ea(u32 &pc, u32 opcode) {
        const u32 n = opcode >> At & 7, base = pc;
        const u32 step = sizeof(T) == 1 && n == 7 ? 2 : sizeof(T); // the stack pointer stays even
        switch (Mode) {
        case data:
        case address: place = n; break;
        case indirect: place = cpu.a[n]; break;
        case postincrement: place = cpu.a[n], cpu.a[n] += step; break;
        case predecrement: place = cpu.a[n] -= step; break;
        case displaced: place = cpu.a[n] + fetch<i16>(pc); break;
        case indexed: place = interp_ea_index(cpu.a[n], pc); break;
        case absolute_word: place = fetch<i16>(pc); break;
        case absolute_long: place = fetch<u32>(pc); break;
        case pc_displaced: place = base + fetch<i16>(pc); break;
        case pc_indexed: place = interp_ea_index(base, pc); break;
        case immediate: place = sizeof(T) == 4 ? fetch<u32>(pc) : fetch<u16>(pc); break;
        }
    }
    T read() const {
        if constexpr (Mode == data) return static_cast<T>(cpu.d[place]);
        else if constexpr (Mode == address) return static_cast<T>(cpu.a[place]);
        else if constexpr (Mode == immediate) return static_cast<T>(place);
        else return load<T>(place);
    }
    void write(T value) const {
        constexpr u32 mask = static_cast<T>(~0u);
        if constexpr (Mode == address) cpu.a[place] = value;
        // Always the whole register: the host waits long for a number that was last written in parts.
        else if constexpr (Mode == data) cpu.d[place] ^= (cpu.d[place] ^ value) & mask;
        else store<T>(place, value);
    }
};

template <class T, int At> using data_register = ea<T, data, At>;
template <int At> using address_register = ea<u32, address, At>;

// A number from 1 to 8 in the opcode itself.
struct quick {
    u32 value;
    quick(u32 &, u32 opcode) : value((((opcode >> 9) - 1) & 7) + 1) {}
    u8 read() const { return static_cast<u8>(value); }
};
