/*
 * Calls the video driver as a guest does, with a function number and arguments, and checks the
 * error code, D0 and guest memory. Each test starts on a fresh machine with A0 at a transfer
 * buffer, through which blocks of table entries go in and out. The dc helper is for calls that
 * have to succeed; expected errors are checked with video_call itself. Much of the attention goes
 * to ranges that lie partly outside a table, which are cut and not refused.
 */
#include <gtest/gtest.h>

#include <numeric>
#include <vector>

#include "runtime/machine/os9.h"
#include "tests/support/fresh_machine.h"
#include "tests/support/video_call.h"

namespace {

constexpr u32 buffer = 0x8000;

class VideoCalls : public testing::Test {
  protected:
    void SetUp() override {
        fresh_machine();
        cpu.a[0] = buffer;
    }

    // The result in D0.
    static u32 dc(u32 function, std::initializer_list<u32> arguments) {
        // A fill value, so that a result left over from an earlier call cannot pass for the one
        // expected.
        cpu.d[0] = 0xDDDDDDDD;
        EXPECT_EQ(video_call(SS_DC, function, arguments), 0) << "function " << function;
        return cpu.d[0];
    }
    static std::vector<u32> longs(u32 count) {
        std::vector<u32> result;
        for (u32 i = 0; i < count; i++) result.push_back(load(buffer + 4 * i));
        return result;
    }
    static void put_longs(u32 count) { // 100, 101, ...
        for (u32 i = 0; i < count; i++) store(buffer + 4 * i, 100 + i);
    }
};

using numbers = std::vector<u32>;

TEST_F(VideoCalls, TablesHaveTheLowestFreeIds) {
    const struct {
        display_function create, remove;
        u32 count;
    } kinds[] = {
        {DC_CrFCT, DC_DlFCT, 31},
        {DC_CrLCT, DC_DlLCT, 63},
    };
    for (const auto &kind : kinds) {
        // Ids start at 1 and the tables are created until none is free. Of the two ids given back,
        // the lower one is handed out first, and removing 9 a second time neither fails nor frees
        // another id.
        for (u32 id = 1; id <= kind.count; id++) EXPECT_EQ(dc(kind.create, {0, 4, 1}), id);
        EXPECT_EQ(video_call(SS_DC, kind.create, {0, 4, 1}), os9_no_free_id);
        dc(kind.remove, {5});
        dc(kind.remove, {9});
        dc(kind.remove, {9}); // already gone
        EXPECT_EQ(dc(kind.create, {0, 4, 1}), 5u);
        EXPECT_EQ(dc(kind.create, {0, 4, 1}), 9u);
    }
}

TEST_F(VideoCalls, NamingATableThatIsNotThereIsAnError) {
    dc(DC_CrFCT, {0, 4});
    dc(DC_CrLCT, {0, 4, 1});
    // Table 1 exists in both kinds. Id 0 lies below the range, 2 inside it but not created, and
    // the others above it.
    for (u32 function : {DC_RdFCT, DC_WrFCT, DC_RdFI, DC_WrFI, DC_FLnk, DC_RdLCT, DC_WrLCT, DC_RdLI, DC_WrLI, DC_LLnk,
                         DC_Nop, DC_RdLRow, DC_WrLRow})
        for (u32 id : {0, 2, 64, 0xFFFF}) EXPECT_EQ(video_call(SS_DC, function, {id, 1, 1, 1, 1}), os9_bad_id);
    // Here the table to link from exists and only the target is bad.
    for (u32 id : {0, 2, 64}) {
        EXPECT_EQ(video_call(SS_DC, DC_FLnk, {1, id, 0}), os9_bad_id);
        EXPECT_EQ(video_call(SS_DC, DC_LLnk, {1, 0, id, 0}), os9_bad_id);
    }
}

TEST_F(VideoCalls, FieldTablesAreReadAndWrittenWhereTheyHaveEntries) {
    const u32 id = dc(DC_CrFCT, {0, 4});
    put_longs(4);
    dc(DC_WrFCT, {id, 2, 4});      // the last two are outside
    dc(DC_RdFCT, {id, 0xFFFF, 6}); // from -1 on
    // Entries outside the table keep their place in the buffer, but nothing is written there. The
    // first long, for entry -1, is still the 100 from put_longs, and the last, for entry 4, is the
    // 0 of fresh memory.
    EXPECT_EQ(longs(6), (numbers{100, no_operation, no_operation, 100, 101, 0}));

    dc(DC_WrFI, {id, 1, 0xC0000301});
    dc(DC_WrFI, {id, 4, 0xC0000301});
    EXPECT_EQ(dc(DC_RdFI, {id, 1}), 0xC0000301);
    EXPECT_EQ(dc(DC_RdFI, {id, 4}), 0u);

    // A length of 0x8000 is negative in 16 bits and gives an empty table just as 0 does. Running
    // one in a field has to do no harm.
    for (u32 length : {0, 0x8000}) {
        const u32 empty = dc(DC_CrFCT, {0, length});
        EXPECT_EQ(dc(DC_RdFI, {empty, 0}), 0u);
        dc(DC_Exec, {empty, 0});
        video_field();
    }
}

TEST_F(VideoCalls, LineTablesOfHalfResolutionHaveARowForTwoLines) {
    const u32 half = dc(DC_CrLCT, {0, 5, 0}), full = dc(DC_CrLCT, {0, 5, 1});
    EXPECT_EQ(video_lct[half].rows, 3);
    for (u32 id : {half, full}) {
        dc(DC_WrLI, {id, 4, 7, 0xDB000020});
        EXPECT_EQ(dc(DC_RdLI, {id, 4, 7}), 0xDB000020);
        EXPECT_EQ(dc(DC_RdLI, {id, 5, 7}), id == half ? 0xDB000020 : 0);
        EXPECT_EQ(dc(DC_RdLI, {id, 4, 8}), 0u);
    }
    dc(DC_LLnk, {half, 3, full, 3});
    EXPECT_EQ(dc(DC_RdLI, {half, 2, 7}), 0x20000003 | full << 12);
    const u32 program = dc(DC_CrFCT, {0, 1});
    dc(DC_FLnk, {program, half, 3});
    EXPECT_EQ(video_fct[program].linked_row, 1);
}

TEST_F(VideoCalls, BlocksOfLineTablesAreCutAtTheTablesEdges) {
    const u32 id = dc(DC_CrLCT, {0, 3, 1});
    put_longs(12);
    dc(DC_WrLCT, {id, 1, 6, 3, 4}); // of three lines and four columns two each are inside
    EXPECT_EQ(dc(DC_RdLCT, {id, 0, 6, 3, 2}), 6u);
    EXPECT_EQ(longs(6), (numbers{no_operation, no_operation, 100, 101, 104, 105}));
    EXPECT_EQ(dc(DC_RdLCT, {id, 0, 0xFFFE, 1, 0x7FFF}), 8u); // from column -2 on
    EXPECT_EQ(dc(DC_RdLCT, {id, 2, 0, 0x7FFF, 0x7FFF}), 8u);

    dc(DC_Nop, {id, 1, 6, 1, 1});
    EXPECT_EQ(dc(DC_RdLI, {id, 1, 6}), no_operation);
    EXPECT_EQ(dc(DC_RdLI, {id, 1, 7}), 101u);

    const u32 half = dc(DC_CrLCT, {0, 6, 0});
    put_longs(3);
    // Three rows written once are read back as six lines, each value twice. Asking for six rows
    // gives only the three that exist.
    dc(DC_WrLRow, {half, 0, 0, 3, 1}); // rows, not lines
    EXPECT_EQ(dc(DC_RdLCT, {half, 0, 0, 6, 1}), 6u);
    EXPECT_EQ(longs(6), (numbers{100, 100, 101, 101, 102, 102}));
    EXPECT_EQ(dc(DC_RdLRow, {half, 0, 0, 6, 1}), 3u);

    const u32 huge = dc(DC_CrLCT, {0, 0x7FFF, 1}); // its block goes round guest memory many times
    // Lines are 0x7FFF longs apart in the buffer, so the block spans almost 4 GB, about 256 times
    // guest memory. Only the eight columns of each line are copied and counted.
    EXPECT_EQ(dc(DC_RdLCT, {huge, 0, 0, 0x7FFF, 0x7FFF}), 0x7FFFu * 8);
}

TEST_F(VideoCalls, BuffersGoOnAtTheStartOfMemory) {
    const u32 id = dc(DC_CrFCT, {0, 2});
    dc(DC_WrFI, {id, 0, 0x11223344});
    cpu.a[0] = 0xFFFFFE;
    dc(DC_RdFCT, {id, 0, 1});
    EXPECT_EQ(load<u16>(0xFFFFFE), 0x1122);
    EXPECT_EQ(load<u16>(0), 0x3344);
    // Reads the long back from the same split address, two bytes at the top of memory and two at
    // the start.
    dc(DC_WrFCT, {id, 1, 1});
    EXPECT_EQ(dc(DC_RdFI, {id, 1}), 0x11223344u);
}

TEST_F(VideoCalls, ThereAreFifteenDrawingMaps) {
    std::vector<u32> addresses;
    for (u32 id = 1; id <= 15; id++) {
        ASSERT_EQ(video_call(SS_DM, DM_Creat), 0);
        EXPECT_EQ(load<u16>(cpu.a[0]), id);
        addresses.push_back(cpu.a[0]);
    }
    EXPECT_EQ(video_call(SS_DM, DM_Creat), os9_no_free_id);
    // Deleting 7 twice, or an id out of range, is no error. Only slot 7 becomes free, and the next
    // map gets its old address.
    for (u32 id : {7, 7, 0, 16, 0xFFFF}) EXPECT_EQ(video_call(SS_DM, DM_Delet, {id}), 0);
    ASSERT_EQ(video_call(SS_DM, DM_Creat), 0);
    EXPECT_EQ(cpu.a[0], addresses[6]) << "its memory was not given back";

    // Without memory a slot stays free, and nothing is written to address 0.
    video_call(SS_DM, DM_Delet, {3});
    // Map 3 is deleted first so that an id is free; otherwise the call would fail for want of an
    // id and not of memory. The loop then uses up what is left, including the memory of that map.
    while (os9_mem_alloc(64)) {}
    EXPECT_EQ(video_call(SS_DM, DM_Creat), os9_out_of_memory);
    EXPECT_EQ(load(0), 0u);
}

TEST_F(VideoCalls, WhatTheDriverDoesNotProvideIsAnErrorOrIgnored) {
    for (u32 code : {0x54, 0x55, 0x58}) EXPECT_EQ(video_call(code, 0), os9_unknown_service);
    // An unknown function of a known code succeeds, unlike an unknown code, and D0 comes back as
    // 0.
    EXPECT_EQ(video_call(SS_DC, 99), 0);
    EXPECT_EQ(video_call(SS_DM, 99), 0);
    EXPECT_EQ(dc(19, {}), 0u);

    dc(DC_CrFCT, {0, 1});
    cpu.d[2] = DC_RdFI, cpu.d[3] = 1, cpu.d[4] = 0;
    // Reading functions also work through getstat, with the table in D3 and the entry in D4, while
    // writing ones are refused there. A new table holds no_operation in its entries.
    EXPECT_EQ(video_getstat(SS_DC), 0);
    EXPECT_EQ(cpu.d[0], no_operation);
    cpu.d[2] = DC_WrFI;
    EXPECT_EQ(video_getstat(SS_DC), os9_unknown_service);
}

} // namespace
