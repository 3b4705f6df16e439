/*
 * Draws messages into plain pixel buffers and reads the colours back. host_osd_message sets the
 * text, and each host_osd_draw paints it once and uses up one picture of its time. The text keeps
 * to the part of the picture that is seen, so the tests vary that part as well as the size.
 */
#include "frontend/osd.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <string>
#include <vector>

constexpr u32 untouched = 0x123456, yellow = 0xFFFFE070, black = 0xFF000000;

TEST(Messages, StandAtTheBottomLeftInBlocksThatSuitThePicture) {
    // In blocks, from one to the left and above of where the text begins.
    constexpr int columns = 20, rows = 10;
    // # is the text and + its shadow, one block to the right and below. A ? would mean a block
    // whose opposite corners differ in colour.
    const std::string expected = "....................\n"
                                 "..###.........###...\n"
                                 ".#.++#..##...#.++#..\n"
                                 ".#+..#+.##+...+..#+.\n"
                                 ".#####+..++.....#.+.\n"
                                 ".#+++#+.##.....#.+..\n"
                                 ".#+..#+.##+.....+...\n"
                                 ".#+..#+..++....#....\n"
                                 "..+...+.........+...\n"
                                 "....................\n";
    // Both sizes come to 384 x 240 blocks: 768 / 2 by 240 / 1, and 1536 / 4 by 960 / 4. The third
    // case moves the text with the seen part.
    const struct {
        int width, height, block_width, block_height;
        pixel_rectangle seen;
    } sizes[] = {
        {768,  240, 2, 1, {0, 0, 768, 240}     },
        {1536, 960, 4, 4, {0, 0, 1536, 960}    },
        {1536, 960, 4, 4, {100, 120, 1336, 720}},
    };
    for (const auto &[width, height, block_width, block_height, seen] : sizes) {
        std::vector<u32> picture(width * height, untouched);
        host_osd_message("a%c?", ':');
        host_osd_draw(picture.data(), width, height, seen);

        std::string drawn;
        for (int row = 0; row < rows; row++, drawn += "\n") {
            for (int column = 0; column < columns; column++) {
                // The grid begins 7 blocks from the left and 17 above the lower edge of what is
                // seen, so the text itself begins at 8 and 16.
                const int x = seen.left + (7 + column) * block_width;
                const int y = seen.top + seen.height - (17 - row) * block_height;
                const u32 first = picture[y * width + x];
                const u32 last = picture[(y + block_height - 1) * width + x + block_width - 1];
                drawn += first != last ? '?' : first == yellow ? '#' : first == black ? '+' : '.';
            }
        }
        EXPECT_EQ(drawn, expected) << width << " wide, seen from " << seen.left;
    }
}

TEST(Messages, StayForTwoAndAHalfSecondsWhateverTheirLength) {
    constexpr int width = 768, height = 240;
    std::vector<u32> picture(width * height);
    // Each call draws and so takes one picture off the message's time. The buffer is filled anew,
    // or yellow from an earlier call would be counted.
    const auto is_drawn = [&] {
        std::ranges::fill(picture, untouched);
        host_osd_draw(picture.data(), width, height, {0, 0, width, height});
        return std::ranges::count(picture, yellow) > 0;
    };
    host_osd_message("%s", std::string(200, '\xFF').c_str()); // no characters of ours
    EXPECT_FALSE(is_drawn());
    host_osd_message("%s", std::string(200, 'W').c_str()); // much wider than the picture
    // 150 pictures at 60 a second are two and a half seconds. The new message starts the count
    // afresh, and the draw after these finds nothing left.
    for (int i = 0; i < 150; i++) ASSERT_TRUE(is_drawn()) << i;
    EXPECT_FALSE(is_drawn());
}

TEST(Messages, TakeMoreLinesWhereLittleIsSeen) {
    constexpr int width = 768, height = 240;
    const pixel_rectangle seen = {284, 20, 200, 200};
    std::vector<u32> picture(width * height, untouched);
    host_osd_message("a message that is much longer than a narrow window");
    host_osd_draw(picture.data(), width, height, seen);
    // Yellow is counted within the seen part and then in the whole picture. Equal counts mean that
    // no text went over the edge.
    int inside = 0;
    for (int y = seen.top; y < seen.top + seen.height; y++)
        inside += std::count(&picture[y * width + seen.left], &picture[y * width + seen.left + seen.width], yellow);
    EXPECT_GT(inside, 1000);
    EXPECT_EQ(std::ranges::count(picture, yellow), inside);
}
