// The files of saved games: whether one is whole and the right one, the mark that protects it, and its end. Their names end
// in nvri, and no other file is touched here.

#include "guest/library/packed_text.h"
#include "guest/library/strings.h"
#include "guest/save_manager/save_manager.h"

enum save_error { // in the module's errno
    not_a_save = 0x3000,
    of_another_game = 0x3001,
    no_save = 0x3002,
    cannot_be_opened = 0x3005,
    cannot_be_deleted = 0x3006,
};

static i32 fail(save_error error) {
    module_errno() = error;
    return -1;
}

static bool is_save_name(text name) {
    constexpr u32 nvri = 0x6E767269;
    const i32 length = strlen(name);
    if (length >= 4 && load((name + (length - 4)).address) == nvri) return true;
    return fail(not_a_save), false;
}
GUEST_LEAF(is_save_name, nvrui + 0x5F28);

// ---- the two texts

// What is too long for its place loses its end.
static i32 read_packed_text(i32 path, i32 begin, i32 end, i32 room, text to) {
    constexpr nvrui_text<0x7FC2> table;
    *to = 0;
    guest_local<array<u8, 40>> packed;
    guest_local<array<char, 2 * 40 + 1>> unpacked;
    if (begin == end || seek_path(path, begin, from_start) == -1) return -1;
    const i32 size = read_path(path, packed.value, begin < end ? std::min(end - begin, room) : room);
    if (size <= 0) return -1;
    if (begin < end) unpack_text<1>(packed.value, unpacked.value, size, table);
    unpacked.value[room - 1] = 0;
    strcpy(to, unpacked.value);
    return 0;
}

i32 read_game(pointer<open_save> save, text to) {
    if (!save) return fail(no_save);
    return read_packed_text(save->path, save->header.kind, save->header.title, 32, to);
}
i32 read_title(pointer<open_save> save, text to) {
    if (!save) return fail(no_save);
    return read_packed_text(save->path, save->header.title, save->header.payload, 40, to);
}
GUEST_LEAF(read_game, nvrui + 0x6324);
GUEST_LEAF(read_title, nvrui + 0x628E);

// ---- opening and closing

static bool is_of_game(pointer<open_save> save, text game) {
    constexpr nvrui_text<0x7FA4> any_game;
    guest_local<array<char, 32>> its_game;
    if (!strcmp(game, any_game) || (read_game(save, its_game.value) != -1 && !strcmp(its_game.value, game)))
        return true;
    return fail(of_another_game), false;
}

static i32 checksum_of(pointer<open_save> save) { return saved_game_checksum(save->path, save->header.kind); }

// Null, and nothing is open, when it is not whole or another game's.
static pointer<open_save> open_save_of(text name, text game, i32 tag, pointer<open_save> save) {
    if (!is_save_name(name)) return fail(cannot_be_opened), nullptr;
    const i32 path = open_path(name, read_and_write);
    if (path == -1) return nullptr;
    if (save) {
        save->path = path;
        save->tag = tag;
        if (read_path(path, bytes_of(save->header), sizeof save->header) != -1 && is_of_game(save, game) &&
            checksum_of(save) == (save->header.checksum & checksum_bits)) {
            save->payload = save->header.payload;
            return save;
        }
    }
    close_path(path);
    return nullptr;
}
GUEST_LEAF(open_save_of, nvrui + 0x5CBA);

constexpr nvrui_function<i32(pointer<open_save> save)> seal_save{nvrui + 0x5E76};

GUEST_FUNCTION(seal_save, pointer<open_save> save)
    i32 written;
BEGIN:
    if (!save) return fail(no_save);
    save->header.checksum = (save->header.checksum & ~checksum_bits) | checksum_of(save);
    if (seek_path(save->path, 0, from_start) == -1) return -1;
    await(written = write_path(save->path, bytes_of(save->header), sizeof save->header.checksum));
    return written == -1 ? -1 : close_path(save->path);
END

// ---- protection

enum mark_mode { set_mark = 1, clear_mark };
constexpr u16 protection_mark = 0x8000;

static i32 mark_save(pointer<open_save> save, i32 mode) {
    if (mode == set_mark) save->header.checksum |= protection_mark;
    else if (mode == clear_mark) save->header.checksum &= ~protection_mark;
    else return -1;
    return 0;
}
GUEST_LEAF(mark_save, nvrui + 0x5C86);

// The path of a list's file, behind the module's own text for the NVRAM.
static text path_of(pointer<file_entry> entry, text nvram, text path) {
    strcpy(path, nvram);
    strncpy(path + strlen(path), entry->name, sizeof entry->name);
    return path;
}

constexpr struct protection {
    nvrui_function<i32(pointer<file_entry> entry)> change;
    u32 nvram;
    mark_mode mode;
    manager_result failure;
} protections[] = {
    {protect_file, 0x513E, set_mark,   not_protected},
    {release_file, 0x5138, clear_mark, not_released },
};

GUEST_FUNCTIONS(protections, change, pointer<file_entry> entry)
    array<char, 64> path;
    pointer<open_save> save;
    i32 sealed;
BEGIN:
    save = open_save_of(path_of(entry, in_data_area<char>(my.nvram), path), entry->kind, 0, nvrui_open_save);
    if (!save) {
        await(show_refusal());
        return -1;
    }
    mark_save(save, my.mode);
    await(sealed = seal_save(save));
    if (sealed == -1) nvrui_result = my.failure;
    return sealed;
END

// ---- deletion

constexpr nvrui_function<i32(text path)> delete_save{nvrui + 0x5DC2};

GUEST_FUNCTION(delete_save, text path)
    i32 deleted;
BEGIN:
    if (!is_save_name(path)) return fail(cannot_be_deleted);
    await(deleted = delete_file(path));
    return deleted == -1 ? fail(cannot_be_deleted) : 0;
END

GUEST_FUNCTION(delete_entry, pointer<file_entry> entry)
    array<char, 64> path;
    i32 deleted;
BEGIN:
    path_of(entry, nvrui_text<0x51E4>(), path);
    if (entry->status & whole_game) await(deleted = delete_save(path));
    else await(deleted = delete_file(path));
    return deleted;
END
