// What lies in the player's NVRAM. To compare file names is the kernel's work. Ours does not provide it, so none matches.

#include "guest/launcher/saved_game.h"
#include "guest/library/strings.h"
#include "guest/library/system_calls.h"

// Walks the NVRAM directory once and, depending on the mode, adds up the space its files take,
// counts the names that begin with a pattern, or fills a list with the matching files. For the
// list, describe_nvram_file records what any file has, and describe_file goes on to read the
// header, kind and title of a saved game. The caller's list must have room for the matches, which
// a count beforehand can tell.
constexpr text nvram_directory{launcher + 0x2B92}, nvram_prefix{launcher + 0x2B97};
constexpr text saved_game_start{launcher + 0x2CE2};
constexpr i32 room_for_directory = 22, room_for_entry = 256;

// A file's descriptor: attributes, owner, and the date of its last change.
constexpr i32 descriptor_size = 8, descriptor_date = 3;
constexpr u8 is_directory = 0x80;

void describe_nvram_file(i32 path, nvram_directory_entry &file, i32 size, nvram_list_entry &entry) {
    guest_local<array<u8, descriptor_size>> descriptor;
    entry.size = size;
    read_descriptor(path, descriptor.value, descriptor_size);
    // Takes bytes 3 to 7, the last five of the eight that were read.
    for (int i = 0; i < 5; i++) entry.date[i] = descriptor.value[descriptor_date + i];
    strncpy(entry.name, file.name, sizeof entry.name - 1);
    // A directory stays in the list, but with an empty name.
    if (descriptor.value[0] & is_directory) entry.name[0] = 0;
    entry.kind[0] = entry.title[0] = 0;
    entry.status = no_saved_game;
}

static i32 describe_file(i32 path, pointer<nvram_directory_entry> file, i32 size, pointer<nvram_list_entry> entry) {
    describe_nvram_file(path, *file, size, *entry);
    // Only the first six characters decide. Other files return 0 and keep the status
    // no_saved_game.
    if (compare_name(file->name, saved_game_start, 6) != 0) return 0;

    guest_local<nvram_save_record> record;
    const saved_game game(&record.value);
    game->path = path;
    // Set before anything is read, so that each early return below leaves the entry marked as
    // damaged.
    entry->status = damaged_game;
    if (seek_path(path, 0, from_start) == -1 || read_path(path, bytes_of(game->header), sizeof game->header) == -1)
        return -1;

    guest_local<array<char, 41>> words;
    if (read_kind(game, words.value) == -1) return -1;
    strncpy(entry->kind, words.value, sizeof entry->kind - 1);
    if (read_title(game, words.value) == -1) return -1;
    strncpy(entry->title, words.value, sizeof entry->title);
    // The shift comes before the mask, so the two flags are taken from the bits above the checksum
    // field's lowest eight.
    entry->status = whole_game | (game->header.checksum >> 8 & (is_protected | second_flag));
    return 0;
}
GUEST_LEAF(describe_file, launcher + 0x2B9E);

i32 scan_nvram(i32 mode, text pattern, pointer<nvram_list_entry> list) {
    // The constant being declared already hides the flag of the same name, hence the `::`.
    const i32 directory = open_path(nvram_directory, read_only | ::directory);
    if (directory == -1) return -1;
    // Files of 100 and 300 bytes give 22 + 356 + 556 = 934. When a list is filled, the total stays
    // 0.
    i32 total = mode == space_taken ? room_for_directory : 0;
    // The pattern is not touched when space is added up, so it may be null then.
    const i32 pattern_length = mode == space_taken ? 0 : strlen(pattern);
    guest_local<nvram_directory_entry> entry;
    const text name = entry.value.name;
    while (read_directory(directory, name)) {
        const bool matches = mode != space_taken && compare_name(name, pattern, pattern_length) == 0;
        if (mode == count_files) {
            total += matches;
            continue;
        }
        guest_local<array<char, 129>> path;
        strcat(strcpy(path.value, nvram_prefix), name);
        const i32 file = open_path(path.value, read_only);
        // A file that cannot be opened is passed over, so a list can be shorter than the count for
        // the same pattern.
        if (file == -1) continue;
        const i32 size = file_size(file);
        if (size != -1 && mode == space_taken) total += size + room_for_entry;
        if (size != -1 && matches) {
            // The result is ignored: a damaged game keeps its entry, and its status tells.
            describe_file(file, &entry.value, size, list);
            list++;
        }
        close_path(file);
    }
    close_path(directory);
    return total;
}
GUEST_LEAF(scan_nvram, launcher + 0x2A48);

static i32 count_saved_games(text pattern) { return scan_nvram(count_files, pattern, nullptr); }
GUEST_LEAF(count_saved_games, launcher + 0x278C);
