// Which file the manager proposes to delete: one that is large enough, so that the space then suffices. An older save of the
// same game comes first, then what is of unknown use, then any saved game. Protected ones are never proposed.

#include "guest/library/strings.h"
#include "guest/save_manager/save_manager.h"

// ---- sizes in per cent of the whole NVRAM

// Nothing is as small as 0. (A device that does not tell its size has none.)
static i16 share(u32 size, u32 whole) {
    const i16 percent = whole ? size * 100 / whole : 0;
    return percent ? percent : 1;
}
static i16 share_rounded_up(u32 size, u32 whole) {
    const i16 percent = whole ? (size * 1000 / whole + 9) / 10 : 0;
    return percent ? percent : 2;
}
GUEST_LEAF(share, nvrui + 0xFF4);
GUEST_LEAF(share_rounded_up, nvrui + 0x1026);

i32 share_of_file(pointer<file_entry> file) { return share(file ? +file->size : 0, nvrui_whole_space); }
i32 needed_share() { return share_rounded_up(nvrui_needed_space, nvrui_whole_space); }

// ---- the choice

static bool is_suitable(pointer<file_entry> file) {
    return !(file->status & is_protected) && share_of_file(file) >= needed_share();
}

i32 propose_file(text game, pointer<pointer<file_entry>> entry, pointer<i16> index, pointer<i16> kind) {
    const auto games = +nvrui_game_files, unknown = +nvrui_unknown_files;
    const auto propose_game = [&](bool of_any_game) {
        for (i32 i = 0; i < games->count; i++) {
            const auto file = games->files + i;
            if (!is_suitable(file) || !(of_any_game || !strcmp(game, file->kind))) continue;
            *entry = file;
            *index = unknown->count + i;
            *kind = of_a_game;
            return true;
        }
        return false;
    };
    sort_files(games, by_day, by_size, nothing_more, 1);
    if (propose_game(false)) return 0;
    sort_files(unknown, by_day, by_size, nothing_more, 1);
    if (unknown->count > 0 && share_of_file(unknown->files) >= needed_share()) {
        *entry = unknown->files;
        *index = 0;
        *kind = of_unknown_use;
        return 0;
    }
    return propose_game(true) ? 0 : -1;
}
GUEST_LEAF(propose_file, nvrui + 0x1060);
