/*
 * Checks that the kernel's state survives being written to a byte stream and read back.
 * busy_machine first puts entries into several of the kernel's tables. save and restore then run
 * the same os9_state_io in its two directions, and the tests compare the bytes, read numbers at
 * computed places or damage them. The registers in cpu are copied and put back by the tests
 * themselves, next to the stream.
 */
#include <gtest/gtest.h>

#include <random>

#include "runtime/machine/log.h"
#include "runtime/machine/os9_tables.h"
#include "runtime/machine/save_stream.h"
#include "tests/disc/test_disc.h"
#include "tests/support/fresh_machine.h"
#include "tests/support/system_call.h"
#include "tests/support/test_module.h"

static save_stream save() {
    save_stream stream;
    os9_state_io(stream);
    EXPECT_EQ(stream.error, save_ok);
    return stream;
}

// The bytes are copied into a new stream, so one saved state can be restored many times.
static int restore(const save_stream &saved) {
    save_stream stream;
    stream.reading = true;
    stream.data = saved.data;
    os9_state_io(stream);
    // A load without an error must have used up the stream to its last byte. After an error the
    // position may be anywhere.
    EXPECT_TRUE(stream.error || stream.position == stream.data.size());
    return stream.error;
}

static int call_with_name(os9_code code, const std::string &name) {
    cpu.a[0] = put_text(name);
    return system_call(code);
}

// The child runs, a module is loaded, an alarm is set, and path 3 is in the middle of an NVRAM file.
static void busy_machine() {
    test_disc disc;
    disc.add_file("child", test_module{"child"}.bytes());
    fresh_machine_with(disc);

    cpu.d[0] = 2;
    ASSERT_EQ(call_with_name(I_Create, "/nvr/save"), 0);
    // D0 is left as I_Create returned it, so the five bytes go to the new path.
    cpu.d[1] = 5;
    ASSERT_EQ(system_call(I_Write), 0);
    cpu.d[1] = cpu.d[2] = 0;
    ASSERT_EQ(call_with_name(F_Fork, "child"), 0);
    cpu.d[1] = 1, cpu.d[2] = 7, cpu.d[3] = 100;
    ASSERT_EQ(system_call(F_Alarm), 0);
    // The parent now waits, so process 2 is current when this returns, and cpu holds the child's
    // registers.
    ASSERT_EQ(system_call(F_Wait), 0);
}

TEST(KernelState, IsPutBackWhole) {
    busy_machine();
    const cpu_state child = cpu;
    const save_stream saved = save();

    // Path, process, file and memory are all changed here, so that a restore which forgets one of
    // them shows up below.
    cpu.d[0] = 3;
    ASSERT_EQ(system_call(I_Close), 0);
    ASSERT_EQ(system_call(F_Exit), 0);
    call_with_name(I_Delete, "/nvr/save");
    os9_mem_alloc(100'000);
    ASSERT_EQ(os9_current_pid(), 1);

    ASSERT_EQ(restore(saved), save_ok);
    cpu = child;
    // Saving once more must give the same bytes, which covers tables that no system call below
    // looks at.
    EXPECT_EQ(save().data, saved.data);
    EXPECT_EQ(os9_current_pid(), 2);
    // The position behind the five written bytes must have come back too: one more byte is already
    // past the end.
    cpu.d[0] = 3, cpu.d[1] = 1;
    EXPECT_EQ(system_call(I_Read), os9_end_of_file);
    EXPECT_EQ(kernel.changed_files.at(0).content.size(), 5u) << "what was written so far";
    // The child's exit status must reach D1 of the parent, whose wait was only in the saved state.
    cpu.d[1] = 9;
    EXPECT_EQ(system_call(F_Exit), 0);
    EXPECT_EQ(os9_current_pid(), 1);
    EXPECT_EQ(cpu.d[1], 9u);
}

// States outlive the build that wrote them: what lies where never changes.
TEST(KernelState, HasAFixedLayout) {
    busy_machine();
    const save_stream saved = save();
    std::size_t at = 0;
    // Gives the start of a part and moves on behind it, so the parts must be skipped in the order
    // in which they are stored.
    const auto skip = [&](std::size_t size) { return std::exchange(at, at + size); };
    const auto number = [&](std::size_t place) {
        u32 value;
        // The last of the four bytes goes through at(), so a number past the end throws. Copying
        // allows places that are not aligned.
        std::memcpy(&value, &saved.data.at(place + 3) - 3, sizeof value);
        return value;
    };
    const auto text = [&](std::size_t place) { return reinterpret_cast<const char *>(&saved.data.at(place)); };

    const std::size_t blocks = skip(4);
    skip(8 * number(blocks));
    EXPECT_EQ(number(at - 8) + number(at - 4), os9_pool_end);
    // Four processes of 1456 bytes each, which is why the second one is read 1456 bytes further
    // on.
    const std::size_t processes = skip(5824);
    EXPECT_EQ(number(processes + 4), 1u);
    EXPECT_EQ(number(processes + 1456 + 4), 2u);
    EXPECT_EQ(number(skip(4)), 1u) << "the current process";
    const std::size_t alarm = skip(512);
    EXPECT_EQ(number(alarm + 12), 7u);
    EXPECT_EQ(number(alarm + 16), 355'000u);
    EXPECT_EQ(number(skip(4)), 2u) << "the next alarm";
    const std::size_t line_event = skip(704);
    EXPECT_STREQ(text(line_event + 4), "line_event");
    EXPECT_EQ(number(line_event + 40), 0x0001FFFFu);
    EXPECT_EQ(number(skip(4)), 0u);
    const std::size_t timers = skip(32);
    EXPECT_EQ(number(timers), 5916u);
    EXPECT_EQ(number(timers + 24), 4733u);
    const std::size_t modules = skip(1664);
    EXPECT_STREQ(text(modules + 52), "child");
    EXPECT_EQ(number(modules + 52 + 40), 2u) << "links";
    EXPECT_EQ(number(skip(4)), 2u) << "modules";
    EXPECT_EQ(number(skip(4)), 3u) << "the next process";
    const std::size_t fork = skip(240);
    EXPECT_EQ(number(fork), 2u);
    EXPECT_EQ(number(fork + 128 + 64), behind_call) << "where the parent goes on";
    // There are 32 paths of 144 bytes, and path 3 begins 432 bytes into them. Adding 144 again
    // below reaches path 4, which is not open.
    const std::size_t path = skip(32 * 144) + 3 * 144;
    EXPECT_EQ(number(path), 3u);
    EXPECT_EQ(number(path + 8), 1u);
    EXPECT_STREQ(text(path + 12), "/nvr/save");
    EXPECT_EQ(number(path + 140), 5u);
    EXPECT_EQ(number(path + 144 + 140), 0xFFFFFFFFu);
    EXPECT_EQ(number(skip(4)), 1u) << "files that are being written";
    EXPECT_EQ(number(skip(4 + 4)), 4u) << "save";
    EXPECT_EQ(number(skip(4 + 5)), 5u);
    EXPECT_EQ(at, saved.data.size());
}

// A damaged state is refused, or the machine can live with it.
TEST(KernelState, SurvivesDamage) {
    busy_machine();
    const cpu_state child = cpu;
    const save_stream saved = save();
    // The fixed seed gives the same damage in every run, so a failing round can be repeated.
    std::mt19937 random(3);
    for (int round = 0; round < 3000; round++) {
        save_stream damaged = saved;
        for (int i = 0; i < 3; i++) damaged.data[random() % damaged.data.size()] = static_cast<u8>(random());
        if (round % 10 == 0) damaged.data.resize(random() % damaged.data.size());
        // The calls of the round before have changed the registers.
        cpu = child;
        if (restore(damaged)) continue;
        // With the clock at the deadline, os9_service finds its time come. Results from here on
        // are not checked: the calls only have to return.
        cpu.guest_clock = cpu.guest_deadline;
        os9_service();
        for (u32 path = 0; path < 32; path++) {
            cpu.d[0] = path, cpu.d[1] = 10, cpu.a[0] = 0x9000;
            os9_syscall(I_Read, behind_call);
            cpu.d[0] = path;
            os9_syscall(I_Close, behind_call);
        }
        call_with_name(F_Link, "child");
        os9_mem_free(os9_mem_alloc(1000), 1000);
        if (os9_current_pid() != 1) os9_syscall(F_Exit, behind_call);
    }
}
