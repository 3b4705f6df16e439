// The picture against a slow model of the display controller, which goes pixel by pixel: random display programs over
// random memory find what single cases do not.
#include <gtest/gtest.h>

#include <algorithm>
#include <cstring>
#include <numeric>
#include <random>
#include <vector>

#include "runtime/drivers/video.h"
#include "runtime/machine/host.h"
#include "tests/support/fresh_machine.h"
#include "tests/support/video_call.h"

namespace {

// The registers that a plane's program sets last from line to line, and decode() turns them into
// one line of pixels. Of these only the address also moves on by itself.
struct plane {
    u32 address = 0, display = 0;
    int weight = 63, mosaic = 0, mosaic_on = 0;
    u32 key = 0, mask = 0, dyuv_start = 0, bank = 0;

    // Columns are counted at double resolution, so a normal pixel fills two of the 768 and mix()
    // can treat every coding alike.
    u32 coding, pixels[768];
    u8 transparency[768];
};

// Input for both sides of the comparison: model::field() walks it directly, and the free execute()
// hands the same words to the driver. Tables count from 1 and rows from 0.
struct display_programs {
    std::vector<u32> field[2];
    int first_table[2], first_row[2];
    std::vector<std::vector<u32>> tables; // rows of eight instructions; the first has id 1
};

// The registers carry over from field to field, so one model has to follow the driver through all
// rounds. field() is the way in: on each line it runs a row of instructions for each plane,
// decodes plane 0, then plane 1, and mixes the two.
struct model {
    u32 clut[256] = {}, icm = 0, tcr = 0, plane_order = 0, backdrop = 0, regions[8] = {};
    plane planes[2];
    int flags[2];

    static u8 byte(u32 address) { return guest_ram[address & 0xFFFFFF]; }

    // Takes one instruction from the program of plane p. Some codes act on whichever plane runs
    // them, some count only in plane 0's program, and some differ by plane: 0xC4 in plane 1's
    // program changes nothing. A code that matches no line here, such as 0x10, is ignored.
    void execute(int p, u32 word) {
        const u32 op = word >> 24, v = word & 0xFFFFFF;
        plane &own = planes[p];
        if (op >= 0x40 && op <= 0x4F) own.address = v;
        if (op >= 0x78 && op <= 0x7F) own.display = v;
        // The bank belongs to the plane but the colour table is shared: with bank 2, code 0x85
        // sets entry 2 * 64 + 5 = 133.
        if (op >= 0x80 && op <= 0xBF) clut[own.bank * 64 + op - 0x80] = v;
        if (op == 0xC3) own.bank = v & 3;
        if (p == 0) {
            if (op == 0xC0) icm = v;
            if (op == 0xC1) tcr = v;
            if (op == 0xC2) plane_order = v;
            if (op >= 0xD0 && op <= 0xD7) regions[op - 0xD0] = v;
            if (op == 0xD8) backdrop = v & 0xF;
        }
        if (op == (p == 0 ? 0xC4 : 0xC6)) own.key = v;
        if (op == (p == 0 ? 0xC7 : 0xC9)) own.mask = v;
        if (op == (p == 0 ? 0xCA : 0xCB)) own.dyuv_start = v;
        if (op == (p == 0 ? 0xD9 : 0xDA)) own.mosaic = v & 0xFF, own.mosaic_on = v >> 23 & 1;
        if (op == (p == 0 ? 0xDB : 0xDC)) own.weight = v & 0x3F;
    }

    // Makes the current line of one plane and leaves the address behind the last byte read, where
    // the next line starts unless an instruction moves it. Coding 0 returns early: the address
    // stays, and transparent() hides the plane whatever its pixels hold.
    void decode(int p) {
        plane &own = planes[p];
        const u32 coding = own.coding = (p == 0 ? icm : icm >> 8) & 0xF;
        std::fill_n(own.transparency, 768, 0);
        if (coding == 0) return;
        // Codings 3 and 11 take the upper half of the table on plane 1, coding 4 takes it on
        // either plane if bit 22 is set. Where the offset is 128 the index has at most seven bits,
        // so it stays within the 256 entries.
        const u32 offset = (coding == 3 || coding == 11) && p == 1 ? 128 : coding == 4 && icm & 1 << 22 ? 128 : 0;
        const u32 *colours = this->clut + offset;
        u32 a = own.address;
        const auto both = [&](int x, u32 colour) { own.pixels[2 * x] = own.pixels[2 * x + 1] = colour; };

        // Run lengths are tested before the codings, so they apply to every coding but 0. A byte
        // with its top bit set is followed by a count: 0x85 0x03 gives three pixels of colour 5,
        // and a count of 0 fills the rest of the line. A run that is too long is cut at the line's
        // end.
        if ((own.display & 3) == 2) {
            for (int x = 0, runs = 0; x < 384 && runs < 2000; runs++) {
                const u8 b = byte(a++);
                int n = 1;
                if (b & 0x80) n = byte(a++);
                if (n == 0) n = 384 - x;
                for (; n > 0 && x < 384; n--, x++) {
                    both(x, colours[b & 0x7F]);
                    // With coding 11 one byte holds two narrow pixels of three bits each: 0x35
                    // gives colours 3 and 5 side by side.
                    if (coding == 11) own.pixels[2 * x] = colours[b >> 4 & 7], own.pixels[2 * x + 1] = colours[b & 7];
                }
            }
        } else if (coding == 1 && p == 1) {
            for (int x = 0; x < 384; x++) {
                // The high byte comes from plane 0's address, which decode(0) has already moved on
                // unless plane 0 has coding 0. That is why plane 0 must be decoded first. The top
                // bit of the pair becomes the transparency bit, the other fifteen are the colour.
                const u32 high = byte(planes[0].address + x), w = high << 8 | byte(a++);
                both(x, (w >> 10 & 0x1F) << 19 | (w >> 5 & 0x1F) << 11 | (w & 0x1F) << 3);
                own.transparency[2 * x] = own.transparency[2 * x + 1] = high >> 7;
            }
        } else if (coding == 1 || coding == 3 || coding == 4) {
            for (int x = 0; x < 384; x++) both(x, colours[byte(a++) & (coding == 1 ? 0xFF : 0x7F)]);
        } else if (coding == 5) {
            const u8 d[16] = {0, 1, 4, 9, 16, 27, 44, 79, 128, 177, 212, 229, 240, 247, 252, 255};
            // Every line starts afresh from the start value; nothing is carried over from the line
            // above.
            int y = own.dyuv_start >> 16 & 0xFF, u = own.dyuv_start >> 8 & 0xFF, v = own.dyuv_start & 0xFF;
            for (int x = 0; x < 384; x += 2) {
                const u8 b0 = byte(a++), b1 = byte(a++);
                // Sums wrap at 256, which is how a value can fall: adding 255 to 100 gives 355 %
                // 256 = 99. Two bytes make two pixels that share one new u and v; the first pixel
                // takes the mean of the old and new ones.
                const int u2 = (u + d[b0 >> 4]) % 256, y1 = (y + d[b0 & 15]) % 256;
                const int v2 = (v + d[b1 >> 4]) % 256, y2 = (y1 + d[b1 & 15]) % 256;
                both(x, dyuv(y1, (u + u2) >> 1, (v + v2) >> 1));
                both(x + 1, dyuv(y2, u2, v2));
                u = u2, v = v2, y = y2;
            }
        } else if (coding == 11 && (own.display >> 8 & 3) == 1) {
            // Here each half byte is one narrow column, so a line takes 384 bytes; in the branch
            // below it fills two columns and a line takes 192.
            for (int x = 0; x < 768; x += 2, a++)
                own.pixels[x] = colours[byte(a) >> 4], own.pixels[x + 1] = colours[byte(a) & 15];
        } else if (coding == 11) {
            for (int x = 0; x < 384; x += 2, a++) both(x, colours[byte(a) >> 4]), both(x + 1, colours[byte(a) & 15]);
        } else {
            // The remaining codings give zeros and read no memory, but the plane still counts as
            // shown and can cover the other one.
            std::fill_n(own.pixels, 768, 0);
        }
        own.address = a & 0xFFFFFF;
    }

    static u32 dyuv(int y, int u, int v) {
        // Green is worked out from red and blue before they are clamped. With u = v = 128 all
        // three equal y; with y = 100, u = 128, v = 228 they are 237, 30 and 100.
        const int r = y + (v - 128) * 1371 / 1000, b = y + (u - 128) * 1733 / 1000;
        const int g = (1000 * y - 299 * r - 114 * b) / 587;
        return std::clamp(r, 0, 255) << 16 | std::clamp(g, 0, 255) << 8 | std::clamp(b, 0, 255);
    }

    bool transparent(int p, u32 pixel, int x) const {
        if (planes[p].coding == 0) return true;
        const plane &own = planes[p];
        // Only the upper six bits of each channel are compared, and bits set in the mask are left
        // out: pixel 0x132233 matches key 0x102030. A mask of 0xFFFFFF matches any colour.
        const bool key = ((pixel ^ own.key) & ~own.mask & 0xFCFCFC) == 0, bit = planes[p].transparency[x];
        switch ((p == 0 ? tcr : tcr >> 8) & 0xF) {
        case 0: return true;
        case 1: return key;
        case 2: return bit;
        case 3: return flags[0] == 1;
        case 4: return flags[1] == 1;
        case 5: return flags[0] == 1 || key;
        case 6: return flags[1] == 1 || key;
        case 9: return !key;
        case 10: return !bit;
        case 11: return flags[0] == 0;
        case 12: return flags[1] == 0;
        case 13: return flags[0] == 0 || !key;
        case 14: return flags[1] == 0 || !key;
        }
        // Codes 7, 8 and 15 end here: the plane is never see-through.
        return false;
    }

    void mix(int y, u32 *row) {
        int weight[2] = {planes[0].weight, planes[1].weight}, factor[2];
        for (int p : {0, 1}) factor[p] = planes[p].mosaic_on ? planes[p].mosaic : 1;
        const u32 level = backdrop & 8 ? 235 : 126;
        if (y == 0) flags[0] = flags[1] = 0;
        int order[8];
        std::iota(order, order + 8, 0);
        // Regions act from left to right, whatever their index. The sort is stable, so of two at
        // the same column the higher index comes last and wins.
        std::stable_sort(order, order + 8, [&](int a, int b) { return (regions[a] & 0x3FF) < (regions[b] & 0x3FF); });
        u32 held[2] = {};
        int entered = 0;
        for (int x = 0; x < 768; x++) {
            for (; entered < 8 && static_cast<int>(regions[order[entered]] & 0x3FF) <= x; entered++) {
                const int index = order[entered];
                const u32 region = regions[index];
                // Bit 23 lets the region set a flag to its bit 20. With bit 19 of icm set the
                // index picks the flag, 0 to 3 for the first and 4 to 7 for the second; otherwise
                // the region's bit 16 does.
                if (region >> 23 & 1) flags[icm >> 19 & 1 ? index >= 4 : region >> 16 & 1] = region >> 20 & 1;
                if ((region >> 21 & 3) == 2) weight[0] = region >> 10 & 63;
                if ((region >> 21 & 3) == 3) weight[1] = region >> 10 & 63;
            }
            u32 pixel[2];
            bool see_through[2];
            for (int p : {0, 1}) {
                pixel[p] = planes[p].pixels[x];
                if (factor[p] > 1) {
                    // A factor of 3 takes a new pixel at columns 0, 6, 12 and so on. Column 0
                    // always takes one, so nothing is held over from the line above.
                    if (x / 2 % factor[p] == 0 && x % 2 == 0) held[p] = pixel[p];
                    pixel[p] = held[p];
                }
                // The key is compared with the held pixel, while the transparency bit is that of
                // column x itself.
                see_through[p] = transparent(p, pixel[p], x);
            }
            // Only the low three bits count, so 9 puts plane 1 in front just as 1 does.
            const int front = (plane_order & 7) == 1;
            u32 colour = 0;
            for (int shift : {16, 8, 0}) {
                const int behind = backdrop >> shift / 8 & 1 ? level : 16;
                int part[2], sum;
                // The weight scales the distance from black, which is 16: a channel of 142 at
                // weight 32 becomes 32 * 126 / 63 + 16 = 80. The cast to int matters, as channels
                // below 16 give a negative distance.
                for (int p : {0, 1}) part[p] = weight[p] * (static_cast<int>(pixel[p] >> shift & 0xFF) - 16) / 63 + 16;
                if (!(tcr >> 23 & 1)) {
                    // Both parts contain the black level, so one 16 is taken off again.
                    sum = (see_through[0] ? 16 : part[0]) + (see_through[1] ? 16 : part[1]) - 16;
                    if (see_through[0] && see_through[1]) sum = behind;
                } else {
                    sum = !see_through[front] ? part[front] : !see_through[!front] ? part[!front] : behind;
                }
                // Stretches 16 to 235 over the full range: 16 becomes 0, 126 becomes 128 and 235
                // becomes 255.
                colour |= std::clamp((std::clamp(sum, 0, 255) - 16) * 255 / 219, 0, 255) << shift;
            }
            row[x] = colour;
        }
    }

    std::string notes[240]; // of each line, for whoever looks for a fault
    u32 addresses[240];

    void field(const display_programs &programs, u32 *picture) {
        int table[2], row[2];
        for (int p : {0, 1}) {
            // Both field programs run to their end before the first line. A link among these words
            // does nothing, because execute() does not know it.
            for (u32 word : programs.field[p]) execute(p, word);
            table[p] = programs.first_table[p], row[p] = programs.first_row[p];
        }
        for (int y = 0; y < 240; y++) {
            for (int p : {0, 1}) {
                // Without a valid table the plane gets no more instructions in this field, and its
                // lines are drawn with the registers as they are. Running past the last row has
                // the same effect.
                if (table[p] < 1 || table[p] > static_cast<int>(programs.tables.size())) continue;
                const auto &words = programs.tables[table[p] - 1];
                const int at = 8 * row[p]++;
                if (at >= static_cast<int>(words.size())) continue;
                for (int column = 0; column < 8; column++) {
                    const u32 word = words[at + column];
                    // A link such as 0x20002005 goes on at table 2, row 5, but only from the next
                    // line: the rest of this row still runs. It has to come after the row was
                    // counted up, or it would be off by one.
                    if (word >> 28 == 2) table[p] = word >> 12 & 0xFFF, row[p] = word & 0xFFF;
                    else execute(p, word);
                }
            }
            // Noted after the line's instructions and before decode() moves the address on.
            addresses[y] = planes[0].address;
            char note[80];
            std::snprintf(note, sizeof note, "image coding %06x, transparency %06x", icm, tcr);
            notes[y] = note;
            decode(0);
            decode(1);
            mix(y, picture + 768 * y);
        }
    }
};

class Picture : public testing::Test {
  protected:
    // The fixed seed lets a failing round be repeated.
    std::mt19937 random{1};
    u32 any(u32 limit) { return random() % limit; }
    // A value listed twice is drawn twice as often.
    u32 one_of(std::initializer_list<u32> values) { return values.begin()[any(static_cast<u32>(values.size()))]; }

    // As guests write them: most things plain, some odd.
    u32 any_instruction() {
        const auto coding = [&] { return one_of({0, 1, 1, 3, 4, 5, 11, any(16)}); };
        // Half of the colours are one of 16 greys, so that pixels and keys often meet; among
        // 24-bit random colours they hardly would.
        const auto colour = [&] { return any(2) ? random() & 0xFFFFFF : 0x101010 * any(16); };
        switch (any(24)) {
        // Addresses close to the top make a line run over the end of the 24-bit range.
        case 0: return 0x40000000 | one_of({any(1 << 24), 0xFFFFFF - any(400)});
        case 1: return 0x78000000 | one_of({0, 0, 2, 0x100, any(1 << 24)});
        case 2: return 0xC0000000 | coding() | coding() << 8 | any(2) << 19 | any(2) << 22;
        case 3: return 0xC1000000 | any(16) | any(16) << 8 | any(2) << 23;
        case 4: return 0xC2000000 | one_of({0, 1, 2, 9});
        case 5: return 0xC3000000 | any(4);
        case 6: return one_of({0xC4000000, 0xC6000000}) | colour();
        case 7: return one_of({0xC7000000, 0xC9000000}) | one_of({0, 0, 0xFFFFFF, any(1 << 24)});
        case 8: return one_of({0xCA000000, 0xCB000000}) | any(1 << 24);
        case 9:
        case 10: return (0xD0 + any(8)) << 24 | one_of({0, 0, any(1 << 24), any(1 << 24) & ~1});
        case 11: return 0xD8000000 | any(16);
        case 12: return one_of({0xD9000000, 0xDA000000}) | one_of({0, 0, 1 << 23}) | one_of({any(5), any(256)});
        case 13: return one_of({0xDB000000, 0xDC000000}) | one_of({63, 63, any(64)});
        // One in twenty is a link. Only three tables exist and none has 300 rows, so many links
        // lead to no table or past the end of one.
        case 14: return any(20) ? 0x10000000 : 0x20000000 | one_of({1, 2, 3, any(70)}) << 12 | any(300);
        case 15: return random();
        default: return (0x80 + any(64)) << 24 | colour();
        }
    }
    std::vector<u32> any_instructions(u32 count) {
        std::vector<u32> words(count);
        for (u32 &word : words) word = any_instruction();
        return words;
    }
    display_programs any_programs() {
        display_programs programs;
        for (int p : {0, 1}) {
            programs.field[p] = any_instructions(60);
            programs.first_table[p] = 1 + any(3), programs.first_row[p] = any(50);
        }
        // With 60 to 299 rows, some tables end before the 240 lines do.
        for (int table = 0; table < 3; table++) programs.tables.push_back(any_instructions((60 + any(240)) * 8));
        return programs;
    }
};

// Gives them to the driver as a guest does, and runs them from the next field on.
void execute(const display_programs &programs) {
    // Leaves the words in guest memory and their address in a0 for the write call that follows.
    // This overwrites some of the random memory, which does not matter as the model reads the same
    // memory.
    const auto put = [](const std::vector<u32> &words) {
        constexpr u32 buffer = 0x8000;
        for (u32 i = 0; i < words.size(); i++) store(buffer + 4 * i, words[i]);
        cpu.a[0] = buffer;
        return static_cast<u32>(words.size());
    };
    for (u32 id = 1; id <= programs.tables.size(); id++) {
        const u32 rows = put(programs.tables[id - 1]) / 8;
        // Deleting first lets the new table take the same id in every round, which the links in
        // the programs rely on.
        video_call(SS_DC, DC_DlLCT, {id});
        video_call(SS_DC, DC_CrLCT, {0, rows, 1});
        video_call(SS_DC, DC_WrLCT, {id, 0, 0, rows, 8});
    }
    for (u32 p : {0, 1}) {
        const u32 length = put(programs.field[p]);
        video_call(SS_DC, DC_DlFCT, {p + 1});
        video_call(SS_DC, DC_CrFCT, {p, length, 0});
        video_call(SS_DC, DC_WrFCT, {p + 1, 0, length});
        video_call(SS_DC, DC_FLnk,
                   {p + 1, static_cast<u32>(programs.first_table[p]), static_cast<u32>(programs.first_row[p])});
    }
    video_call(SS_DC, DC_Exec, {1, 2});
}

TEST_F(Picture, FollowsTheModelForAnyDisplayProgram) {
    fresh_machine();
    for (u32 i = 0; i < guest_ram_size; i += 4) store(i, random());
    // Kept across the rounds, because the driver's registers also outlast a change of programs.
    model slow;
    std::vector<u32> expected(frame_width * frame_height), before;
    for (int round = 0; round < 30; round++) {
        const display_programs programs = any_programs();
        execute(programs);
        // The same field runs twice from this state, first skipped and then drawn. Skipping may
        // save the drawing but must leave the same state and line table.
        const video_state start = video;

        before.assign(frame_buffer, std::end(frame_buffer));
        skip_render = true;
        video_field();
        skip_render = false;
        EXPECT_TRUE(std::ranges::equal(before, frame_buffer)) << "the skipped field drew something";
        const video_state skipped = video;
        const video_line_table skipped_lines = video_line_info;

        video = start;
        video_field();
        EXPECT_EQ(std::memcmp(&skipped, &video, sizeof video), 0);
        EXPECT_EQ(std::memcmp(&skipped_lines, &video_line_info, sizeof skipped_lines), 0);

        slow.field(programs, expected.data());
        const auto place = std::mismatch(expected.begin(), expected.end(), frame_buffer).first - expected.begin();
        const auto line = place / frame_width;
        // Stops at the first difference, as later rounds would build on it; the message reads the
        // arrays only when place lies within them.
        ASSERT_EQ(place, frame_width * frame_height)
            << "round " << round << ", line " << line << ", pixel " << place % frame_width << std::hex << ": "
            << frame_buffer[place] << " instead of " << expected[place] << ", with " << slow.notes[line];
        EXPECT_TRUE(std::ranges::equal(slow.addresses, video_line_info.address));
    }
}

} // namespace
