#include <gtest/gtest.h>

#include "guest/main_game/tribes.h"
#include "tests/support/guest_run.h"

// What the message box calls: a printer that notes what it prints and where, and a button that is down for 5,000 units
// of time, up for 5,000, and so on. In the font letters are 19 pixels wide, which measures 10, and dots measure 1.

static void print(i32 column, i32 y, text line, i32, i32) {
    note(std::to_string(column) + "," + std::to_string(y) + ":" + read_text(line));
}
GUEST_LEAF(print, print_text);

static bool button_is_down() { return cpu.guest_clock / 5000 % 2 == 0; }

GUEST_FUNCTION(wait_for_press)
BEGIN:
    await_until(button_is_down());
END

GUEST_FUNCTION(wait_for_release)
BEGIN:
    await_until(!button_is_down());
END

static void shows(const std::string &message, const std::string &lines) {
    const guest_run box = run_guest(message_box.address, [&] {
        for (i32 i = 0; i < 256; i++) tribes_font_widths[i].pixels = i == '.' ? 1 : 19;
        cpu.d[0] = put_text(scratch, message).address;
    });
    EXPECT_EQ(box.notes, "clear|" + lines + "|click|");
    EXPECT_GE(box.cpu.guest_clock, 15000) << "a button that was down before does not close the box";
}

TEST(MessageBox, CentresItsTextOnOneLineOrTwo) {
    stand_in(clear_message_lines.address, "clear");
    stand_in(play_sound.address, "click");

    const std::string three_words = "ABCDEFGHI ABCDEFGHI ABCDEFGHI ", long_word = "ABCDEFGHIJKLMNOPQRST ";
    const std::string widest = "ABCDEFGHIJKLMNOPQRSTUVWXYZAB....";
    shows("", "20,9:");
    shows("TEN LETTER", "13,9:TEN LETTER");
    shows(widest, "2,9:" + widest);
    shows(widest + ".", "2,1:" + widest + ".|20,16:");
    shows(three_words + three_words, "1,1:" + three_words + "|1,16:" + three_words);
    shows(long_word + long_word + long_word, "6,1:" + long_word + "|-7,16:" + long_word + long_word);
}
