// Saved games in the player's NVRAM: a small file each, with two short texts, what kind of game it is and what the player
// is told of it, and then the game's own record.
#pragma once
#include "guest/abi/function.h"
#include "guest/abi/modules.h"
#include "guest/launcher/shared.h"

// clang-format off

// One that is open.
struct nvram_save_record : in_guest_memory {
    i32 path;                                       // +0
    i32 position;                                   // +4  of the next payload byte
    nvram_save_header header;                       // +8
    u16 memory;                                     // +16
    u8 flags;                                       // +18
    u8 unused;                                      // +19
};
static_assert(sizeof(nvram_save_record) == 20);
enum { record_is_ours = 0x80 };                                                 // flags
using saved_game = pointer<nvram_save_record>;

enum saved_game_error {                                                         // in the module's errno
    bad_name = 0x3000,
    wrong_checksum = 0x3001,                        // the game is open all the same
    no_record = 0x3002,
    another_kind = 0x3005,
    nothing_given = 0x2A01,
};

// A saved game is open from when it is created or opened until it is finished.
constexpr function<saved_game(text name, text kind, text title, i32 size, i32 memory)>
                                                    create_saved_game{launcher + 0x2534};
constexpr function<i32(saved_game game, pointer<u8> from, i32 size)>
                                                    write_payload{launcher + 0x297C};
constexpr function<i32(saved_game game)>            finish_saved_game{launcher + 0x2482};
constexpr function<i32(text name)>                  delete_saved_game{launcher + 0x273A};

saved_game open_saved_game(text name, text kind, i32 memory); // null when there is none of this kind
i32 read_payload(saved_game game, pointer<u8> to, i32 size);
void leave_saved_game(saved_game game);                       // as it is

text saved_game_path(text name, text path);
i32 read_kind(saved_game game, text to);                      // 33 characters with the NUL
i32 read_title(saved_game game, text to);                     // 41

// What is in the NVRAM: the space that it takes, the number of files of such a name, or a list of them.
enum scan_mode { space_taken, count_files, list_files };
i32 scan_nvram(i32 mode, text pattern, pointer<nvram_list_entry> list);
