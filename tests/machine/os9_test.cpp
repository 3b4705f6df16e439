/*
 * Asks a fresh machine's kernel for one byte and expects the address where the pool starts.
 */
#include <gtest/gtest.h>

#include "runtime/machine/memory.h"
#include "runtime/machine/os9.h"
#include "tests/support/fresh_machine.h"

constexpr u32 return_address = 0x1000;
static u32 call(os9_code code) { return os9_syscall(code, return_address); }

TEST(Pool, Smoke) {
    fresh_machine();
    cpu.d[0] = 1;
    call(F_SRqMem);
    EXPECT_EQ(cpu.a[2], os9_pool_start);
}
