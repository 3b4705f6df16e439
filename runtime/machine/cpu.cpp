#include "runtime/machine/cpu.h"

#include <algorithm>
#include <bit>
#include <cstdlib>

#include "runtime/machine/dispatch.h"
#include "runtime/machine/log.h"

void guest_ram_init() {
    constexpr std::size_t size = guest_ram_size + guest_ram_spare;
    if (guest_ram) std::memset(guest_ram, 0, size);
    else guest_ram = static_cast<u8 *>(std::calloc(size, 1));
    if (!guest_ram) log_fatal("no memory for the guest machine");
}

// What reaches beyond the end of guest memory goes on at its start: copy(piece, bytes before it, its size) is called for
// either part.
template <class Copy> static void copy_in_pieces(u32 address, u32 count, Copy copy) {
    for (u32 done = 0; done < count;) {
        const u32 place = (address + done) & (guest_ram_size - 1);
        const u32 size = std::min(count - done, guest_ram_size - place);
        copy(guest_ram + place, done, size);
        done += size;
    }
}

void load_bytes(void *to, u32 address, u32 count) {
    u8 *const out = static_cast<u8 *>(to);
    copy_in_pieces(address, count, [=](const u8 *piece, u32 done, u32 size) { std::memcpy(out + done, piece, size); });
}

void store_bytes(u32 address, const void *from, u32 count) {
    const u8 *const in = static_cast<const u8 *>(from);
    copy_in_pieces(address, count, [=](u8 *piece, u32 done, u32 size) { std::memcpy(piece, in + done, size); });
}

// ---- shifts and rotates
//
// All widths are worked out in 64 bits, where a count of up to 63 needs no special cases: the last bit shifted out is
// found right beside the result.

template <class T> constexpr int width = 8 * sizeof(T);

// Shifting puts the carry into X as well, unless nothing is shifted.
template <class T> static u32 set_shift_flags(T result, u32 count, u32 carry, bool overflow = false) {
    if (count) cpu.x = carry & 1;
    return cpu_set_flags(result, overflow, count && carry & 1);
}

template <class T> static u32 asl(T value, u32 count) {
    using signed_type = std::make_signed_t<T>;
    const u64 shifted = u64{value} << count;
    const auto result = static_cast<signed_type>(shifted);
    const bool sign_changed = static_cast<i64>(result) >> count != static_cast<signed_type>(value);
    return set_shift_flags(static_cast<T>(result), count, shifted >> width<T>, sign_changed);
}
template <class T> static u32 lsl(T value, u32 count) {
    const u64 shifted = u64{value} << count;
    return set_shift_flags(static_cast<T>(shifted), count, shifted >> width<T>);
}
template <class T> static u32 asr(T value, u32 count) {
    const i64 shifted = i64{static_cast<std::make_signed_t<T>>(value)} * 2 >> count;
    return set_shift_flags(static_cast<T>(shifted >> 1), count, shifted);
}
template <class T> static u32 lsr(T value, u32 count) {
    const u64 shifted = u64{value} * 2 >> count;
    return set_shift_flags(static_cast<T>(shifted >> 1), count, shifted);
}

template <class T> static u32 rol(T value, u32 count) {
    const T result = std::rotl(value, count % width<T>);
    return cpu_set_flags(result, false, count && result & 1);
}
template <class T> static u32 ror(T value, u32 count) {
    const T result = std::rotr(value, count % width<T>);
    return cpu_set_flags(result, false, count && result >> (width<T> - 1));
}

// X is one more bit, above the operand's.
template <class T> static u32 roxl(T value, u32 count) {
    constexpr u32 bits = width<T> + 1;
    const u64 whole = u64{cpu.x} << width<T> | value;
    const u64 rotated = whole << count % bits | whole >> (bits - count % bits);
    cpu.x = rotated >> width<T> & 1;
    return cpu_set_flags(static_cast<T>(rotated), false, cpu.x);
}
template <class T> static u32 roxr(T value, u32 count) {
    constexpr u32 bits = width<T> + 1;
    return roxl(value, bits - count % bits);
}

#define EACH_WIDTH(name)                                                                                               \
    u32 cpu_##name##_b(u32 operand, u32 count) { return name<u8>(operand, count); }                                    \
    u32 cpu_##name##_w(u32 operand, u32 count) { return name<u16>(operand, count); }                                   \
    u32 cpu_##name##_l(u32 operand, u32 count) { return name<u32>(operand, count); }
EACH_WIDTH(asl)
EACH_WIDTH(asr)
EACH_WIDTH(lsl)
EACH_WIDTH(lsr)
EACH_WIDTH(rol)
EACH_WIDTH(ror)
EACH_WIDTH(roxl)
EACH_WIDTH(roxr)
#undef EACH_WIDTH

u32 cpu_asl(u32 operand, u32 count, int width) {
    return (width == 8 ? cpu_asl_b : width == 16 ? cpu_asl_w : cpu_asl_l)(operand, count);
}

// ---- division and decimal arithmetic

// The quotient goes into the low word and the remainder into the high one. Too large a quotient leaves the register alone.
static void divide(u32 &data_register, i64 dividend, i32 divisor, i32 least, i32 greatest, u32 address) {
    if (!divisor) cpu_exception(5, address);
    const i64 quotient = dividend / divisor, remainder = dividend % divisor;
    cpu.c = 0;
    cpu.v = quotient < least || quotient > greatest;
    cpu.n = cpu.v || quotient & 0x8000;
    cpu.z = !quotient;
    if (!cpu.v) data_register = static_cast<u32>(remainder << 16 | (quotient & 0xFFFF));
}

void cpu_divs_w(int data_register, u32 divisor, u32 address) {
    u32 &d = cpu.d[data_register];
    divide(d, static_cast<i32>(d), static_cast<i16>(divisor), -0x8000, 0x7FFF, address);
}

void cpu_divu_w(int data_register, u32 divisor, u32 address) {
    u32 &d = cpu.d[data_register];
    divide(d, d, static_cast<u16>(divisor), 0, 0xFFFF, address);
}

// A chain of decimal operations leaves Z set only when every byte was zero.
static u8 set_decimal_flags(int result, bool carry) {
    const u8 byte = static_cast<u8>(result);
    cpu.x = cpu.c = carry;
    cpu.v = 0;
    cpu.n = byte >> 7;
    if (byte) cpu.z = 0;
    return byte;
}

u8 cpu_abcd(u8 destination, u8 source) {
    const int low = (destination & 0x0F) + (source & 0x0F) + cpu.x;
    const int sum = (destination & 0xF0) + (source & 0xF0) + low + (low > 9 ? 6 : 0);
    const bool carry = sum > 0x99;
    return set_decimal_flags(sum + (carry ? 0x60 : 0), carry);
}

u8 cpu_sbcd(u8 destination, u8 source) {
    const int low = (destination & 0x0F) - (source & 0x0F) - cpu.x;
    const int difference = (destination & 0xF0) - (source & 0xF0) + low - (low < 0 ? 6 : 0);
    const bool borrow = difference < 0;
    return set_decimal_flags(difference - (borrow ? 0x60 : 0), borrow);
}

// ---- what ends the program, and what the game asks

void cpu_exception(int vector, u32 address) {
    log_fatal("CPU exception %d at %06x (%s)", vector, address, disp_symbol_for(address));
}

void cpu_a5_check_fail(u32 address) {
    log_fatal("A5 changed (%08x, expected %08x) at %06x", cpu.a[5], expected_a5, address);
}

bool cpu_invincible_hook() { return invincible_flag && cpu.d[1] == 0; }
