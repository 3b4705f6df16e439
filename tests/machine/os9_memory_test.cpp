/*
 * Tests the memory that guest programs request and return. The first test keeps its own map of the
 * blocks taken and compares each new one with its neighbours there, while wrong returns are mixed
 * in. The second goes through the system calls and checks rounding, placement and refusals.
 */
#include <gtest/gtest.h>

#include <map>
#include <random>

#include "tests/support/fresh_machine.h"
#include "tests/support/system_call.h"

constexpr u32 pool_size = os9_pool_end - os9_pool_start;

// Requests and returns in random order, among them returns that no program has any right to make.
TEST(MemoryPool, GivesOutDisjointEmptyBlocksWhateverComesBack) {
    fresh_machine();
    std::mt19937 random(1);
    const auto up_to = [&](u32 n) { return static_cast<u32>(random() % n); };
    std::map<u32, u32> taken;
    std::pair<u32, u32> returned;

    for (int i = 0; i < 20'000; i++) {
        if (up_to(2)) {
            const u32 size = up_to(8) ? up_to(5'000) : up_to(2'000'000);
            u32 rounded;
            const u32 address = os9_mem_alloc(size, &rounded);
            if (!address) continue;
            ASSERT_GE(rounded, size);
            ASSERT_TRUE(address % 16 == 0 && address >= os9_pool_start && address + rounded <= os9_pool_end);
            const auto next = taken.lower_bound(address);
            ASSERT_TRUE(next == taken.end() || address + rounded <= next->first);
            ASSERT_TRUE(next == taken.begin() || std::prev(next)->first + std::prev(next)->second <= address);
            // Samples some 50 bytes of the block. It is then filled with 0xEE, so memory used
            // before must have been cleared to pass here.
            for (u32 at = 0; at < rounded; at += 1 + rounded / 50) ASSERT_EQ(load<u8>(address + at), 0);
            std::memset(ram_at(address), 0xEE, rounded);
            taken[address] = rounded;
            // Once a new block overlaps the one returned last, returning that again would free
            // memory in use, so it is forgotten.
            if (returned.first < address + rounded && address < returned.first + returned.second) returned = {};
        } else if (!taken.empty()) {
            const auto block = std::next(taken.begin(), up_to(static_cast<u32>(taken.size())));
            // The size may be up to 15 too small, and the whole block must still come back: 17
            // stands for 32.
            os9_mem_free(block->first, block->second - up_to(16));
            returned = *block;
            taken.erase(block);
        }
        switch (up_to(6)) {
        case 0: os9_mem_free(returned.first, returned.second); break; // twice
        case 1: os9_mem_free(up_to(os9_pool_start), random()); break;
        case 2: os9_mem_free(os9_pool_end - 16, 16 + up_to(1'000)); break;
        case 3: os9_mem_free(0xFFFFFFFF, up_to(500'000)); break; // what a program holds whose request has failed
        case 4: os9_mem_free(random(), 0); break;
        }
    }
    for (const auto &[address, size] : taken) os9_mem_free(address, size);
    // This succeeds only if all returned pieces have been joined.
    EXPECT_EQ(os9_mem_alloc(pool_size), os9_pool_start) << "all of it is one block again";
    EXPECT_EQ(os9_high_water, os9_pool_end);
}

TEST(MemoryPool, AnswersRequests) {
    fresh_machine();
    const struct {
        u32 size, rounded;
    } requests[] = {
        {0,          16     },
        {1,          16     },
        {16,         16     },
        {17,         32     },
        {0xFFFFFFFF, 0x40000}, // "as much as there is"
    };
    u32 next = os9_pool_start;
    for (const auto &request : requests) {
        cpu.d[0] = request.size;
        // Blocks of 16 bytes shift the next address, so both calls get their turn.
        EXPECT_EQ(system_call(next % 32 ? F_SRqMem : F_SRqCMem), 0);
        EXPECT_EQ(cpu.d[0], request.rounded);
        EXPECT_EQ(cpu.a[2], next);
        next += request.rounded;
    }
    // Rounding the last two up to 16 would overflow to 0, and the first no longer fits because
    // blocks are taken.
    for (const u32 too_large : {pool_size, 0xFFFFFFFEu, 0xFFFFFFF1u}) {
        cpu.d[0] = too_large;
        EXPECT_EQ(system_call(F_SRqMem), os9_out_of_memory);
    }
}
