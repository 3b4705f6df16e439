#include "guest/library/strings.h"

#include <vector>

constexpr i32 longest = guest_ram_size - 1;

// The 68000 takes about this long for each character or long that it handles.
static i32 spend_for(i32 steps) {
    spend(2 * steps);
    return steps;
}

i32 strlen(text string) {
    i32 length = 0;
    while (length < longest && string[length]) length++;
    return spend_for(length);
}

i32 strncmp(text a, text b, i32 length) {
    for (i32 i = 0; i < length; i++) {
        const u8 in_a = a[i], in_b = b[i];
        if (in_a != in_b || !in_a) return spend_for(i), in_a - in_b;
    }
    return 0;
}
i32 strcmp(text a, text b) { return strncmp(a, b, longest); }

text strchr(text string, i32 character) {
    const i32 length = strlen(string);
    for (i32 i = 0; i <= length; i++)
        if (string[i] == static_cast<char>(character)) return string + i;
    return nullptr;
}

i32 find_text(text in, text what, i32 from) {
    constexpr i32 most = 10'000; // or a text without an end would be searched for hours
    const i32 last = std::min(strlen(in), most), length = strlen(what);
    for (i32 i = from; i >= 1 && i - 1 + length <= last; i++)
        if (!strncmp(in + (i - 1), what, length)) return i;
    return 0;
}

text strcpy(text to, text from) {
    memcpy(bytes_of(*to), bytes_of(*from), strlen(from) + 1);
    return to;
}

text strncpy(text to, text from, i32 size) {
    const i32 length = std::min(strlen(from), size);
    memcpy(bytes_of(*to), bytes_of(*from), length);
    memset(bytes_of(to[length]), 0, size - length);
    return to;
}

text strcat(text to, text from) {
    strcpy(to + strlen(to), from);
    return to;
}

static u32 block_size(i32 size) { return std::min(static_cast<u32>(size), guest_ram_size); }

static bool lies_in_one_piece(u32 address, u32 size) {
    return (address & (guest_ram_size - 1)) + size <= guest_ram_size;
}

pointer<u8> memcpy(pointer<u8> to, pointer<u8> from, i32 size) {
    const u32 count = block_size(size);
    if (lies_in_one_piece(to.address, count) && lies_in_one_piece(from.address, count)) {
        std::memmove(ram_at(to.address), ram_at(from.address), count);
    } else {
        std::vector<u8> bytes(count);
        load_bytes(bytes.data(), from.address, count);
        store_bytes(to.address, bytes.data(), count);
    }
    spend_for(count / 4);
    return to;
}

pointer<u8> memset(pointer<u8> to, i32 value, i32 size) {
    const u32 count = block_size(size);
    for (u32 i = 0; i < count; i++) to[i] = static_cast<u8>(value);
    spend_for(count / 4);
    return to;
}
