// The lists of files are sorted by name, by date or by size, and what is equal by the other two. Saved games go by the name
// of their game instead of the file's.

#include "guest/save_manager/save_manager.h"

// A text that fills its field ends there. (If it went on into the next file, no order would be the last one.)
template <u32 Length> static i32 compare_texts(const array<char, Length> &a, const array<char, Length> &b) {
    const auto [in_a, in_b] =
        std::mismatch(a.items, a.items + Length - 1, b.items, [](char x, char y) { return x && x == y; });
    return static_cast<i8>(*in_a) - static_cast<i8>(*in_b);
}

static i32 compare(file_entry &a, file_entry &b, i32 key) {
    switch (key) {
    case by_day: return std::memcmp(a.date.items, b.date.items, 3);
    case by_time: return std::memcmp(a.date.items, b.date.items, 5);
    case by_size: return std::memcmp(&a.size, &b.size, 4);
    case by_name: return compare_texts(a.name, b.name);
    case by_game: return compare_texts(a.kind, b.kind);
    case by_title: return compare_texts(a.title, b.title);
    default: return 0;
    }
}

static bool are_reversed(file_entry &a, file_entry &b, std::initializer_list<i32> keys, i32 ascending) {
    for (const i32 key : keys) {
        if (key == nothing_more) return false;
        if (const i32 order = compare(a, b, key)) return ascending & 1 ? order > 0 : order < 0;
        ascending >>= 1;
    }
    return false;
}

// Files far apart are exchanged first, then nearer ones, until nothing is left to exchange between neighbours.
i32 sort_files(pointer<file_list> list, i32 first, i32 second, i32 third, i32 ascending) {
    if (!list || !list->count) return -1;
    const i32 count = std::min(+list->count, most_files);
    for (i32 gap = count / 2; gap > 0; gap /= 2) {
        for (bool again = true; again;) {
            again = false;
            for (i32 i = 0; i + gap < count; i++) {
                file_entry &a = list->files[i], &b = list->files[i + gap];
                spend(60);
                if (!are_reversed(a, b, {first, second, third}, ascending)) continue;
                std::swap(a, b);
                again = true;
            }
        }
    }
    return 0;
}
GUEST_LEAF(sort_files, nvrui + 0x68E0);

void sort_all_files(i32 column) {
    constexpr struct {
        sort_key keys[3];
        i32 ascending;
    } orders[] = {
        {{by_name, by_size, by_day}, 0b101},
        {{by_day, by_size, by_name}, 0b101},
        {{by_size, by_day, by_name}, 0b110}
    };
    const auto &[keys, ascending] = chosen_from(orders, column);
    for (const auto &list : {+nvrui_unknown_files, +nvrui_game_files, +nvrui_program_files}) {
        const auto key = [&](i32 n) { return keys[n] == by_name && list == nvrui_game_files ? by_game : keys[n]; };
        sort_files(list, key(0), key(1), key(2), ascending);
    }
}
