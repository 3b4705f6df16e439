// The 68000 as all guest code has it: registers, flags, memory and the clock. Translated functions, the interpreter, the
// kernel and the drivers read and write them directly; there is nothing between.
//
// Below them, the arithmetic whose flags are too long a story to tell at every use.
#pragma once
#include <cstdint>
#include <cstring>
#include <type_traits>

using u8 = std::uint8_t;
using u16 = std::uint16_t;
using u32 = std::uint32_t;
using u64 = std::uint64_t;
using i8 = std::int8_t;
using i16 = std::int16_t;
using i32 = std::int32_t;
using i64 = std::int64_t;

// A save state holds this record as it is.
struct cpu_state {
    u32 d[8], a[8]; // a[7] is the stack pointer, and the only one
    u32 pc;
    u8 x, n, z, v, c; // 0 or 1; after a system call, c tells that it failed
    u8 sr_upper;
    u8 reserved[6];
    i64 guest_clock;    // instructions executed since the start: the only time there is
    i64 guest_deadline; // the clock value at which the next timed event is due
    i32 cpu_yield_flag; // guest code must return to the run loop
    i32 reserved_too;
};
static_assert(sizeof(cpu_state) == 104);
inline cpu_state cpu;

constexpr i64 guest_clock_rate = 355'000; // a second
constexpr i64 field_period = 5'916;       // a picture, 60 of them a second
constexpr i64 sector_period = 4'733;      // a sector of the disc, 75 of them a second

inline u32 expected_a5;      // what the running program must keep in A5, where its library checks it
inline bool invincible_flag; // the player keeps his energy

// ---- memory

// 16 MiB. A value or a picture that starts in the last bytes reaches into the spare room behind them.
constexpr u32 guest_ram_size = 1 << 24, guest_ram_spare = 1 << 17;
inline u8 *guest_ram;
void guest_ram_init(); // all zeros; called again, it clears the same memory

inline u8 *ram_at(u32 address) { return guest_ram + (address & (guest_ram_size - 1)); }

// The host is little-endian, the guest big-endian.
template <class T> constexpr T swap_bytes(T value) {
    if constexpr (sizeof(T) == 4) return static_cast<T>(__builtin_bswap32(static_cast<u32>(value)));
    else if constexpr (sizeof(T) == 2) return static_cast<T>(__builtin_bswap16(static_cast<u16>(value)));
    else return value;
}

template <class T = u32> T load(u32 address) {
    T value;
    std::memcpy(&value, ram_at(address), sizeof value);
    return swap_bytes(value);
}
template <class T = u32> void store(u32 address, std::type_identity_t<T> value) {
    value = swap_bytes(value);
    std::memcpy(ram_at(address), &value, sizeof value);
}

inline void push(u32 value) { store(cpu.a[7] -= 4, value); }
inline u32 pop() { return load((cpu.a[7] += 4) - 4); }

// Any number of bytes, going on at address 0 behind the last one of guest memory.
void load_bytes(void *to, u32 address, u32 count);
void store_bytes(u32 address, const void *from, u32 count);

// ---- status register

inline u8 cpu_ccr() { return static_cast<u8>(cpu.x << 4 | cpu.n << 3 | cpu.z << 2 | cpu.v << 1 | cpu.c); }
inline void cpu_set_ccr(u32 ccr) {
    cpu.x = ccr >> 4 & 1;
    cpu.n = ccr >> 3 & 1;
    cpu.z = ccr >> 2 & 1;
    cpu.v = ccr >> 1 & 1;
    cpu.c = ccr & 1;
}

// N and Z tell what the result of an operation is like.
template <class T> T cpu_set_flags(T result, bool overflow = false, bool carry = false) {
    static_assert(std::is_unsigned_v<T>);
    cpu.n = result >> (8 * sizeof(T) - 1);
    cpu.z = result == 0;
    cpu.v = overflow;
    cpu.c = carry;
    return result;
}

// ---- arithmetic: (operand, count), the result in the low bits of what is returned, the flags in `cpu`

u32 cpu_asl(u32 operand, u32 count, int width); // 8, 16 or 32
u32 cpu_asl_b(u32 operand, u32 count);
u32 cpu_asl_w(u32 operand, u32 count);
u32 cpu_asl_l(u32 operand, u32 count);
u32 cpu_asr_b(u32 operand, u32 count);
u32 cpu_asr_w(u32 operand, u32 count);
u32 cpu_asr_l(u32 operand, u32 count);
u32 cpu_lsl_b(u32 operand, u32 count);
u32 cpu_lsl_w(u32 operand, u32 count);
u32 cpu_lsl_l(u32 operand, u32 count);
u32 cpu_lsr_b(u32 operand, u32 count);
u32 cpu_lsr_w(u32 operand, u32 count);
u32 cpu_lsr_l(u32 operand, u32 count);
u32 cpu_rol_b(u32 operand, u32 count);
u32 cpu_rol_w(u32 operand, u32 count);
u32 cpu_rol_l(u32 operand, u32 count);
u32 cpu_ror_b(u32 operand, u32 count);
u32 cpu_ror_w(u32 operand, u32 count);
u32 cpu_ror_l(u32 operand, u32 count);
u32 cpu_roxl_b(u32 operand, u32 count);
u32 cpu_roxl_w(u32 operand, u32 count);
u32 cpu_roxl_l(u32 operand, u32 count);
u32 cpu_roxr_b(u32 operand, u32 count);
u32 cpu_roxr_w(u32 operand, u32 count);
u32 cpu_roxr_l(u32 operand, u32 count);

void cpu_divs_w(int data_register, u32 divisor, u32 address); // the address is for the report of a zero divisor
void cpu_divu_w(int data_register, u32 divisor, u32 address);
u8 cpu_abcd(u8 destination, u8 source);
u8 cpu_sbcd(u8 destination, u8 source);

// ---- what ends the program, and what the game asks

[[noreturn]] void cpu_exception(int vector, u32 address);
[[noreturn]] void cpu_a5_check_fail(u32 address);
bool cpu_invincible_hook(); // the routine that takes energy from the player returns at once
