#include <gtest/gtest.h>

#include <random>

#include "runtime/machine/checksum.h"
#include "runtime/machine/log.h"
#include "tests/disc/test_disc.h"
#include "tests/support/fresh_machine.h"
#include "tests/support/system_call.h"
#include "tests/support/test_module.h"

static void insert(const test_disc &disc) {
    const std::string image = saves_dir + "/disc.bin";
    disc.write(image);
    ASSERT_EQ(disc_open(image), 0);
}

static int call_with_name(os9_code code, const std::string &name) {
    cpu.a[0] = put_text(name);
    return system_call(code);
}

// Where the pool would put the next small block: as before, when nothing was lost.
static u32 next_in_pool() {
    const u32 address = os9_mem_alloc(16);
    os9_mem_free(address, 16);
    return address;
}

TEST(Modules, StayAsLongAsSomebodyIsLinked) {
    fresh_machine();
    std::vector<u8> two = test_module{"first"}.bytes();
    const u32 second_at = static_cast<u32>(two.size());
    std::vector<u8> second = test_module{"second"}.bytes();
    for (const u8 byte : {0x12, 0x34, 0x56}) second.erase(second.end() - 3), second.push_back(byte);
    two.insert(two.end(), second.begin(), second.end());
    test_disc disc;
    disc.add_file("first", two);
    disc.add_file("cdi_space", test_module{"cdi_space"}.bytes());
    disc.add_file("picture", std::vector<u8>(5000, 1));
    insert(disc);

    EXPECT_EQ(call_with_name(F_Link, "first"), os9_module_not_found);
    testing::internal::CaptureStderr();
    EXPECT_EQ(call_with_name(F_Load, "/cd/FIRST more"), 0);
    const std::string log = testing::internal::GetCapturedStderr();
    char edition[100];
    std::snprintf(edition, sizeof edition,
                  "module 'second' has %zu bytes, its own CRC is 123456, that of all bytes %08x", second.size(),
                  crc_32(second.data(), second.size()));
    EXPECT_NE(log.find(edition), log.npos) << log;
    const u32 module = cpu.a[2];
    EXPECT_EQ(module, os9_pool_start);
    EXPECT_EQ(cpu.a[1], module + 72);
    EXPECT_EQ(cpu.d[0], 0x0101u);
    EXPECT_EQ(cpu.d[1], 0x8001u);
    EXPECT_EQ(call_with_name(F_Link, "Second"), 0);
    EXPECT_EQ(cpu.a[2], module + second_at);
    EXPECT_EQ(os9_module_end(module + 10), module + second_at);

    // Three links on both, then the file's memory is free.
    EXPECT_EQ(call_with_name(F_UnLoad, "first"), 0);
    EXPECT_EQ(call_with_name(F_UnLoad, "first"), os9_module_not_found);
    EXPECT_GT(next_in_pool(), module);
    cpu.a[2] = module + second_at + 5;
    EXPECT_EQ(system_call(F_UnLink), 0);
    EXPECT_EQ(system_call(F_UnLink), 0);
    EXPECT_EQ(system_call(F_UnLink), os9_module_not_found);
    EXPECT_EQ(next_in_pool(), module);

    EXPECT_EQ(call_with_name(F_Load, "cdi_space"), 0);
    EXPECT_EQ(cpu.a[2], 0xE8000u);
    EXPECT_EQ(call_with_name(F_Load, "picture"), os9_path_not_found);
    EXPECT_EQ(call_with_name(F_Load, "nothing"), os9_path_not_found);
    EXPECT_EQ(next_in_pool(), module);
}

TEST(Modules, CarryNamedData) {
    fresh_machine();
    cpu.d[0] = 766;
    cpu.d[1] = 0xABCD8000;
    cpu.d[2] = 0x81FF;
    ASSERT_EQ(call_with_name(F_DatMod, "GameData"), 0);
    const u32 module = cpu.a[2], data = cpu.a[1];
    EXPECT_EQ(data, module + 52);
    EXPECT_EQ(cpu.d[0], 0x0400u);
    EXPECT_EQ(cpu.d[1], 0x8000u);
    EXPECT_EQ(load<u8>(cpu.a[0]), 0) << "A0 is behind the name";
    EXPECT_EQ(load(module), 0x4AFC0001u);
    EXPECT_EQ(load(module + 4), 836u);
    EXPECT_EQ(load(module + 12), 820u);
    EXPECT_EQ(load<u16>(module + 16), 0x01FF);
    EXPECT_STREQ(reinterpret_cast<char *>(ram_at(module + 820)), "GameData");
    EXPECT_EQ(os9_mem_alloc(1), module + 848);

    EXPECT_EQ(call_with_name(F_DatMod, "gamedata"), os9_module_exists);
    EXPECT_EQ(call_with_name(F_Link, "gamedata"), 0);
    EXPECT_EQ(cpu.a[1], data);
    for (const u32 too_large : {os9_pool_end, 0xFFFFFFF0u, 0xFFFFFFFFu}) {
        cpu.d[0] = too_large;
        EXPECT_EQ(call_with_name(F_DatMod, "large"), os9_out_of_memory);
    }

    // Of a long name the first 31 characters count.
    const std::string long_name(40, 'n');
    cpu.d[0] = 4;
    EXPECT_EQ(call_with_name(F_DatMod, long_name), 0);
    EXPECT_EQ(call_with_name(F_Link, long_name), 0);
    EXPECT_EQ(call_with_name(F_DatMod, long_name + "x"), os9_module_exists);
}

// A disc with scratches: module headers and lists hold anything. The process may get nonsense, others lose nothing.

static void expect_others_unharmed_by(const std::vector<u8> &file, u32 data_area) {
    fresh_machine();
    test_disc disc;
    disc.add_file("broken", file);
    insert(disc);

    // The module and its data have just the room they need, and all other memory must stay as it is.
    const u32 room_size = ((static_cast<u32>(file.size()) + 15) & ~15u) + data_area;
    const u32 room = os9_mem_alloc(room_size), behind = room + room_size;
    os9_mem_alloc(16);
    os9_mem_free(room, room_size);
    cpu.a[0] = put_text("broken");
    cpu.d[1] = cpu.d[2] = 0;
    const std::vector<u8> before(guest_ram, guest_ram + guest_ram_size);
    if (system_call(F_Fork) == 0) {
        EXPECT_EQ(system_call(F_Wait), 0);
        EXPECT_EQ(system_call(F_Exit), 0);
    }
    EXPECT_EQ(std::memcmp(guest_ram, before.data(), room), 0);
    EXPECT_EQ(std::memcmp(ram_at(behind), &before[behind], guest_ram_size - behind), 0);
}

TEST(Modules, DamagedOnesReachNoOtherMemory) {
    test_module sound{"broken"};
    sound.data_size = sound.stack_size = 16;
    sound.initialised_data = {0, 8, 0, 16, 1, 2, 3, 4, 5, 6, 7, 8};
    sound.references = {0, 2, 8, 12, 0, 0, 0, 1, 8, 0, 0};
    constexpr u32 data_area = 16 + 16 + 256;

    const struct {
        std::vector<u16> test_module::*list;
        std::size_t place;
        u16 value;
    } scratches[] = {
        {&test_module::initialised_data, 0, 0xFFFF       }, // far before the data area
        {&test_module::initialised_data, 0, 1            }, // behind it
        {&test_module::initialised_data, 1, data_area - 2}, // across its end
        {&test_module::initialised_data, 2, 1            }, // more than the file has
        {&test_module::references,       0, 0x0010       },
        {&test_module::references,       2, data_area - 2},
        {&test_module::references,       2, 0xFFFF       },
        {&test_module::references,       1, 0xFFFF       },
    };
    for (const auto &scratch : scratches) {
        SCOPED_TRACE(&scratch - scratches);
        test_module broken = sound;
        (broken.*scratch.list)[scratch.place] = scratch.value;
        expect_others_unharmed_by(broken.bytes(), data_area);
    }

    std::mt19937 random(7);
    for (int round = 0; round < 50; round++) {
        SCOPED_TRACE(round);
        std::vector<u8> file = sound.bytes();
        for (int damage = 0; damage < 3; damage++) {
            const std::size_t at = 4 + random() % (file.size() - 4);
            const bool is_memory_size = at >= 56 && at < 64; // too much ends the program, as it should
            if (!is_memory_size) file[at] = static_cast<u8>(random() % 3 ? random() : 0xFF);
        }
        expect_others_unharmed_by(file, data_area);
    }
}
