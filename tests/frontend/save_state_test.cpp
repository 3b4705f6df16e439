/*
 * Saves and loads the machine's state, in slot files and in memory, and checks that a load gives
 * back the same machine or changes nothing. The helpers read and build slot files on their own:
 * unpack turns a file into the plain state, put_number alters it, and as_one_chunk and with_crc
 * make a valid file of it again. A change to the state's layout or to the file format therefore
 * has to be made here as well.
 */
#include "frontend/save_state.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <map>

#include "frontend/main_loop.h"
#include "runtime/machine/checksum.h"
#include "runtime/machine/dispatch.h"
#include "runtime/machine/files.h"
#include "runtime/machine/log.h"
#include "runtime/machine/os9.h"
#include "tests/disc/test_disc.h"
#include "tests/support/fresh_machine.h"
#include "tests/support/journey.h"
#include "tests/support/recorded_run.h"
#include "tests/support/whole_file.h"

static void run_fields(int count) {
    main_loop_active = true;
    while (count--) host_run_field();
}

static void start(int fields = 10) {
    fresh_machine_with("mixed_work");
    run_fields(fields);
}

// The whole state as bytes, so that two moments can be compared with ==.
static bytes machine() {
    save_stream state;
    EXPECT_EQ(save_snapshot_mem(state), 0);
    return state.data;
}

static std::string slot_file(int slot) { return saves_dir + "/quick_0" + std::to_string(slot) + ".state"; }

// Copied byte by byte because the numbers in a file stand at odd places, such as right behind a
// chunk's one byte of kind.
static u32 number_at(const bytes &from, std::size_t at) {
    u32 number;
    std::memcpy(&number, from.data() + at, sizeof number);
    return number;
}
static void put_number(bytes &to, std::size_t at, u32 number) { std::memcpy(to.data() + at, &number, 4); }

// Kind 1 is followed by size bytes to copy. Any other kind stands for size zeros and has no bytes
// behind it.
struct chunk {
    u8 kind;
    u32 size;
};

// The state in a slot file, and how it is stored there.
static bytes unpack(const bytes &file, std::vector<chunk> &chunks) {
    bytes state;
    // Four bytes of length come first and four of CRC last. With only the CRC left, at + 4 equals
    // the file's size and the loop ends.
    for (std::size_t at = 4; at + 4 < file.size();) {
        const chunk next{file[at], number_at(file, at + 1)};
        at += 5;
        if (next.kind == 1) state.insert(state.end(), &file.at(at), &file.at(at) + next.size), at += next.size;
        else state.resize(state.size() + next.size);
        chunks.push_back(next);
    }
    EXPECT_EQ(state.size(), number_at(file, 0));
    return state;
}

// The CRC covers everything before it, so it is worked out before the file grows by its four
// bytes.
static bytes with_crc(bytes file) {
    const u32 crc = crc_32(file.data(), file.size());
    file.resize(file.size() + 4);
    put_number(file, file.size() - 4, crc);
    return file;
}

// A valid file without any run of zeros: 4 bytes of length, 1 of kind and 4 of size make the 9
// before the state.
static bytes as_one_chunk(const bytes &state) {
    bytes file(9 + state.size());
    put_number(file, 0, static_cast<u32>(state.size()));
    file[4] = 1;
    put_number(file, 5, static_cast<u32>(state.size()));
    std::copy(state.begin(), state.end(), file.begin() + 9);
    return with_crc(file);
}

constexpr std::size_t memory_at = 12 + 104 + 4 + 4; // in the state, behind header, registers and memory size

TEST(SaveStates, AMachineGoesOnAsItWouldHave) {
    begin_in_the_valley();
    skip_render = false;
    ASSERT_EQ(save_write_slot(1), 0);
    const recorded_run without_load = record([] { walk_about(600); });
    const bytes slot = read_file(slot_file(1));

    // The second machine starts anew and runs 20 fields, so it differs from the saved one until
    // the load. The file's bytes were kept in a variable across the restart.
    start_game_again();
    run_fields(20);
    write_file(slot_file(1), slot);
    ASSERT_EQ(save_load_slot(1), 0);
    const recorded_run after_load = record([] { walk_about(600); });
    EXPECT_EQ(after_load.pictures, without_load.pictures);
    expect_same_end(without_load, after_load);
}

// Also what a loaded state has left above the memory in use.
TEST(SaveStates, ASnapshotPutsAllMemoryBack) {
    start();
    ASSERT_EQ(save_write_slot(1), 0);
    constexpr u32 size = 0x10000;
    // Taken after the save, so the load puts the top of used memory back to this place or below.
    // The 1 stays there all the same, and the snapshot has to include it.
    const u32 place = os9_mem_alloc(2 * size);
    store<u8>(place, 1);
    ASSERT_EQ(save_load_slot(1), 0);
    EXPECT_LE(os9_high_water, place);
    EXPECT_EQ(load<u8>(place), 1);

    save_stream snapshot, later;
    ASSERT_EQ(save_snapshot_mem(snapshot), 0);
    ASSERT_EQ(os9_mem_alloc(4 * size), place);
    store<u8>(place, 2);
    store<u8>(place + 3 * size, 2);
    ASSERT_EQ(save_snapshot_mem(later), 0);
    // The last round matters most: going back to the first snapshot must also clear the 2 at place
    // + 3 * size, which was 0 when it was taken.
    for (const auto &[state, there, above] : {
             std::tuple{&snapshot, 1, 0},
             {&later,    2, 2},
             {&snapshot, 1, 0}
    }) {
        ASSERT_EQ(save_restore_mem(*state), 0);
        EXPECT_EQ(load<u8>(place), there);
        EXPECT_EQ(load<u8>(place + 3 * size), above);
    }
}

TEST(SaveStates, ASlotFileLeavesLongRunsOfZerosOut) {
    start();
    constexpr u32 place = 0x130000;                                 // empty memory below the pool
    // Bytes 0 to 9 make one literal chunk of 10, since 7 zeros are too few to leave out. The 8
    // zeros from 10 to 17 become a chunk of their own, and byte 18 a literal of 1.
    for (const u32 at : {0, 1, 9, 18}) store<u8>(place + at, 0xAA); // then 7 zeros, 8 zeros, and many
    ASSERT_EQ(save_write_slot(1), 0);

    std::vector<chunk> chunks;
    const bytes state = unpack(read_file(slot_file(1)), chunks);
    EXPECT_EQ(number_at(state, 0), 0x56585354u);
    EXPECT_EQ(number_at(state, 4), 1u);
    EXPECT_EQ(number_at(state, 8) & 1, 1u);
    EXPECT_EQ(number_at(state, state.size() - 4), 0x56585354u);
    EXPECT_TRUE(std::equal(guest_ram, guest_ram + os9_high_water, state.begin() + memory_at));

    u64 at = 0;
    std::vector<u32> sizes;
    for (const auto &[kind, size] : chunks) {
        // at counts bytes of the state, not of the file. The first size kept is that of the first
        // chunk to begin at the place or behind it.
        if (at >= memory_at + place && sizes.size() < 3) sizes.push_back(size);
        at += size;
    }
    EXPECT_EQ(sizes[0], 10u) << "7 zeros stay in the literal chunk";
    EXPECT_EQ(sizes[1], 8u);
    EXPECT_EQ(sizes[2], 1u);
}

TEST(SaveStates, WhatIsNoStateOfThisVersionIsRefused) {
    start();
    ASSERT_EQ(save_write_slot(1), 0);
    const bytes file = read_file(slot_file(1));
    std::vector<chunk> chunks;
    const bytes state = unpack(file, chunks);
    // Changes one number and packs the state again with a correct CRC, so that a refusal is due to
    // the number and not to the checksum.
    const auto with = [&](std::size_t at, u32 number) {
        bytes changed = state;
        put_number(changed, at, number);
        return as_one_chunk(changed);
    };
    const auto part = [](const bytes &of, std::size_t size) { return bytes(of.begin(), of.begin() + size); };
    const bytes chunks_only = part(file, file.size() - 4);
    // Behind the memory comes the number of free blocks, and four bytes on the first block's
    // address.
    const std::size_t kernel_at = memory_at + os9_high_water;

    std::map<std::string, bytes> files;
    files["empty"] = {};
    files["only a length"] = with_crc(part(file, 4));
    files["cut in a chunk's head"] = with_crc(part(file, 7));
    files["cut in the middle"] = with_crc(part(file, file.size() / 2));
    files["cut before the last byte"] = with_crc(part(chunks_only, chunks_only.size() - 1));
    files["without its CRC"] = chunks_only;
    files["a length of 4 GiB"] = with_crc(bytes(9, 255));
    // Claims a state of 16 bytes and then a run of 17 zeros.
    files["a chunk longer than the state"] = with_crc({16, 0, 0, 0, 0, 17, 0, 0, 0});
    // Here the CRC is left as it was, so a single changed byte must be noticed wherever it is.
    for (const std::size_t place : {std::size_t{0}, std::size_t{4}, file.size() / 2, file.size() - 1})
        (files["another byte at " + std::to_string(place)] = file)[place]++;
    files["text"] = bytes(1000, 'x');
    files["another magic"] = with(0, 0x56585355);
    files["another version"] = with(4, 2);
    // Flips a bit other than the lowest, which the test above expects to be set.
    files["another game"] = with(8, number_at(state, 8) ^ 2);
    files["memory beyond 16 MiB"] = with(memory_at - 4, guest_ram_size + 1);
    files["less memory than there always is"] = with(memory_at - 4, 0);
    files["a clock that has run for ever"] = with(12 + 84, 0x7FFFFFFF);
    files["a deadline in a thousand years"] = with(12 + 92, 0x00FFFFFF);
    files["billions of free blocks"] = with(kernel_at, 0xFFFFFFFF);
    files["a free block outside of the pool"] = with(kernel_at + 4, 0);
    files["another end"] = with(state.size() - 4, 0);
    files["a state that ends in the memory"] = as_one_chunk(part(state, 70000));
    files["a state that ends in the tables"] = as_one_chunk(part(state, state.size() - 400));

    // Moves the machine on from the saved moment. Otherwise a load that was refused halfway could
    // go unnoticed.
    run_fields(10);
    const bytes before = machine();
    for (const auto &[what, content] : files) {
        SCOPED_TRACE(what);
        write_file(slot_file(2), content);
        EXPECT_EQ(save_load_slot(2), -1);
        EXPECT_TRUE(machine() == before);
    }
    // The counterpart to the refusals: as_one_chunk itself makes files that load.
    write_file(slot_file(2), as_one_chunk(state));
    EXPECT_EQ(save_load_slot(2), 0) << "the untouched state, stored otherwise";
}

// Others have the same launcher.
TEST(SaveStates, AStateBelongsToItsDisc) {
    const auto start_with = [](const bytes &story) {
        test_disc disc("mixed_work");
        disc.add_file("story", story);
        fresh_machine_with(disc);
    };
    start_with({1});
    ASSERT_EQ(save_write_slot(1), 0);
    const bytes file = read_file(slot_file(1));
    // The same story loads; one of the same length with another byte does not, nor does a longer
    // one.
    for (const auto &[story, loads] : {
             std::pair{bytes{1},    true },
             {bytes{2},    false},
             {bytes{1, 1}, false}
    }) {
        start_with(story);
        write_file(slot_file(1), file);
        EXPECT_EQ(save_load_slot(1) == 0, loads);
    }
}

// It holds the addresses at which translated functions wait.
TEST(SaveStates, AStateGoesOnOnlyWithTheSameFunctions) {
    start();
    ASSERT_EQ(save_write_slot(1), 0);
    interp_mode = true;
    EXPECT_EQ(save_load_slot(1), -1);
    interp_mode = false;
    EXPECT_EQ(save_load_slot(1), 0);
    // Adds an entry within the translated code, after which the slot no longer fits. It comes
    // last, as nothing in this test takes it back.
    disp_enter_inside(translated_end - 2, [](u32 at) { return at; });
    EXPECT_EQ(save_load_slot(1), -1);
}

TEST(SaveStates, AFailedSaveCostsNothing) {
    start();
    ASSERT_EQ(save_write_slot(1), 0);
    const bytes before = read_file(slot_file(1));
    // Lets the machine change, so a slot that was overwritten after all would differ from the
    // bytes kept.
    run_fields(5);
    std::filesystem::create_directory(slot_file(1) + unfinished_file); // the new file cannot be written
    EXPECT_EQ(save_write_slot(1), -1);
    EXPECT_TRUE(read_file(slot_file(1)) == before);

    std::string modified;
    EXPECT_TRUE(save_slot_info(1, &modified));
    // The time depends on when the test runs, so only the length of its form is compared.
    EXPECT_EQ(modified.size(), std::string("2026-12-31 23:59").size());
}
