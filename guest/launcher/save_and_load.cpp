// The game's record is saved and loaded in one of eight slots, in the player's NVRAM or in a file. Success changes nothing
// in what the launcher was asked for; a failure takes its place, and the space module tells the player.

#include "guest/launcher/launcher.h"
#include "guest/launcher/saved_game.h"
#include "guest/library/system_calls.h"

constexpr i32 record_size = sizeof(game_record);

// The slot's digit stands in the texts. The area goes with the slot, so that the space module knows what it shows.
static char choose_slot() {
    shared_game_block &block = *shared_block;
    const i32 slot = (block.save_slot_byte & slot_bits) >> 3;
    block.save_slot_byte = (block.save_slot_byte & ~area_bits) | (block.record.area_number & area_bits);
    return static_cast<char>('0' + slot);
}
static void name_saved_game() { saved_game_name[15] = saved_game_title[18] = choose_slot(); }
static void name_state_file() { state_file_name[9] = choose_slot(); }

// ---- NVRAM

static bool holds_record(saved_game game) { return file_size(game->path) == game->header.payload + record_size; }

// Where an old game was there is room for the new one. Without room the old one stays.
static bool slot_is_in_use() {
    const saved_game old = open_saved_game(saved_game_name, saved_game_kind, any_memory);
    if (!old) return false;
    const bool in_use = holds_record(old);
    leave_saved_game(old);
    return in_use;
}

GUEST_FUNCTION(save_to_nvram)
    i32 there_is_room, written, finished;
    saved_game game;
BEGIN:
    name_saved_game();
    there_is_room = slot_is_in_use();
    if (!there_is_room)
        await(there_is_room = make_room_for_save(record_size, saved_game_kind, shared_block->field_table_a,
                                                 shared_block->line_table_a));
    if (there_is_room) // the old game stays until the new one is whole
        await(game = create_saved_game(saved_game_name, saved_game_kind, saved_game_title, record_size, any_memory));
    if (game) {
        await(written = write_payload(game, bytes_of(shared_block->record), record_size));
        await(finished = finish_saved_game(game));
    }
    if (written != record_size || finished == -1) shared_block->handover_state = save_failed;
END

// A damaged game is not loaded, and stays as it is.
static bool load_payload(game_record &loaded) {
    module_errno() = 0;
    const saved_game game = open_saved_game(saved_game_name, saved_game_kind, any_memory);
    if (!game) return false;
    const bool whole = module_errno() != wrong_checksum && holds_record(game) &&
                       read_payload(game, bytes_of(loaded), record_size) == record_size;
    leave_saved_game(game);
    return whole;
}

void load_from_nvram() {
    guest_local<game_record> loaded;
    name_saved_game();
    if (load_payload(loaded.value)) shared_block->record = loaded.value;
    else shared_block->handover_state = load_failed;
}
GUEST_LEAF(load_from_nvram, launcher + 0x1608);

// ---- a file that is the record and nothing else

GUEST_FUNCTION(save_to_file)
    i32 file, written;
BEGIN:
    name_state_file();
    await(file = create_file(state_file_name, read_and_write, 0, 0));
    if (file != -1) {
        await(written = write_path(file, bytes_of(shared_block->record), record_size));
        if (close_path(file) == -1) written = -1;
    }
    if (written != record_size) shared_block->handover_state = save_failed;
END

void load_from_file() {
    guest_local<game_record> loaded;
    name_state_file();
    const i32 file = open_path(state_file_name, read_only);
    const bool whole = file != -1 && file_size(file) == record_size &&
                       read_path(file, bytes_of(loaded.value), record_size) == record_size;
    if (file != -1) close_path(file);
    if (whole) shared_block->record = loaded.value;
    else shared_block->handover_state = load_failed;
}
GUEST_LEAF(load_from_file, launcher + 0x180E);
