// The files in the NVRAM, in three lists that the player sees as one: first what is of unknown use, then saved games, then
// what other programs keep. The extension of a file's name tells which it is. A few files are never shown.

#include "guest/library/strings.h"
#include "guest/save_manager/save_manager.h"

// ---- the three as one

static pointer<file_list> files(i32 kind) {
    const pointer<file_list> lists[] = {nvrui_unknown_files, nvrui_game_files, nvrui_program_files};
    return lists[kind];
}

i32 listed_files() {
    i32 count = 0;
    for (const i32 kind : {of_unknown_use, of_a_game, of_a_program}) count += files(kind)->count;
    return static_cast<i16>(count);
}
GUEST_LEAF(listed_files, nvrui + 0xC94);

// Null where there is none. Nobody knows what a saved game with damaged texts is good for.
void find_entry(i32 index, pointer<pointer<file_entry>> entry, pointer<i16> kind) {
    i32 i = static_cast<i16>(index);
    for (const i32 its_kind : {of_unknown_use, of_a_game, of_a_program}) {
        const auto list = files(its_kind);
        if (i >= 0 && i < list->count) {
            *entry = list->files + i;
            *kind = its_kind == of_a_game && (*entry)->status & damaged_game ? of_unknown_use : its_kind;
            return;
        }
        i -= list->count;
    }
    *entry = nullptr;
    *kind = of_a_program;
}
GUEST_LEAF(find_entry, nvrui + 0xCAC);

i32 next_entry(pointer<pointer<file_entry>> entry, pointer<i16> index, pointer<i16> kind) {
    if (*index + 1 >= listed_files()) return -1;
    find_entry(++*index, entry, kind);
    return 0;
}
i32 previous_entry(pointer<pointer<file_entry>> entry, pointer<i16> index, pointer<i16> kind) {
    if (*index <= 0) return -1;
    find_entry(--*index, entry, kind);
    return 0;
}
GUEST_LEAF(next_entry, nvrui + 0xDA8);
GUEST_LEAF(previous_entry, nvrui + 0xDEA);

void select_first_file() {
    nvrui_current_index = 0;
    find_entry(0, &nvrui_current_entry, &nvrui_current_kind);
}

// What the player could delete.
i32 size_of_files() {
    constexpr nvrui_text<0x5144> file_that_stays;
    i32 sum = 0;
    for (const i32 kind : {of_unknown_use, of_a_game, of_a_program}) {
        const auto list = files(kind);
        for (i32 i = 0; i < list->count; i++) {
            file_entry &file = list->files[i];
            if (file.status & whole_game || strcmp(file.name, file_that_stays)) sum += file.size;
        }
    }
    return sum;
}
GUEST_LEAF(size_of_files, nvrui + 0x1F22);

// ---- making the lists. They lie one behind the other, each behind a record of its own.

static bool all_end(const auto &...texts) {
    return (... && (std::ranges::find(texts.items, 0) != std::end(texts.items)));
}

static void check_texts(pointer<file_entry> file) {
    if (file->status & whole_game && !all_end(file->name, file->kind, file->title)) file->status |= damaged_game;
}
GUEST_LEAF(check_texts, nvrui + 0x20F0);

// The others keep their order, and so do these. Returns how many others there are.
static i32 put_last(pointer<file_entry> from, i32 count, auto goes_last) {
    const auto first = &*from;
    return std::stable_partition(first, first + std::clamp(count, 0, most_files),
                                 [&](file_entry &file) { return !goes_last(file); }) -
           first;
}

static bool has_extension(file_entry &file, text extension) {
    const text dot = strchr(file.name, '.');
    return dot && !strcmp(dot + 1, extension);
}

constexpr i32 entry_size = sizeof(file_entry);

static void set_count(pointer<file_list> list, i32 count) {
    *list = {{}, i16(count), u16(count * entry_size), pointer<file_entry>(list + 1)};
}

// Of the files behind a list's record, those with the extension are the list. The rest moves on for the next one's record.
static pointer<file_list> cut_list(pointer<file_list> list, i32 &rest, text extension) {
    const pointer<file_entry> first(list + 1);
    const i32 count = put_last(first, rest, [&](file_entry &file) { return !has_extension(file, extension); });
    set_count(list, count);
    rest -= count;
    const pointer<file_list> next(first + count);
    memcpy(bytes_of(next[1]), bytes_of(next[0]), rest * entry_size);
    return next;
}

static void hide(pointer<file_list> list, text name) {
    set_count(list, put_last(list->files, list->count, [&](file_entry &file) { return !strcmp(file.name, name); }));
}
static void hide_if_alone(pointer<file_list> list, text pattern, text name) {
    if (list->count && count_files(pattern) == 1) hide(list, name);
}

i32 list_files() {
    constexpr nvrui_text<0x5148> all;
    constexpr nvrui_text<0x514A> all_again;
    constexpr nvrui_text<0x515A> game_extension;
    constexpr nvrui_text<0x5160> program_extension;
    constexpr nvrui_text<0x5164> hidden_game_pattern;
    constexpr nvrui_text<0x5180> hidden_game;
    constexpr nvrui_text<0x519C> hidden_program_pattern;
    constexpr nvrui_text<0x51A8> hidden_program;
    constexpr nvrui_text<0x51B4> configuration;
    constexpr nvrui_text<0x51B8> hidden_file_pattern;
    constexpr nvrui_text<0x51CE> hidden_file;

    i32 rest = count_files(all);
    if (read_files(all_again, nvrui_game_files, rest * entry_size + 24, rest) == -1) return -1;
    for (i32 i = 0; i < rest; i++) check_texts(nvrui_game_files->files + i);
    nvrui_program_files = cut_list(nvrui_game_files, rest, game_extension);
    nvrui_unknown_files = cut_list(nvrui_program_files, rest, program_extension);
    set_count(nvrui_unknown_files, rest);

    hide_if_alone(nvrui_game_files, hidden_game_pattern, hidden_game);
    hide_if_alone(nvrui_program_files, hidden_program_pattern, hidden_program);
    hide(nvrui_unknown_files, configuration);
    hide_if_alone(nvrui_unknown_files, hidden_file_pattern, hidden_file);
    return listed_files();
}
GUEST_LEAF(list_files, nvrui + 0x215A);
