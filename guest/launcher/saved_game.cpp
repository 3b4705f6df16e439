/*
 * Keeps saved games as small NVRAM files: a header, a packed kind, a packed title and then the
 * payload. A new game goes through create_saved_game, write_payload and finish_saved_game, which
 * puts the checksum into the header last and closes the file. An existing one goes through
 * open_saved_game, read_payload and leave_saved_game. Between these calls the record in guest
 * memory carries the path, the header and the position of the next payload byte. Failures found
 * here leave their reason in the module's errno and come back as -1 or null.
 */
#include "guest/launcher/saved_game.h"

#include "guest/library/packed_text.h"
#include "guest/library/strings.h"
#include "guest/library/system_calls.h"

// Works in a record that the caller brings. When it returns null the record is still the caller's
// to give back.
constexpr function<saved_game(text name, text kind, text title, i32 size, i32 memory, saved_game record)>
    create_saved_game_in{launcher + 0x25C0};
constexpr function<i32(saved_game game)> seal_saved_game{launcher + 0x24C0};

// These count characters before packing, the next line counts bytes after it.
constexpr i32 longest_path = 128, longest_kind = 32, longest_title = 40;
constexpr i32 room_for_kind = 33, room_for_title = 40; // when they are packed
constexpr i32 file_attributes = 0x5B;

// The module's own texts.
constexpr text prefix{launcher + 0x3170}, default_extension{launcher + 0x3176};
constexpr text good_extensions[] = {text{launcher + 0x317C}, text{launcher + 0x3181}};
constexpr text replacing_extension{launcher + 0x3186};
constexpr text any_kind{launcher + 0x291E};

// Packing and unpacking have to use the same table, or the texts of existing games no longer
// match.
constexpr global<array<char, 14>, 0x602> packed_characters;
constexpr global<array<u8, 128>, 0x659> character_classes; // by the character as a signed byte
constexpr u8 letter_digit_or_punctuation = 0x2E;

// The -1 suits functions that return a number; those that return a pointer write ", nullptr" after
// the call.
static i32 fail(saved_game_error error) {
    module_errno() = error;
    return -1;
}

static bool is_empty(text name) { return !name || !*name; }

// ---- the record of an open game

static u32 request_block(u32 size, i32 memory) {
    const i32 address = request_colour_memory(size, memory);
    // As a pointer -1 would not be null, so a failed request becomes 0 and the callers can test
    // the record itself.
    return address == -1 ? 0 : address;
}
static i32 return_block(u32 size, u32 address) { return return_memory(size, address); }
static i32 record_size() { return sizeof(nvram_save_record); }

GUEST_LEAF(request_block, launcher + 0x23D4);
GUEST_LEAF(return_block, launcher + 0x240A);
GUEST_LEAF(record_size, launcher + 0x25B2, launcher + 0x281E);

static saved_game new_record(i32 memory) { return saved_game(request_block(sizeof(nvram_save_record), memory)); }
static i32 return_record(saved_game game) { return return_block(sizeof(nvram_save_record), game.address); }

// ---- names

text saved_game_path(text name, text path) {
    // The prefix and the default extension count even if neither is added. Callers bring
    // longest_path + 1 characters, the last for the NUL.
    if (strlen(name) + strlen(prefix) + strlen(default_extension) > longest_path) return fail(bad_name), nullptr;
    *path = 0;
    if (*name != '/') strcpy(path, prefix);
    strcat(path, name);

    text extension = nullptr;
    // The last dot in the whole path begins the extension. Dots skip the test of the character
    // classes; one other character outside them refuses the name.
    for (text at = path; *at; at++) {
        if (*at == '.') extension = at + 1;
        else if (!(character_classes[*at] & letter_digit_or_punctuation)) return fail(bad_name), nullptr;
    }
    if (!extension) return strcat(path, default_extension);
    for (const text &good : good_extensions)
        if (!strcmp(extension, good)) return path;
    // An unknown extension is overwritten in place, so two names that differ only in unknown
    // extensions lead to the same file.
    strcpy(extension, replacing_extension);
    return path;
}
GUEST_LEAF(saved_game_path, launcher + 0x30C2);

// ---- writing

// A text that is too long when it is packed loses its end.
static i32 pack(text from, i32 longest, pointer<u8> to, i32 room) {
    // A title of 45 characters starts with count 40. If those pack into more than 40 bytes, 39 are
    // tried, then 38, until the result fits.
    i32 count = std::min(strlen(from), longest), size;
    while ((size = pack_text(from, to, count, packed_characters)) > room) count--;
    return size;
}

GUEST_FUNCTION(create_saved_game, text name, text kind, text title, i32 size, i32 memory)
    saved_game game, created;
BEGIN:
    if (is_empty(name)) return fail(bad_name), nullptr;
    game = new_record(memory);
    if (!game) return game;
    await(created = create_saved_game_in(name, kind, title, size, memory, game));
    // The flag makes finish_saved_game or leave_saved_game return the record. It is set only on
    // success, because a failed creation returns the record right here.
    if (created) game->flags |= record_is_ours;
    else return_record(game);
    return created;
END

GUEST_FUNCTION(create_saved_game_in, text name, text kind, text title, i32 size, i32 memory, saved_game game)
    array<char, longest_path + 1> path;
    array<u8, longest_packed> packed_kind, packed_title;
    i32 kind_size, title_size;
    i32 file, written;
BEGIN:
    if (is_empty(name)) return fail(bad_name), nullptr;
    if (!saved_game_path(name, path)) return nullptr;
    kind_size = pack(kind, longest_kind, packed_kind, room_for_kind);
    title_size = pack(title, longest_title, packed_title, room_for_title);
    // No lengths are stored; each part ends where the next begins. With a kind packed into 10
    // bytes and a title into 20, kind is 8, title 18 and payload 38.
    game->header.kind = sizeof(nvram_save_header);
    game->header.title = game->header.kind + kind_size;
    game->header.payload = game->header.title + title_size;
    game->header.checksum = 0;

    // The file is created with its full length: for a payload offset of 38 and a record of 698
    // bytes that is 736.
    await(file = create_file(path, read_and_write, file_attributes, game->header.payload + size));
    if (file == -1) return nullptr;
    await(written = write_path(file, bytes_of(game->header), sizeof(nvram_save_header)));
    // A failed write skips the later ones, and its -1 reaches the one test below.
    if (written != -1) await(written = write_path(file, packed_kind, kind_size));
    if (written != -1) await(written = write_path(file, packed_title, title_size));
    if (written == -1) {
        close_path(file);
        return nullptr;
    }
    game->path = file;
    game->memory = memory;
    game->position = game->header.payload;
    return game;
END

GUEST_FUNCTION(write_payload, saved_game game, pointer<u8> from, i32 size)
    i32 written;
BEGIN:
    if (!game) return fail(no_record);
    // Seeking to the record's own position lets a payload be written in several calls, each going
    // on where the last ended. A failed write does not move the position.
    if (seek_path(game->path, game->position, from_start) == -1) return -1;
    await(written = write_path(game->path, from, size));
    if (written != -1) game->position += written;
    return written;
END

GUEST_FUNCTION(finish_saved_game, saved_game game)
    i32 sealed;
BEGIN:
    await(sealed = seal_saved_game(game));
    if (sealed == -1) return -1;
    // The path is closed by now. If the record was ours it goes back too, and the caller may not
    // use the game again.
    return game->flags & record_is_ours ? return_record(game) : 0;
END

i32 saved_game_checksum(i32 path, i32 from) {
    if (seek_path(path, from, from_start) == -1) return 0;
    guest_local<array<u8, 256>> piece;
    u32 sum = 0;
    // Reads to the end of the file: 728 bytes come as 256, 256 and 216. A result of 0 or -1 ends
    // the loop.
    for (i32 size; (size = read_path(path, piece.value, sizeof piece.value)) > 0;)
        for (i32 i = 0; i < size; i++) sum += piece.value[i];
    return sum & checksum_bits;
}
// The sum begins behind the header, so that writing the checksum into the header does not change
// it.
static i32 checksum_of(saved_game game) { return game ? saved_game_checksum(game->path, game->header.kind) : 0; }
GUEST_LEAF(checksum_of, launcher + 0x29D6);

// The sum is taken by reading the file back, so the whole payload must be written before this.
GUEST_FUNCTION(seal_saved_game, saved_game game)
    i32 written;
BEGIN:
    if (!game) return fail(no_record);
    game->header.checksum = (game->header.checksum & ~checksum_bits) | checksum_of(game);
    // Summing has moved the file's position to the end. The checksum is the header's first field,
    // so only those bytes are written at 0; the offsets have been there since the creation.
    if (seek_path(game->path, 0, from_start) == -1) return -1;
    await(written = write_path(game->path, bytes_of(game->header), sizeof game->header.checksum));
    return written == -1 ? -1 : close_path(game->path);
END

GUEST_FUNCTION(delete_saved_game, text name)
    array<char, longest_path + 1> path;
    i32 deleted;
BEGIN:
    if (is_empty(name)) return fail(bad_name);
    // The path is made by the same rules as at creation, so the same name reaches the same file.
    if (!saved_game_path(name, path)) return -1;
    await(deleted = delete_file(path));
    return deleted;
END

// ---- reading

// What is longer than any text of ours is none.
static i32 read_text(saved_game game, i32 begin, i32 end, i32 longest, text to) {
    if (seek_path(game->path, begin, from_start) == -1) return -1;
    guest_local<array<u8, room_for_title>> packed;
    guest_local<array<char, 2 * room_for_title + 1>> unpacked;
    const i32 length = end - begin;
    // The length comes from the header of a file, so it is tested against the buffer before
    // anything is read.
    const i32 size = length > 0 && length <= room_for_title ? read_path(game->path, packed.value, length) : 0;
    unpack_text(packed.value, unpacked.value, size, packed_characters);
    // Cuts the text to what the caller has room for: with longest 32 at most 33 characters are
    // copied, the NUL included.
    unpacked.value[longest] = 0;
    strcpy(to, unpacked.value);
    return 0;
}

i32 read_kind(saved_game game, text to) {
    if (!game) return fail(no_record);
    if (!to) return fail(nothing_given);
    return read_text(game, game->header.kind, game->header.title, longest_kind, to);
}
i32 read_title(saved_game game, text to) {
    if (!game) return fail(no_record);
    if (!to) return fail(nothing_given);
    return read_text(game, game->header.title, game->header.payload, longest_title, to);
}
GUEST_LEAF(read_kind, launcher + 0x2D94);
GUEST_LEAF(read_title, launcher + 0x2CEA);

static bool is_of_kind(saved_game game, text kind) {
    if (!strcmp(kind, any_kind)) return true;
    guest_local<array<char, longest_kind + 1>> found;
    if (read_kind(game, found.value) != -1 && !strcmp(found.value, kind)) return true;
    // An error that is already there is kept. A caller who wants to see another_kind has to clear
    // errno before opening.
    if (!module_errno()) fail(another_kind);
    return false;
}

static saved_game open_saved_game_in(text name, text kind, i32 memory, saved_game game) {
    if (is_empty(name) || !game) return fail(nothing_given), nullptr;
    guest_local<array<char, longest_path + 1>> path;
    if (!saved_game_path(name, path.value)) return nullptr;
    const i32 file = open_path(path.value, read_and_write);
    if (file == -1) return nullptr;
    // The test of the kind reads through the record, so the path and the header must be in it
    // first.
    game->path = file;
    game->memory = memory;
    if (read_path(file, bytes_of(game->header), sizeof game->header) == -1 || !is_of_kind(game, kind)) {
        close_path(file);
        return nullptr;
    }
    // This does not stop the opening. The caller clears errno beforehand and looks at it
    // afterwards, as load_payload does.
    if (checksum_of(game) != (game->header.checksum & checksum_bits)) fail(wrong_checksum);
    game->position = game->header.payload;
    return game;
}
GUEST_LEAF(open_saved_game_in, launcher + 0x282C);

saved_game open_saved_game(text name, text kind, i32 memory) {
    if (is_empty(name)) return fail(nothing_given), nullptr;
    const saved_game game = new_record(memory);
    if (!game) return game;
    // The inner function has closed its file when it fails, so only the record is left to return.
    if (!open_saved_game_in(name, kind, memory, game)) return return_record(game), nullptr;
    game->flags |= record_is_ours;
    return game;
}
GUEST_LEAF(open_saved_game, launcher + 0x27AC);

i32 read_payload(saved_game game, pointer<u8> to, i32 size) {
    if (!game) return fail(no_record);
    if (seek_path(game->path, game->position, from_start) == -1) return -1;
    const i32 count = read_path(game->path, to, size);
    // Several reads follow one another through the payload; a failed one leaves the position where
    // it was.
    if (count != -1) game->position += count;
    return count;
}
GUEST_LEAF(read_payload, launcher + 0x2922);

void leave_saved_game(saved_game game) {
    // The path stands in the record, so it is closed before the record's memory goes back. Nothing
    // is sealed here.
    close_path(game->path);
    if (game->flags & record_is_ours) return_record(game);
}
