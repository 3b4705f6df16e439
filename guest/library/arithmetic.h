// The 32-bit arithmetic that the 68000 has no instructions for. C++ functions simply write a * b and a / b.
#pragma once
#include "runtime/machine/cpu.h"

i32 multiply(i32 a, i32 b);
i32 divide(i32 dividend, i32 divisor);    // toward zero
i32 remainder(i32 dividend, i32 divisor); // with the dividend's sign
u32 divide_unsigned(u32 dividend, u32 divisor);
