// The picture against a slow model of the display controller that goes pixel by pixel: random registers over random
// memory find what single cases do not.
#include <gtest/gtest.h>

#include <algorithm>
#include <numeric>
#include <random>

#include "runtime/drivers/video.h"
#include "runtime/drivers/video_state.h"
#include "tests/support/fresh_machine.h"

namespace {

struct model {
    video_regs regs;
    int flags[2];
    struct {
        u32 coding, pixels[768];
        u8 transparency[768];
    } planes[2];

    static u8 byte(u32 address) { return guest_ram[address & 0xFFFFFF]; }

    void decode(int p) {
        auto &plane = planes[p];
        plane_regs &own = regs.planes[p];
        const u32 coding = plane.coding = (p == 0 ? regs.icm : regs.icm >> 8) & 0xF;
        std::fill_n(plane.transparency, 768, 0);
        if (coding == 0) return;
        const u32 offset = (coding == 3 || coding == 11) && p == 1 ? 128 : coding == 4 && regs.icm & 1 << 22 ? 128 : 0;
        const u32 *clut = regs.clut + offset;
        u32 a = own.line_address;
        const auto both = [&](int x, u32 colour) { plane.pixels[2 * x] = plane.pixels[2 * x + 1] = colour; };

        if ((own.display & 3) == 2) {
            for (int x = 0, runs = 0; x < 384 && runs < 2000; runs++) {
                const u8 b = byte(a++);
                int n = 1;
                if (b & 0x80) n = byte(a++);
                if (n == 0) n = 384 - x;
                for (; n > 0 && x < 384; n--, x++) {
                    both(x, clut[b & 0x7F]);
                    if (coding == 11) plane.pixels[2 * x] = clut[b >> 4 & 7], plane.pixels[2 * x + 1] = clut[b & 7];
                }
            }
        } else if (coding == 1 && p == 1) {
            for (int x = 0; x < 384; x++) {
                const u32 high = byte(regs.planes[0].line_address + x), w = high << 8 | byte(a++);
                both(x, (w >> 10 & 0x1F) << 19 | (w >> 5 & 0x1F) << 11 | (w & 0x1F) << 3);
                plane.transparency[2 * x] = plane.transparency[2 * x + 1] = high >> 7;
            }
        } else if (coding == 1 || coding == 3 || coding == 4) {
            for (int x = 0; x < 384; x++) both(x, clut[byte(a++) & (coding == 1 ? 0xFF : 0x7F)]);
        } else if (coding == 5) {
            const u8 d[16] = {0, 1, 4, 9, 16, 27, 44, 79, 128, 177, 212, 229, 240, 247, 252, 255};
            int y = own.dyuv_start >> 16 & 0xFF, u = own.dyuv_start >> 8 & 0xFF, v = own.dyuv_start & 0xFF;
            for (int x = 0; x < 384; x += 2) {
                const u8 b0 = byte(a++), b1 = byte(a++);
                const int u2 = (u + d[b0 >> 4]) % 256, y1 = (y + d[b0 & 15]) % 256;
                const int v2 = (v + d[b1 >> 4]) % 256, y2 = (y1 + d[b1 & 15]) % 256;
                both(x, dyuv(y1, (u + u2) >> 1, (v + v2) >> 1));
                both(x + 1, dyuv(y2, u2, v2));
                u = u2, v = v2, y = y2;
            }
        } else if (coding == 11 && (own.display >> 8 & 3) == 1) {
            for (int x = 0; x < 768; x += 2, a++)
                plane.pixels[x] = clut[byte(a) >> 4], plane.pixels[x + 1] = clut[byte(a) & 15];
        } else if (coding == 11) {
            for (int x = 0; x < 384; x += 2, a++) both(x, clut[byte(a) >> 4]), both(x + 1, clut[byte(a) & 15]);
        } else {
            std::fill_n(plane.pixels, 768, 0);
        }
        own.line_address = a & 0xFFFFFF;
    }

    static u32 dyuv(int y, int u, int v) {
        const int r = y + (v - 128) * 1371 / 1000, b = y + (u - 128) * 1733 / 1000;
        const int g = (1000 * y - 299 * r - 114 * b) / 587;
        return std::clamp(r, 0, 255) << 16 | std::clamp(g, 0, 255) << 8 | std::clamp(b, 0, 255);
    }

    bool transparent(int p, u32 pixel, int x) const {
        if (planes[p].coding == 0) return true;
        const plane_regs &own = regs.planes[p];
        const bool key = ((pixel ^ own.key) & ~own.key_mask & 0xFCFCFC) == 0, bit = planes[p].transparency[x];
        switch ((p == 0 ? regs.tcr : regs.tcr >> 8) & 0xF) {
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
        return false;
    }

    void mix(int y, u32 *row) {
        int weight[2] = {regs.planes[0].weight, regs.planes[1].weight}, factor[2];
        for (int p : {0, 1}) factor[p] = regs.planes[p].mosaic_on ? regs.planes[p].mosaic_factor : 1;
        const u32 level = regs.backdrop & 8 ? 235 : 126;
        if (y == 0) flags[0] = flags[1] = 0;
        int order[8];
        std::iota(order, order + 8, 0);
        std::stable_sort(order, order + 8,
                         [&](int a, int b) { return (regs.regions[a] & 0x3FF) < (regs.regions[b] & 0x3FF); });
        u32 held[2] = {};
        int entered = 0;
        for (int x = 0; x < 768; x++) {
            for (; entered < 8 && static_cast<int>(regs.regions[order[entered]] & 0x3FF) <= x; entered++) {
                const int index = order[entered];
                const u32 region = regs.regions[index];
                if (region >> 23 & 1) flags[regs.icm >> 19 & 1 ? index >= 4 : region >> 16 & 1] = region >> 20 & 1;
                if ((region >> 21 & 3) == 2) weight[0] = region >> 10 & 63;
                if ((region >> 21 & 3) == 3) weight[1] = region >> 10 & 63;
            }
            u32 pixel[2];
            bool see_through[2];
            for (int p : {0, 1}) {
                pixel[p] = planes[p].pixels[x];
                if (factor[p] > 1) {
                    if (x / 2 % factor[p] == 0 && x % 2 == 0) held[p] = pixel[p];
                    pixel[p] = held[p];
                }
                see_through[p] = transparent(p, pixel[p], x);
            }
            const int front = (regs.plane_order & 7) == 1;
            u32 colour = 0;
            for (int shift : {16, 8, 0}) {
                const int backdrop = regs.backdrop >> shift / 8 & 1 ? level : 16;
                int part[2], sum;
                for (int p : {0, 1}) part[p] = weight[p] * (static_cast<int>(pixel[p] >> shift & 0xFF) - 16) / 63 + 16;
                if (!(regs.tcr >> 23 & 1)) {
                    sum = (see_through[0] ? 16 : part[0]) + (see_through[1] ? 16 : part[1]) - 16;
                    if (see_through[0] && see_through[1]) sum = backdrop;
                } else {
                    sum = !see_through[front] ? part[front] : !see_through[!front] ? part[!front] : backdrop;
                }
                colour |= std::clamp((std::clamp(sum, 0, 255) - 16) * 255 / 219, 0, 255) << shift;
            }
            row[x] = colour;
        }
    }
};

class picture : public testing::Test {
  protected:
    void SetUp() override { fresh_machine(); }

    std::mt19937 random{1};
    u32 any(u32 limit) { return random() % limit; }
    template <class T> T one_of(std::initializer_list<T> values) { return values.begin()[any(values.size())]; }

    // Registers as guests set them: most things off, some things odd.
    void shuffle(video_regs &regs) {
        for (u32 &colour : regs.clut) colour = any(2) ? random() & 0xFFFFFF : 0x101010 * any(16);
        regs.icm = one_of<u32>({0, 1, 3, 4, 5, 11, any(16)}) | one_of<u32>({0, 1, 3, 4, 5, 11, any(16)}) << 8 |
                   any(2) << 19 | any(2) << 22;
        regs.tcr = any(16) | any(16) << 8 | any(2) << 23;
        regs.plane_order = any(3);
        regs.backdrop = any(16);
        const u32 region_count = one_of({0, 0, 1, 3, 8});
        for (u32 i = 0; i < 8; i++) {
            regs.regions[i] = i < region_count ? random() & 0xFFFFFF : 0;
            if (any(2)) regs.regions[i] &= ~1; // both halves of a pair on one side
        }
        for (plane_regs &plane : regs.planes) {
            plane.line_address = one_of({any(1 << 24), 0xFFFFFF - any(400)});
            plane.display = one_of<u32>({0, 0, 2, 0x100, any(1 << 24)});
            plane.weight = one_of<u32>({63, 63, any(64)});
            plane.mosaic_factor = one_of<u32>({0, 1, 2, 3, any(256)});
            plane.mosaic_on = any(3) == 0;
            plane.key = one_of({regs.clut[any(256)], any(1 << 24)});
            plane.key_mask = one_of<u32>({0, 0, 0xFFFFFF, any(1 << 24)});
            plane.dyuv_start = any(1 << 24);
        }
    }
};

TEST_F(picture, follows_the_model_for_any_registers) {
    for (u32 i = 0; i < guest_ram_size; i += 4) {
        const u32 word = random();
        std::memcpy(guest_ram + i, &word, 4);
    }
    model slow{};
    for (int round = 0; round < 3000; round++) {
        for (int y = 0; y < 3; y++) {
            shuffle(slow.regs);
            video.regs = slow.regs;
            for (int plane : {0, 1}) video_skip_line(plane);
            const u32 skipped[] = {video.regs.planes[0].line_address, video.regs.planes[1].line_address};
            video.regs = slow.regs;

            u32 expected[frame_width];
            for (int plane : {0, 1}) {
                slow.decode(plane);
                video_decode_line(plane);
            }
            slow.mix(y, expected);
            video_mix_line(y);
            for (int plane : {0, 1}) {
                ASSERT_EQ(video.regs.planes[plane].line_address, slow.regs.planes[plane].line_address);
                ASSERT_EQ(skipped[plane], slow.regs.planes[plane].line_address);
            }
            const u32 *row = frame_buffer + y * frame_width;
            const auto differs = std::mismatch(expected, expected + frame_width, row).first - expected;
            ASSERT_EQ(differs, frame_width)
                << std::hex << "round " << round << " line " << y << " icm " << slow.regs.icm << " tcr "
                << slow.regs.tcr << ": " << expected[differs] << ", not " << row[differs];
        }
    }
}

} // namespace
