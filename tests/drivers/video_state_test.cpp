/*
 * Fills the video driver's state by guest calls and checks what becomes of it in a save and in a
 * text dump. One function, video_state_io, both writes and reads, and the stream's reading flag
 * decides which. The tests therefore save the filled state, look at its bytes, restore it over
 * another state or damage it first. Each test starts with fill_state(), whose numbers come back in
 * the expected offsets and text.
 */
#include <gtest/gtest.h>

#include <cstring>

#include "runtime/drivers/video.h"
#include "runtime/machine/log.h"
#include "runtime/machine/save_stream.h"
#include "tests/support/fresh_machine.h"
#include "tests/support/video_call.h"
#include "tests/support/whole_file.h"

namespace {

// Two tables, linked, with something in every part of the state.
void fill_state() {
    // The new tables must both get id 1, which the calls below use, so the machine has to be
    // fresh.
    fresh_machine();
    video_call(SS_DC, DC_CrFCT, {1, 2, 3});
    video_call(SS_DC, DC_WrFI, {1, 1, 0x80123456});
    video_call(SS_DC, DC_CrLCT, {0, 3, 0});
    video_call(SS_DC, DC_WrLI, {1, 2, 7, 0xDB000020});
    video_call(SS_DC, DC_FLnk, {1, 1, 2});
    video_call(SS_DC, DC_Exec, {1, 0});
    video_call(SS_DC, DC_SSig, {5, 6});
    video_call(SS_DM, DM_Creat);
    video_call(SS_GC, GC_Ptn, {0, 16 << 16 | 1, 2});
    video_call(SS_PT, PT_SSig, {9});
    // Runs the programs once, so that colour 0 and the weight of 32 reach the registers and are
    // saved there too.
    video_field();
}

save_stream saved() {
    save_stream stream;
    video_state_io(stream);
    EXPECT_EQ(stream.error, 0);
    return stream;
}

// Takes the stream by value, so the caller's copy stays ready for writing out, comparing or
// restoring again.
int restore(save_stream stream) {
    stream.reading = 1;
    video_state_io(stream);
    return stream.error;
}

TEST(VideoState, LiesInTheFileAsItAlwaysHas) {
    fill_state();
    const save_stream stream = saved();
    const auto word = [&](std::size_t at) {
        // Copied out by bytes, since an offset into the stream need not be aligned for a u32.
        u32 value;
        std::memcpy(&value, &stream.data.at(at), sizeof value);
        return value;
    };
    // A free table takes only its head, 28 or 20 bytes. Table 0 of each kind is free, so table 1
    // starts one head further on.
    constexpr std::size_t free_fct = 7 * 4, free_lct = 5 * 4;
    // 32 heads and the three entries of table 1 come before the second kind: 896 + 12 + 20 = 928.
    const std::size_t fct = free_fct, lct = 32 * free_fct + 3 * 4 + free_lct;
    // 64 heads and 16 entries later, at 2252, the tables end and the rest of the state begins.
    const std::size_t rest = lct - free_lct + 64 * free_lct + 2 * 8 * 4;
    EXPECT_EQ(stream.data.size(), rest + 24 + 1156 + 112 + 4 + 64 + 24);
    const struct {
        std::size_t at;
        u32 value;
    } words[] = {
        {fct,                                 1                    }, // in use, plane, length, resolution, link, and a count of entries
        {fct + 4,                             1                    },
        {fct + 8,                             2                    },
        {fct + 12,                            3                    },
        {fct + 16,                            1                    },
        {fct + 20,                            1                    },
        {fct + 24,                            3                    },
        {fct + 32,                            0x80123456           },
        {lct,                                 1                    }, // in use, plane, rows, resolution, and a count of entries
        {lct + 8,                             2                    },
        {lct + 16,                            16                   },
        {lct + 20 + 15 * 4,                   0xDB000020           },
        {rest,                                1                    },
        {rest + 8,                            5                    }, // the signal's code, count and process
        {rest + 12,                           6                    },
        {rest + 16,                           1                    },
        {rest + 24,                           0x123456             }, // the first colour
        {rest + 24 + 1072 + 12,               32                   }, // plane A's weight
        {rest + 24 + 1156 + 4,                2                    }, // the cursor's mode
        {rest + 24 + 1156 + 112,              1                    }, // fields
        {rest + 24 + 1156 + 112 + 4 + 4,      video.drawing_maps[1]},
        {rest + 24 + 1156 + 112 + 4 + 64,     384                  }, // the pointer
        {rest + 24 + 1156 + 112 + 4 + 64 + 8, 9                    },
    };
    for (const auto &[at, value] : words) EXPECT_EQ(word(at), value) << "at " << at;
}

TEST(VideoState, ComesBackWithItsTables) {
    fill_state();
    const save_stream stream = saved();
    fresh_machine();
    video_call(SS_DC, DC_CrLCT, {0, 100, 0}); // what is there gives way
    ASSERT_EQ(restore(stream), 0);
    // Saving again must give the same bytes, which also shows that the larger table has left
    // nothing behind.
    EXPECT_EQ(saved().data, stream.data);
    // The restored tables must still run, not just look right.
    video_field();
    EXPECT_EQ(video.regs.planes[0].weight, 32);

    // Kept to see that the second restore writes into the same storage.
    const u32 *entries = video_lct[1].entries.data();
    ASSERT_EQ(restore(stream), 0);
    EXPECT_EQ(video_lct[1].entries.data(), entries) << "the same state again needs no new memory";
}

TEST(VideoState, DamagedTablesAreRefused) {
    fill_state();
    const save_stream stream = saved();
    for (std::size_t at : {28 + 8, 28 + 24, 32 * 28 + 12 + 20 + 8}) { // lengths and a count that do not fit the entries
        save_stream damaged = stream;
        // The third byte of a little-endian word: a length of 2 becomes 65538.
        damaged.data[at + 2] = 1;
        EXPECT_NE(restore(damaged), 0) << "at " << at;
    }
    save_stream cut = stream;
    // One byte too few must be noticed even though all tables are whole.
    cut.data.pop_back();
    EXPECT_NE(restore(cut), 0);
}

TEST(VideoState, IsWrittenAsText) {
    fill_state();
    video_dump_state();
    std::string colours;
    for (int line = 0; line < 16; line++) {
        colours += "clut";
        // The sum is zero only for the very first colour, the one that the field program set.
        for (int i = 0; i < 16; i++) colours += line + i ? " 000000" : " 123456";
        colours += "\n";
    }
    EXPECT_EQ(read_file<std::string>(saves_dir + "/video_state.txt"),
              "exec fct A 1 B 0  icm 000000 tcr 000000 porder 000000 backdrop 0\n"
              "transparent A 000000 B 000000  mask A 000000 B 000000\n" +
                  colours +
                  "FCT 1 plane 1 len 2 res 3 -> lct 1 line 1\n"
                  "  10000000\n"
                  "  80123456\n"
                  "LCT 1 plane 0 lines 2 res 0\n"
                  "    0: 10000000 10000000 10000000 10000000 10000000 10000000 10000000 10000000\n"
                  "    1: 10000000 10000000 10000000 10000000 10000000 10000000 10000000 db000020\n");
}

} // namespace
