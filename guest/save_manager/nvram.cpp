// What lies in the player's NVRAM, and how much room there is. To compare file names is the kernel's work. Ours does not
// provide it, so none matches.

#include "guest/library/strings.h"
#include "guest/save_manager/save_manager.h"

constexpr nvrui_text<0x7F9E> device;
constexpr nvrui_text<0x7FA8> device_with_space;
constexpr nvrui_text<0x7FB6> nvram_directory; // in front of its files' names too
constexpr nvrui_text<0x7FAE> save_pattern;

// ---- room

static i32 ask_device(text name, auto question) {
    const i32 path = open_path(name, directory);
    if (path == -1) return -1;
    const i32 answer = question(path);
    close_path(path);
    return answer;
}

static i32 read_size(i32 path) {
    constexpr system_call<i32(i32 path, pointer<u8> to)> read_options{
        I_GetStt, {D0, A0},
         nowhere, SS_Opt
    };
    guest_local<array<u8, 128>> options;
    return read_options(path, options.value) == -1 ? -1 : options.value[2] << 8 | options.value[3];
}

i32 free_nvram() { return ask_device(device_with_space, free_space); }
i32 nvram_size() { return ask_device(device, read_size); }
GUEST_LEAF(free_nvram, nvrui + 0x5EF2);
GUEST_LEAF(nvram_size, nvrui + 0x5C12);

// ---- one file

static i32 read_save(i32 path, file_entry &entry) {
    guest_local<open_save> save;
    save.value.path = path;
    seek_path(path, 0, from_start);
    if (read_path(path, bytes_of(save.value.header), sizeof(nvram_save_header)) == -1) return -1;
    if (read_game(&save.value, entry.kind) == -1 || read_title(&save.value, entry.title) == -1) return -1;
    entry.status = whole_game | (save.value.header.checksum >> 8 & (is_protected | second_flag));
    return 0;
}

static i32 describe_file(i32 path, pointer<nvram_directory_entry> file, i32 size, pointer<file_entry> entry) {
    describe_nvram_file(path, *file, size, *entry);
    if (compare_name(file->name, save_pattern, 6) != 0) return 0;
    entry->status = damaged_game;
    return read_save(path, *entry);
}
GUEST_LEAF(describe_file, nvrui + 0x5FBA);

// ---- all whose name matches

static i32 list_file(pointer<nvram_directory_entry> file, pointer<file_entry> entry) {
    guest_local<array<char, 64>> name;
    strcat(strcpy(name.value, nvram_directory), file->name);
    const i32 path = open_path(name.value, read_only);
    if (path == -1) return -1;
    const i32 size = file_size(path);
    if (size != -1) describe_file(path, file, size, entry);
    close_path(path);
    return size;
}

enum scan_mode { count_them = 1, list_them };

static i32 scan(i32 mode, text pattern, pointer<file_entry> entries, i32 room) {
    const i32 path = open_path(nvram_directory, read_only | directory);
    if (path == -1) return -1;
    guest_local<nvram_directory_entry> file;
    const i32 length = strlen(pattern);
    i32 count = 0;
    while (read_directory(path, file.value.name)) {
        if (compare_name(file.value.name, pattern, length) != 0) continue;
        if (mode == count_them || (count < room && list_file(&file.value, entries + count) != -1)) count++;
    }
    close_path(path);
    return mode == count_them ? count : 0;
}

i32 count_files(text pattern) { return scan(count_them, pattern, nullptr, 0); }
i32 read_files(text pattern, pointer<file_list> list, i32 size, i32 count) {
    *list = {{}, i16(count), u16(size), pointer<file_entry>(list + 1)};
    for (i32 i = 0; i < list->count; i++) list->files[i].name[0] = 0;
    return scan(list_them, pattern, list->files, list->count);
}
GUEST_LEAF(count_files, nvrui + 0x5E5A);
GUEST_LEAF(read_files, nvrui + 0x5DF4);
