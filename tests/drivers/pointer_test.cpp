// The pointer and the graphics cursor, and the signals that a field sends.
#include <gtest/gtest.h>

#include <algorithm>
#include <vector>

#include "runtime/drivers/video.h"
#include "runtime/machine/host.h"
#include "runtime/machine/os9_tables.h"
#include "tests/disc/test_disc.h"
#include "tests/support/fresh_machine.h"
#include "tests/support/video_call.h"

namespace {

using numbers = std::vector<u32>;

// Counts the signals that reach the main process in each field. The inputs are played one per
// field, and the result has one number for each.
class FieldSignals : public testing::Test {
  protected:
    void SetUp() override { fresh_machine_with(test_disc()); }
    // Of fields with this input
    static numbers signals(std::initializer_list<pointer_input> inputs) {
        os9_process &process = kernel.processes.main;
        // Emptying the queue first makes signals[0] the first signal of this call, whatever
        // earlier calls have left.
        process.signal_count = 0;
        numbers counts;
        for (const auto &input : inputs) {
            const i32 before = process.signal_count;
            host_pointer_input = input;
            video_field();
            counts.push_back(process.signal_count - before);
        }
        return counts;
    }
};

// Gives x in the high word and y in the low one. The same call leaves the buttons in D0, so a test
// that checks them has to do so after this and before another call.
u32 position() {
    cpu.d[2] = PT_Coord;
    EXPECT_EQ(video_getstat(SS_PT), 0);
    return cpu.d[1];
}

TEST_F(FieldSignals, ThePointerTellsOfMovementsAndOfChangedButtons) {
    const auto hand = [](i32 dx, i32 dy, i32 button1, i32 button2) { return pointer_input{dx, dy, button1, button2}; };
    const pointer_input still{};
    video_call(SS_PT, PT_SSig, {0x8123});
    // A button counts when it changes, not while it is held, and a movement together with a press
    // sends one signal, not two. The request stays in force from field to field. The final
    // position of 379, 241 follows from a start at 384, 240 with the movements -5 and +1.
    EXPECT_EQ(signals({still, hand(0, 0, 1, 0), hand(0, 0, 1, 0), still, hand(-5, 0, 0, 0), hand(0, 1, 0, 1),
                       hand(0, 0, 0, 1)}),
              (numbers{0, 1, 0, 1, 1, 1, 0}));
    EXPECT_EQ(kernel.processes.main.signals[0], 0x8123u);
    EXPECT_EQ(position(), 379u << 16 | 241);
    EXPECT_EQ(cpu.d[0], 0x8002u);

    video_call(SS_PT, PT_Pos, {3u << 16 | 0xFFF0}); // y -16, which the next field corrects
    // The first field takes x from 3 to -7, which is corrected to 0. The second cannot move the
    // pointer any further, yet the movement itself still sends a signal. The button is held
    // throughout and adds none.
    EXPECT_EQ(signals({hand(-10, 0, 0, 1), hand(-10, 0, 0, 1)}), (numbers{1, 1}));
    EXPECT_EQ(position(), 0u);

    video_call(SS_PT, PT_Relea);
    EXPECT_EQ(signals({hand(-10, 0, 0, 0)}), (numbers{0}));
    EXPECT_EQ(video_call(SS_PT, 5), os9_unknown_service);
    EXPECT_EQ(ptr_setstat(SS_GC), os9_unknown_service);
}

TEST_F(FieldSignals, TheLineSignalPassesOverAsManyInstructionsAsAsked) {
    // Asks for signal 77 after count instructions, then runs four fields. A request is used up by
    // its signal, so at most one field shows a 1.
    const auto fields_until_signal = [](u32 count) {
        video_call(SS_DC, DC_SSig, {77, count});
        return signals({{}, {}, {}, {}});
    };
    EXPECT_EQ(fields_until_signal(0), (numbers{0, 0, 0, 0})); // no program runs

    video_call(SS_DC, DC_CrFCT, {0, 1});
    video_call(SS_DC, DC_WrFI, {1, 0, 0x60000000});
    video_call(SS_DC, DC_Exec, {1, 0});
    EXPECT_EQ(fields_until_signal(0), (numbers{1, 0, 0, 0}));
    // The program has one signal instruction per field: two are passed over, and the third field
    // sends.
    EXPECT_EQ(fields_until_signal(2), (numbers{0, 0, 1, 0}));
    video_call(SS_DC, DC_Exec, {1, 1}); // both planes run it, and one field has two
    // With two instructions per field the fourth one, after three passed over, is the second of
    // field two.
    EXPECT_EQ(fields_until_signal(3), (numbers{0, 1, 0, 0}));
    // Requested and taken back before a field has run, so nothing is sent although the program
    // still runs.
    video_call(SS_DC, DC_SSig, {77, 0});
    video_call(SS_DC, DC_Relea);
    EXPECT_EQ(signals({{}}), (numbers{0}));
}

// ---- graphics cursor

class GraphicsCursor : public testing::Test {
  protected:
    // Each pattern word 0x8001 sets just the first and the last of 16 pixels, so a row shows both
    // its place and its width. A0 stays at the pattern, where the later GC_Ptn calls read it.
    void SetUp() override {
        fresh_machine();
        cpu.a[0] = 0x8000;
        for (u32 i = 0; i < 64; i++) store<u16>(0x8000 + 2 * i, 0x8001);
        video_call(SS_GC, GC_Col, {0x80800080}); // bright magenta
        video_call(SS_GC, GC_Show);
    }
    static void set_pattern(i32 x, i32 y, u32 rows, u32 mode) {
        video_call(SS_GC, GC_Ptn, {0, 16 << 16 | rows, mode});
        // The mask keeps a negative y from spilling its sign into the half that holds x.
        video_call(SS_GC, GC_Pos, {static_cast<u32>(x) << 16 | (y & 0xFFFF)});
    }
    // Where the next picture has the cursor's colour: y * 1000 + x
    static std::vector<int> drawn() {
        video_field();
        std::vector<int> places;
        for (int y = 0; y < frame_height; y++)
            for (int x = 0; x < frame_width; x++)
                if (frame_buffer[y * frame_width + x] == 0xFF00FF) places.push_back(y * 1000 + x);
        return places;
    }
};

TEST_F(GraphicsCursor, IsDrawnInThreeSizes) {
    using places = std::vector<int>;
    set_pattern(100, 20, 2, 0); // pixels twice as wide, a line for each row
    EXPECT_EQ(drawn(), (places{10100, 10101, 10130, 10131, 11100, 11101, 11130, 11131}));
    set_pattern(100, 20, 2, 1);
    EXPECT_EQ(drawn(), (places{10100, 10115, 11100, 11115}));
    set_pattern(100, 20, 3, 2); // half-lines
    EXPECT_EQ(drawn(), (places{10100, 10115, 11100, 11115}));

    set_pattern(760, 478, 4, 0); // cut at the picture's edges
    EXPECT_EQ(drawn(), (places{239760, 239761}));
    set_pattern(-1, -3, 3, 1);
    EXPECT_EQ(drawn(), places{14}); // rows at half-lines -3, -1 and 1: the latter two on line 0

    video_call(SS_GC, GC_Org, {10 << 16 | 2});
    video_call(SS_GC, GC_Ptn, {5 << 16, 16 << 16 | 1, 1}); // hotspot 5, 0
    video_call(SS_GC, GC_Pos, {0});
    EXPECT_EQ(drawn(), (places{1005, 1020}));
    video_call(SS_GC, GC_Hide);
    EXPECT_EQ(drawn(), places{});
}

TEST_F(GraphicsCursor, KeepsSixteenPixelsOfUpToThirtyTwoRows) {
    // At a width of 32 a row takes four bytes. The high word, its first 16 pixels, is kept; the
    // 0xFFFF would show up if the wrong half were.
    for (u32 row = 0; row < 40; row++) store(0x8000 + 4 * row, row << 16 | 0xFFFF);
    video_call(SS_GC, GC_Ptn, {0, 32 << 16 | 40, 0});
    EXPECT_EQ(video.cursor.rows, 32);
    for (u32 row = 0; row < 32; row++) EXPECT_EQ(video.cursor.pattern[row], row);
}

TEST_F(GraphicsCursor, BlinksInUnitsOfTwelveFields) {
    const auto fields_lit = [](u32 blink) {
        video_call(SS_GC, GC_Blnk, {blink});
        video.field_counter = 0xFFFFFFFF; // the next field is number 0
        std::vector<int> lengths;
        // Collects the lengths of runs with the same visibility, not which of them were lit.
        // Starting from -1 makes the first field open a run.
        for (int field = 0, before = -1; field < 48; field++) {
            video_field();
            if (video_cursor_overlay.visible != before) lengths.push_back(0);
            before = video_cursor_overlay.visible;
            lengths.back()++;
        }
        return lengths;
    };
    EXPECT_EQ(fields_lit(0x0101), (std::vector{12, 12, 12, 12}));
    // The high byte gives the length of the first phase and the low byte that of the second: 2 *
    // 12 fields, then 12, and the 48 fields end after 12 of the next round. A low byte of 0, or
    // the top bit as in 0x8101, means no blinking.
    EXPECT_EQ(fields_lit(0x0201), (std::vector{24, 12, 12}));
    EXPECT_EQ(fields_lit(0x8101), std::vector{48});
    EXPECT_EQ(fields_lit(0x0100), std::vector{48});
}

TEST_F(GraphicsCursor, IsLeftToTheFrontEndWhenThatAsks) {
    set_pattern(100, 20, 1, 1);
    defer_cursor = true;
    EXPECT_TRUE(drawn().empty());
    EXPECT_TRUE(video_cursor_overlay.visible);
    std::vector<u32> copy(frame_buffer, std::end(frame_buffer));
    // The field has filled in the overlay without drawing it; drawing it into a copy gives the two
    // pixels of the single row.
    video_draw_cursor(copy.data(), video_cursor_overlay);
    EXPECT_EQ(std::ranges::count(copy, 0xFF00FFu), 2);
}

} // namespace
