#include <gtest/gtest.h>

#include <numeric>

#include "guest/library/instructions.h"
#include "guest/space/picture.h"
#include "runtime/drivers/video_state.h"
#include "tests/support/guest_run.h"
#include "tests/support/space_display.h"

constexpr int rows = 240;
constexpr u32 picture = 0x200000;

// For each row of the display the line of the panel picture that it shows. At first it is the row's own.
struct shown_lines {
    std::array<u32, rows> lines;

    shown_lines() { std::iota(lines.begin(), lines.end(), 0); }

    void after(const function<void(i32, i32, i32)> &effect, std::array<u32, 3> middles, int frames) {
        const guest_run run = run_guest(effect.address, [&] {
            start_space_display();
            picture_a = picture;
            for (int i = 0; i < rows; i++) instruction(i) = line_start(picture + picture_width * lines[i]);
            cpu.d[0] = middles[0], cpu.d[1] = middles[1];
            push(middles[2]);
        });
        EXPECT_EQ(run.cpu.guest_clock / field_period, frames);
        for (int i = 0; i < rows; i++) lines[i] = (instruction(i) - line_start(picture)) / picture_width;
    }
    static u32 &instruction(int row) {
        return video_lct[display->line_table_a].entries[row * lct_columns + line_start_column];
    }
    void expect(int first_row, int last_row, u32 line) const {
        for (int row = first_row; row <= last_row; row++) EXPECT_EQ(lines[row], line) << "row " << row;
    }
};

TEST(PanelBands, HideBehindTheirEdges) {
    shown_lines lines;
    lines.after(hide_bands, {30, 0, 0}, 2);
    lines.expect(18, 18, 18);
    lines.expect(19, 29, 19);
    lines.expect(30, 41, 41);
    lines.expect(42, 42, 42);
}

TEST(PanelBands, UnrollAndRollBack) {
    shown_lines lines;
    lines.after(hide_bands, {100, 30, 0}, 2);
    lines.after(open_bands, {100, 30, 0}, 12);
    for (int row = 0; row < rows; row++) lines.expect(row, row, row);
    lines.after(close_bands, {0, 0, 30}, 12);
    lines.expect(19, 29, 19);
    lines.expect(30, 40, 40);
    lines.expect(41, 41, 41);
    lines.expect(100, 100, 100);
}
