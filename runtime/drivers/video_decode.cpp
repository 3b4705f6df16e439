// From guest memory to pixels: a function for each image coding.
#include <emmintrin.h>

#include <algorithm>
#include <cstring>

#include "runtime/drivers/video_state.h"

// A line of data, which may go on at address 0.
struct line_data {
    u8 bytes[384];
    explicit line_data(u32 address) { load_bytes(bytes, address, sizeof bytes); }
};

// Both halves of the colour table hold pictures of 128 colours.
static const u32 *colours_of(int plane, u32 coding) {
    const bool upper_half = coding == coding_clut7_either_half
                                ? video.regs.icm & icm_upper_half
                                : plane == 1 && (coding == coding_clut7 || coding == coding_clut4);
    return video.regs.clut + (upper_half ? 128 : 0);
}

// ---- run lengths: a byte for a pair of pixels; with bit 7 set, another byte counts the pairs, and 0 fills the line

constexpr int pairs_per_line = 384;

template <class Draw> static u32 walk_runs(u32 address, Draw draw) {
    for (int x = 0; x < pairs_per_line;) {
        // Multiplied, since the processor cannot foretell whether a count follows, and would branch wrongly too often.
        const int code = *ram_at(address), has_count = code >> 7;
        int count = 1 + has_count * (*ram_at(address + 1) - 1);
        address += 1 + has_count;
        if (count == 0 || count > pairs_per_line - x) count = pairs_per_line - x;
        draw(x, count, code & 0x7F);
        x += count;
    }
    return address;
}

static u32 decode_rl7(decoded_line &line, const u32 *colours, u32 address) {
    line.width = 384;
    return walk_runs(address, [&](int x, int count, u32 code) {
        // Eight at once: what is too much is drawn over, or lies behind the line.
        for (const int end = x + count; x < end; x += 8) std::fill_n(line.pixels + x, 8, colours[code]);
    });
}

static u32 decode_rl3(decoded_line &line, const u32 *colours, u32 address) {
    line.width = 768;
    return walk_runs(address, [&](int x, int count, u32 code) {
        for (u32 *pair = line.pixels + 2 * x; count--; pair += 2)
            pair[0] = colours[code >> 4], pair[1] = colours[code & 7];
    });
}

// ---- a colour for each byte, or two

static void decode_clut(decoded_line &line, const u32 *colours, const line_data &data, u32 index_mask) {
    line.width = 384;
    for (int x = 0; x < 384; x++) line.pixels[x] = colours[data.bytes[x] & index_mask];
}

static void decode_clut4(decoded_line &line, const u32 *colours, const line_data &data, int bytes) {
    u32 pairs[256][2]; // the two pixels for each byte
    for (int left = 0; left < 16; left++)
        for (int right = 0; right < 16; right++)
            pairs[16 * left + right][0] = colours[left], pairs[16 * left + right][1] = colours[right];
    line.width = 2 * bytes;
    for (int i = 0; i < bytes; i++) std::memcpy(line.pixels + 2 * i, pairs[data.bytes[i]], sizeof pairs[0]);
}

// Takes the memory of both planes: A has the high bytes.
static void decode_rgb555(decoded_line &line, const line_data &high, const line_data &low) {
    line.width = 384;
    for (int x = 0; x < 384; x++) {
        const u32 word = high.bytes[x] << 8 | low.bytes[x];
        line.pixels[x] =
            (word >> 15) * transparency_bit | (word >> 10 & 31) << 19 | (word >> 5 & 31) << 11 | (word & 31) << 3;
    }
}

// ---- DYUV: luminance Y and colour U, V, as differences from pixel to pixel

constexpr u8 dyuv_difference[16] = {0, 1, 4, 9, 16, 27, 44, 79, 128, 177, 212, 229, 240, 247, 252, 255};

// Red, green and blue add up side by side in one number, 16 bits for each. Below green lies its fraction.
constexpr u64 side_by_side(i64 red, i64 green_65536ths, i64 blue) {
    return static_cast<u64>((blue << 48) + (red << 32) + green_65536ths);
}
constexpr u64 grey = side_by_side(1, 65536, 1);
constexpr int headroom = 256; // keeps each of them above 0 until all are cut to 0 to 255

static constexpr struct dyuv_tables {
    // Differences by the byte that codes them.
    u8 colour[256];
    u64 luminance[256]; // of red, green and blue alike

    // Red is Y and a part of V, blue is Y and a part of U. Green is what they leave of Y:
    //     (1000 Y - 299 red - 114 blue) / 587  =  Y - (299 part of V + 114 part of U) / 587
    // and comes a little more than exact, so that no sum falls short of a whole number.
    u64 of_u[512], of_v[512]; // by twice U and V, or by the sum of two that a pixel lies between

    constexpr dyuv_tables() : colour(), luminance(), of_u(), of_v() {
        for (int i = 0; i < 256; i++) {
            colour[i] = dyuv_difference[i >> 4];
            luminance[i] = dyuv_difference[i & 15] * grey;
        }
        for (int i = 0; i < 512; i++) {
            const i64 red = (i / 2 - 128) * 1371 / 1000, blue = (i / 2 - 128) * 1733 / 1000;
            of_u[i] = side_by_side(0, 1 - 65536 * 114 * blue / 587, blue);
            of_v[i] = side_by_side(red, 1 - 65536 * 299 * red / 587, 0) + headroom * grey;
        }
    }
} dyuv;

// Packing cuts each part to 0 to 255. Then blue has to go to the other end.
static __m128i to_pixels(__m128i first_two, __m128i next_two) {
    const __m128i room = _mm_set1_epi16(headroom);
    const __m128i four = _mm_packus_epi16(_mm_sub_epi16(first_two, room), _mm_sub_epi16(next_two, room));
    return _mm_or_si128(_mm_and_si128(four, _mm_set1_epi32(0xFFFF00)), _mm_srli_epi32(four, 24));
}

static void decode_dyuv(decoded_line &line, u32 start, const line_data &data) {
    u64 y = (start >> 16 & 0xFF) * grey;
    u32 u = start >> 8 & 0xFF, v = start & 0xFF;

    // Two bytes are two pixels, which share a colour: the first has what lies between it and the one before.
    const auto two_pixels = [&](int x) {
        const u8 first = data.bytes[x], second = data.bytes[x + 1];
        const u32 next_u = (u + dyuv.colour[first]) & 0xFF, next_v = (v + dyuv.colour[second]) & 0xFF;
        const u64 first_y = (y + dyuv.luminance[first]) & 0xFF * grey;
        y = (first_y + dyuv.luminance[second]) & 0xFF * grey;
        const __m128i of_u = _mm_set_epi64x(dyuv.of_u[2 * next_u], dyuv.of_u[u + next_u]);
        const __m128i of_v = _mm_set_epi64x(dyuv.of_v[2 * next_v], dyuv.of_v[v + next_v]);
        u = next_u, v = next_v;
        return _mm_add_epi64(_mm_set_epi64x(y, first_y), _mm_add_epi64(of_u, of_v));
    };

    line.width = 384;
    for (int x = 0; x < 384; x += 4) {
        const __m128i first_two = two_pixels(x), next_two = two_pixels(x + 2);
        _mm_store_si128(reinterpret_cast<__m128i *>(line.pixels + x), to_pixels(first_two, next_two));
    }
}

// ----

static bool is_run_length(const plane_regs &regs) { return (regs.display & run_length_mask) == run_length; }
static bool is_768_wide(const plane_regs &regs) { return (regs.display & clut4_width_mask) == clut4_768_pixels; }

static u32 bytes_per_line(const plane_regs &regs, u32 coding) {
    switch (coding) {
    case coding_clut8:
    case coding_clut7:
    case coding_clut7_either_half:
    case coding_dyuv: return 384;
    case coding_clut4: return is_768_wide(regs) ? 384 : 192;
    }
    return 0;
}

void video_skip_line(int plane) {
    plane_regs &regs = video.regs.planes[plane];
    const u32 coding = plane_coding(video.regs, plane);
    if (coding == coding_off) return;
    if (is_run_length(regs)) regs.line_address = walk_runs(regs.line_address, [](int, int, u32) {});
    else regs.line_address += bytes_per_line(regs, coding);
    regs.line_address &= guest_ram_size - 1;
}

void video_decode_line(int plane) {
    plane_regs &regs = video.regs.planes[plane];
    decoded_line &line = video_decoded[plane];
    const u32 coding = plane_coding(video.regs, plane);
    const u32 *colours = colours_of(plane, coding);
    const u32 address = regs.line_address;

    line.width = 0;
    if (coding == coding_off) return;
    if (is_run_length(regs)) {
        regs.line_address = (coding == coding_clut4 ? decode_rl3 : decode_rl7)(line, colours, address);
        regs.line_address &= guest_ram_size - 1;
        return;
    }
    switch (coding) {
    case coding_clut8:
        if (plane == 0) decode_clut(line, colours, line_data(address), 0xFF);
        else decode_rgb555(line, line_data(video.regs.planes[0].line_address), line_data(address));
        break;
    case coding_clut7:
    case coding_clut7_either_half: decode_clut(line, colours, line_data(address), 0x7F); break;
    case coding_dyuv: decode_dyuv(line, regs.dyuv_start, line_data(address)); break;
    case coding_clut4: decode_clut4(line, colours, line_data(address), bytes_per_line(regs, coding)); break;
    default: line.width = 384, std::fill_n(line.pixels, line.width, 0);
    }
    regs.line_address = (address + bytes_per_line(regs, coding)) & (guest_ram_size - 1);
}
