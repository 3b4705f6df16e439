#include <gtest/gtest.h>

#include "runtime/machine/cpu.h"
#include "tests/support/fresh_machine.h"

TEST(GuestMemory, WrapsItsAddressesButNotItsValues) {
    fresh_machine();
    store(0x12000001, 0x01020304);
    EXPECT_EQ(load(0x000001), 0x01020304u);
    store<u8>(0, 0xFF);
    EXPECT_EQ(load(0xFFFFFE), 0u);

    const u8 bytes[] = {1, 2, 3, 4};
    store_bytes(0xFFFFFE, bytes, 4);
    EXPECT_EQ(load<u16>(0), 0x0304);
    u8 read[4];
    load_bytes(read, 0xFFFFFFFE, 4);
    EXPECT_EQ(read[3], 4);
}
