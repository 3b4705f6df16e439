#include "guest/library/packed_text.h"

#include <algorithm>

// Every item begins with a code of 4 bits. 2 and more stand for a character of the table. Behind the others comes a
// character as it is: behind code 1 with all its 8 bits; behind code 0 with 7, and the eighth says that another such
// character follows without a code.
enum code { run_of_others, any_character, first_of_table };
constexpr int packed_characters = 12; // of the 14 in the table; the last two are only read
constexpr u8 run_goes_on = 0x80;
constexpr i32 most_bytes = 0xFFFF; // a saved game counts them in 16 bits

i32 pack_text(text from, pointer<u8> to, i32 count, text table) {
    i32 bits = 0;
    const auto put = [&](u32 value, int width) {
        for (; width > 0; bits++) {
            if (value >> --width & 1) to[bits / 8] |= 0x80 >> bits % 8;
            if (bits % 8 == 7) to[bits / 8 + 1] = 0;
        }
    };
    bool in_run = false;
    count = std::min(count, most_bytes);
    to[0] = 0;
    for (i32 i = 0; i < count; i++) {
        const u8 character = from[i];
        int place = 0;
        while (place < packed_characters && static_cast<u8>(table[place]) != character) place++;
        if (place < packed_characters) {
            put(first_of_table + place, packed_width);
            in_run = false;
            continue;
        }
        const bool starts_run = character < 0x80 && !in_run;
        if (character >= 0x80) put(any_character, packed_width);
        else if (starts_run) put(run_of_others, packed_width);
        else to[(bits - 8) / 8] |= run_goes_on >> bits % 8;
        put(character, 8);
        in_run = character < 0x80;
    }
    return bits / 8 + 1;
}

template <i32 bits_behind_run> i32 unpack_text(pointer<u8> from, text to, i32 size, text table, i32 width) {
    i32 bits = 0, count = 0;
    size = std::min(size, most_bytes);
    if (width < 1 || width > 7) return 0;
    const auto take = [&](int number, int behind = 0) { // -1 at the end
        if (bits + number + behind > 8 * size) return -1;
        int value = 0;
        for (; number > 0; number--, bits++) value = value << 1 | (from[bits / 8] >> (7 - bits % 8) & 1);
        return value;
    };
    for (bool in_run = false;;) {
        const int item = in_run ? run_of_others : take(width);
        if (item == -1) return count;
        if (item >= first_of_table) {
            to[count++] = table[item - first_of_table];
            continue;
        }
        const int character = take(8, in_run ? bits_behind_run : 0);
        if (character == -1) return count;
        in_run = item == run_of_others && character & run_goes_on;
        to[count++] = static_cast<char>(in_run ? character & ~run_goes_on : character);
    }
}
template i32 unpack_text<0>(pointer<u8> from, text to, i32 size, text table, i32 width);
template i32 unpack_text<1>(pointer<u8> from, text to, i32 size, text table, i32 width);
