// Saved games: their texts, their names, their files, and what becomes of damaged ones.
#include <gtest/gtest.h>

#include <filesystem>
#include <numeric>

#include "frontend/save_state.h"
#include "guest/launcher/launcher.h"
#include "guest/launcher/saved_game.h"
#include "guest/library/packed_text.h"
#include "guest/library/system_calls.h"
#include "runtime/machine/dispatch.h"
#include "runtime/machine/host.h"
#include "runtime/machine/log.h"
#include "runtime/machine/os9.h"
#include "tests/disc/game.h"
#include "tests/support/fresh_machine.h"
#include "tests/support/guest_run.h"
#include "tests/support/host_trouble.h"
#include "tests/support/whole_file.h"

constexpr u32 block = scratch, here = scratch + 0x1000, there = scratch + 0x2000;
constexpr handover request{7}; // whatever the launcher was asked for stays when it succeeds

// The launcher has found the shared block. A game is played in area 3, and its slot is 5.
static void start_launcher() {
    fresh_machine_with(game_programs());
    skip_render = true;
    shared_block = pointer<shared_game_block>(block);
    shared_block->handover_state = request;
    // This is slot 5 above a stale area 5, 5 << 3 | 5. The record says area 3, so saving must turn
    // the byte into 0x2B.
    shared_block->save_slot_byte = 0x2D;
    // Neighbouring bytes differ by 7, so a record that is shifted or cut does not compare equal.
    // The area is set afterwards, to hold whatever the pattern wrote.
    for (int i = 2; i < 698; i++) bytes_of(shared_block->record)[i] = static_cast<u8>(i * 7);
    shared_block->record.area_number = 3;
}

static bytes record_of_the_game() {
    bytes record(sizeof(game_record));
    load_bytes(record.data(), block + 0x44, sizeof(game_record));
    return record;
}

static std::string in_nvram(const std::string &name) { return saves_dir + "/nvr_" + name; }

// `begin` is where the header says that the first text begins.
static void seal(bytes &file, int begin = 8) {
    // The checksum is the sum of the bytes behind the header, cut to 14 bits. A sum of 0x12345
    // becomes 0x2345, stored as 0x23 and 0x45. The upper two bits of the first byte are not part
    // of it and are kept.
    const u32 sum = std::accumulate(file.begin() + begin, file.end(), 0u) & 0x3FFF;
    file[0] = (file[0] & 0xC0) | sum >> 8;
    file[1] = static_cast<u8>(sum);
}

static bytes saved_file() {
    start_launcher();
    // The header is four words, high byte first: the checksum, which `seal` fills in, and the
    // offsets 8, 19 and 33 of the two packed texts and the record.
    bytes file{0,    0,    0,    8,    0,    19,   0,    33,                     // header
               0x05, 0x42, 0x84, 0xB3, 0xC0, 0x76, 0x27, 0x40, 0x75, 0xA2, 0x00, // Test adventure
               0x04, 0x1C, 0x07, 0x62, 0x74, 0x07, 0x5A, 0x2B, 0x57, 0xB8, 0xD5,
               0x4B, 0x03, 0x50}; // Adventure on slot 5
    const bytes record = record_of_the_game();
    file.insert(file.end(), record.begin(), record.end());
    seal(file);
    return file;
}

TEST(PackedText, TakesFourBitsForCommonCharacters) {
    start_launcher();
    const text table = put_text(there, "eatoinshr dlu-");
    // Codes 2 to 15 are the table's characters in order, so `ea` is 2, 3 and a closing 0, filled
    // up with another 0. Code 0 also introduces seven-bit characters, whose top bit says that one
    // more follows: `xy` is 0, F8, 79, 0. Code 1 introduces a single eight-bit character, so E9 is
    // written as 1, E9, and the `y` behind it needs a new 0.
    const struct {
        const char *characters;
        bytes packed;
    } cases[] = {
        {"",       {0x00}                        },
        {"e",      {0x20}                        },
        {"ea",     {0x23, 0x00}                  }, // a byte is always begun
        {"u",      {0x07, 0x50}                  }, // the last two of the table are only read
        {"xy",     {0x0F, 0x87, 0x90}            }, // others in a row share their code
        {"xyze",   {0x0F, 0x8F, 0x97, 0xA2, 0x00}},
        {"x\xE9y", {0x07, 0x81, 0xE9, 0x07, 0x90}},
    };
    for (const auto &[characters, packed] : cases) {
        SCOPED_TRACE(characters);
        const i32 length = static_cast<i32>(std::strlen(characters));
        // With zeros here, a closing zero that was never written would go unnoticed.
        std::memset(ram_at(here), 0xFF, 16);
        ASSERT_EQ(pack_text(put_text(scratch, characters), pointer<u8>(here), length, table), packed.size());
        EXPECT_TRUE(std::equal(packed.begin(), packed.end(), ram_at(here)));
        // The characters to be packed still lie here and would match even if nothing were
        // unpacked.
        std::memset(ram_at(scratch), 0, 16);
        EXPECT_EQ(unpack_text(pointer<u8>(here), text(scratch), static_cast<i32>(packed.size()), table), length);
        EXPECT_EQ(read_text(text(scratch)), characters);
    }
    store<u16>(here, 0xEF07); // both that are only read, and a character that is cut off
    EXPECT_EQ(unpack_text(pointer<u8>(here), text(scratch), 2, table), 2);
    // Only two characters are compared, since the text of the last case may still stand behind
    // them.
    EXPECT_EQ(read_text(text(scratch)).substr(0, 2), "u-");
}

TEST(SavedGames, HaveFilesWithOneOfTwoExtensions) {
    start_launcher();
    // `/nvr/` and `.save` take ten characters, so 118 are the most that a path of 128 leaves for
    // the name.
    const std::string longest(128 - 10, 'x');
    const struct {
        std::string name, path;
    } cases[] = {
        {"name",          "/nvr/name.save"           },
        {"name.game",     "/nvr/name.game"           },
        {"my.name.saved", "/nvr/my.name.save"        },
        {"/h0/name.save", "/h0/name.save"            },
        {longest,         "/nvr/" + longest + ".save"},
        {longest + "x",   ""                         },
        {"my name",       ""                         },
        {"n\xE4me",       ""                         },
    };
    for (const auto &[name, path] : cases) {
        // An error left by the case before must not be taken for one of this case.
        module_errno() = 0;
        const text built = saved_game_path(put_text(here, name), text(there));
        EXPECT_EQ(built ? read_text(built) : "", path);
        EXPECT_EQ(module_errno(), path.empty() ? bad_name : 0);
    }
}

TEST(SavedGames, AreSmallFiles) {
    const bytes expected = saved_file();
    const guest_run save = run_guest(save_to_nvram.address, start_launcher);
    EXPECT_EQ(save.at(block + 0x42), request);
    EXPECT_EQ(save.at(block + 0x43), 0x2B) << "the slot goes with the area";
    EXPECT_TRUE(read_file(in_nvram("adventure_save_5.save")) == expected);
}

TEST(SavedGames, KeepTheManagersMarksWhenTheyAreSealed) {
    bytes file = saved_file();
    file[0] |= 0xC0;
    // Byte 400 lies in the record, so the stored checksum no longer fits. Opening reports that but
    // still returns the game, and `finish_saved_game` must then write the new sum without losing
    // the two marks.
    file[400]++;
    run_guest(finish_saved_game.address, [&] {
        start_launcher();
        write_file(in_nvram("adventure_save_5.save"), file);
        cpu.d[0] = open_saved_game(put_text(here, "adventure_save_5"), saved_game_kind, any_memory).address;
        EXPECT_EQ(module_errno(), wrong_checksum);
    });
    seal(file);
    EXPECT_TRUE(read_file(in_nvram("adventure_save_5.save")) == file);
}

TEST(SavedGames, AreLoadedOnlyWhenTheyAreWhole) {
    const bytes whole = saved_file();
    // The sum leaves out the header, so the cases that change bytes 4 to 7 still have a matching
    // checksum and must be refused for their offsets. A zero at the end does not change the sum
    // either, so the long file needs no `seal` and must be refused for its size.
    const struct {
        const char *what;
        bool loads;
        void (*change)(bytes &);
    } cases[] = {
        {"as it was",                  true,  [](bytes &) {}                                     },
        {"marked by the manager",      true,  [](bytes &file) { file[0] |= 0xC0; }               },
        {"empty",                      false, [](bytes &file) { file.clear(); }                  },
        {"cut in the header",          false, [](bytes &file) { file.resize(5); }                },
        {"cut short",                  false, [](bytes &file) { file.pop_back(); }               },
        {"short, with a checksum",     false, [](bytes &file) { file.pop_back(), seal(file); }   },
        {"long, with a checksum",      false, [](bytes &file) { file.push_back(0); }             },
        {"another byte in the record", false, [](bytes &file) { file[400]++; }                   },
        {"the record begins earlier",  false, [](bytes &file) { file[7]--; }                     },
        {"another program's",          false, [](bytes &file) { file[8 + 3] = 0x3C, seal(file); }},
        {"the texts end early",        false, [](bytes &file) { file[5] = 0; }                   },
        {"the texts never end",        false, [](bytes &file) { file[4] = file[5] = 0xFF; }      },
    };
    for (const auto &[what, loads, change] : cases) {
        SCOPED_TRACE(what);
        bytes file = whole;
        change(file);
        start_launcher();
        const bytes saved = record_of_the_game();
        // The file holds the record as `start_launcher` makes it. One more point makes the game in
        // memory differ from it, so a load that did nothing can be told from one that worked.
        shared_block->record.points++;
        const bytes played = record_of_the_game();
        write_file(in_nvram("adventure_save_5.save"), file);
        load_from_nvram();
        EXPECT_EQ(shared_block->handover_state, loads ? request : load_failed);
        EXPECT_TRUE(record_of_the_game() == (loads ? saved : played));
        EXPECT_TRUE(read_file(in_nvram("adventure_save_5.save")) == file);

        // The file that is the record and nothing else has no other marks than its size.
        if (std::string(what).find("short") == std::string::npos) continue;
        write_file(in_nvram("game5"), {file.begin() + 33, file.end()});
        // The load before this one has left `load_failed`, with which the next check would pass
        // whatever happened.
        shared_block->handover_state = request;
        load_from_file();
        EXPECT_EQ(shared_block->handover_state, load_failed);
        EXPECT_TRUE(record_of_the_game() == played);
    }
}

// 884 bytes are enough for a new game. With fewer the manager is asked, and it cannot show itself.
TEST(SavedGames, StayWhenThereIsNoRoomForAnother) {
    constexpr std::size_t nvram_size = 8192, room_beside_file = 64;
    const bytes whole = saved_file(), damaged(whole.begin(), whole.begin() + 300);
    const struct {
        const char *what;
        bytes old;
        std::size_t free;
        bool saves;
    } cases[] = {
        {"just enough room",   {},      884, true },
        {"a byte too few",     {},      883, false},
        {"the slot is in use", whole,   0,   true },
        {"by a damaged game",  damaged, 500, false},
    };
    for (const auto &[what, old, free, saves] : cases) {
        SCOPED_TRACE(what);
        const guest_run save = run_guest(save_to_nvram.address, [&] {
            start_launcher();
            // The other file is made so large that exactly `free` bytes remain. Without an old
            // game, 884 free bytes mean 884 + 64 = 948 not taken, and `others` gets 8192 - 948 =
            // 7244 bytes, with its own 64 beside it.
            std::size_t taken = free + room_beside_file;
            if (!old.empty())
                write_file(in_nvram("adventure_save_5.save"), old), taken += old.size() + room_beside_file;
            write_file(in_nvram("others"), bytes(nvram_size - taken));
        });
        EXPECT_EQ(save.at(block + 0x42), saves ? request : save_failed);
        EXPECT_TRUE(read_file(in_nvram("adventure_save_5.save")) == (saves ? whole : old));
    }
}

// Plays on until the game is saved.
constexpr u32 behind_save = launcher + 0x1FFE;
// This is a call by hand: the return address goes on the stack, and `save_game` runs until the
// program counter gets there. The two are separate so that the save alone can be killed or run
// with a full disk.
static void start_saving(u32 function) {
    push(behind_save);
    cpu.pc = function;
}
static void save_game() {
    while (cpu.pc != behind_save)
        if (disp_turn()) os9_service();
}

// The game writes the slot's digit into the launcher's module.
TEST(SavedGames, LeaveSavedStatesAsTheyAre) {
    start_launcher();
    // The state is taken before the save changes the launcher's module, and must still load
    // afterwards.
    ASSERT_EQ(save_write_slot(1), 0);
    start_saving(save_to_nvram.address);
    save_game();
    EXPECT_EQ(shared_block->handover_state, request);
    EXPECT_EQ(save_load_slot(1), 0);
}

#ifndef _WIN32
// Whenever the program is ended, and wherever the disk is full, the slot has the old game or the new one.
TEST(SavedGames, AreTheOldOrTheNewOne) {
    const bytes old = saved_file();
    for (const auto &[save, name, header_size] : {
             std::tuple{save_to_nvram.address, "adventure_save_5.save", 33},
             {save_to_file.address,  "game5",                 0 }
    }) {
        SCOPED_TRACE(name);
        // A slot's file is taken whole, as 33 - 33 = 0 bytes are skipped. The other kind has no
        // header, so 33 bytes are skipped and the record alone remains.
        const bytes old_file(old.begin() + 33 - header_size, old.end());
        const auto play_on = [&] {
            start_launcher();
            write_file(in_nvram(name), old_file);
            // The new file must differ from the old one, or the checks could not tell which of
            // them was found.
            shared_block->record.points++;
            start_saving(save);
        };
        play_on();
        save_game();
        const bytes new_file = read_file(in_nvram(name));
        EXPECT_EQ(new_file.size(), old_file.size());
        EXPECT_FALSE(new_file == old_file);

        play_on();
        int call = 0;
        // The old file is put back before each attempt, as an earlier one may already have
        // replaced it. `call` grows until the save makes fewer calls than that and is no longer
        // killed, which ends the loop with the new file in place.
        while (write_file(in_nvram(name), old_file), killed_before_call(call, save_game)) {
            const bytes found = read_file(in_nvram(name));
            EXPECT_TRUE(found == old_file || found == new_file) << "killed before call " << call;
            call++;
        }
        EXPECT_TRUE(read_file(in_nvram(name)) == new_file);
        // Otherwise a save that was hardly ever interrupted would pass as well.
        EXPECT_GT(call, 5);

        // The record has at least 698 bytes, so 600 free bytes let the writing begin but not
        // finish. Only 10000 are enough, and in the other cases the old file must survive.
        for (const std::size_t bytes_free : {0, 1, 20, 600, 10000}) {
            play_on();
            with_full_disk(bytes_free, save_game);
            const bool saves = bytes_free > new_file.size();
            EXPECT_EQ(shared_block->handover_state, saves ? request : save_failed);
            EXPECT_TRUE(read_file(in_nvram(name)) == (saves ? new_file : old_file)) << bytes_free << " bytes free";
        }
    }
}
#endif

TEST(SavedGames, AreNotSilentlyLost) {
    const guest_run save = run_guest(save_to_nvram.address, [] {
        start_launcher();
        // The directory is not empty, so it cannot simply be replaced by a file or removed.
        std::filesystem::create_directories(in_nvram("adventure_save_5.save") + "/in the way");
    });
    EXPECT_EQ(save.at(block + 0x42), save_failed);
}

// The kernel reads no directories of the NVRAM, so this one lies on the disc. Nor does it compare names: none is found.
TEST(SavedGames, AreListedWithAllOtherFiles) {
    // The directory's name lies 12 bytes before the function that is run here, so a name put there
    // must fit into these with its end.
    constexpr u32 entry_size = 32, describe_file = launcher + 0x2B9E, nvram_directory = launcher + 0x2B92;
    const guest_run run = run_guest(describe_file, [] {
        // Entry 2 stays empty, and `gone` has no file behind it. The zeros also end the names,
        // which are copied without an end.
        bytes directory(4 * entry_size);
        for (const auto &[number, name] : {
                 std::pair{0, "one" },
                 {1, "gone"},
                 {3, "two" }
        })
            std::copy_n(name, std::strlen(name), &directory[number * entry_size]);
        test_disc disc = game_programs();
        disc.add_file("dir", directory);
        fresh_machine_with(disc);
        put_text(nvram_directory, "dir");
        write_file(in_nvram("one"), bytes(100));
        write_file(in_nvram("two"), bytes(998));
        // Each file that exists counts with its size and 256 more, on top of 22: 22 + 356 + 1254 =
        // 1632. The empty entry and `gone` add nothing.
        EXPECT_EQ(scan_nvram(space_taken, nullptr, nullptr), 22 + 100 + 256 + 998 + 256);
        EXPECT_EQ(scan_nvram(count_files, put_text(here, "*"), nullptr), 0);

        cpu.d[0] = open_path(put_text(here, "/nvr/two"), read_only);
        cpu.d[1] = here;
        // The path just opened has eight characters, so this name overwrites its closing zero. The
        // file must therefore be opened first.
        put_text(here + 8, "two");
        push(there), push(998);
    });
    const auto &entry = *reinterpret_cast<const nvram_list_entry *>(&run.memory[there]);
    EXPECT_EQ(entry.status, no_saved_game);
    EXPECT_EQ(entry.size, 998);
    EXPECT_STREQ(entry.name.items, "two");
}
