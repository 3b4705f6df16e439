/*
 * Multiplies with wrapping to 32 bits and divides, raising the processor's exception for a zero
 * divisor.
 */
#include "guest/library/arithmetic.h"

constexpr int division_by_zero = 5; // the 68000's exception vector

i32 multiply(i32 a, i32 b) { return static_cast<i32>(static_cast<u32>(a) * static_cast<u32>(b)); }

i32 divide(i32 dividend, i32 divisor) {
    if (!divisor) cpu_exception(division_by_zero, cpu.pc);
    // In 64 bits -2147483648 / -1 does not overflow; the cast wraps it to -2147483648.
    return static_cast<i32>(i64{dividend} / divisor);
}

i32 remainder(i32 dividend, i32 divisor) {
    if (!divisor) cpu_exception(division_by_zero, cpu.pc);
    return static_cast<i32>(i64{dividend} % divisor);
}

u32 divide_unsigned(u32 dividend, u32 divisor) {
    if (!divisor) cpu_exception(division_by_zero, cpu.pc);
    return dividend / divisor;
}
