// The C library that all game programs share.
#include <gtest/gtest.h>

#include "guest/abi/modules.h"
#include "guest/library/arithmetic.h"
#include "guest/library/configuration.h"
#include "guest/library/strings.h"
#include "guest/library/system_calls.h"
#include "runtime/machine/host.h"
#include "tests/support/fresh_machine.h"
#include "tests/support/guest_run.h"

// Most tests call the library straight from C++ without `run_guest`, so the registers it needs are
// set here: A6 for the data area and A7 for an empty stack. Some tests compare A7 at the end to
// see that a call has left nothing there.
class GuestLibrary : public testing::Test {
    void SetUp() override {
        fresh_machine();
        cpu.a[6] = data_area + 0x8000;
        cpu.a[7] = stack_top;
    }
};
constexpr u32 a = scratch, b = scratch + 0x100, c = scratch + 0x200, last_bytes = guest_ram_size - 2;

TEST_F(GuestLibrary, PrintsAsTheGamesFormatsAsk) {
    // The value for `%s` is the guest address of a text. A width counts sign and prefix, so
    // `%#06X` gives 0X and four digits, and a lone percent sign at the end prints nothing.
    const struct {
        const char *format;
        i32 value;
        const char *printed;
    } cases[] = {
        {"%d%%",     -7,          "-7%"        },
        {"%5d|",     42,          "   42|"     },
        {"%-5d|",    42,          "42   |"     },
        {"%05d",     -42,         "-0042"      },
        {"%+ld",     42,          "+42"        },
        {"%.3d",     7,           "007"        },
        {"%d",       -2147483647, "-2147483647"},
        {"%u",       -1,          "4294967295" },
        {"%x %",     0xBEEF,      "beef "      },
        {"%#06X",    0xBE,        "0X00BE"     },
        {"%o",       8,           "10"         },
        {"%c",       'x',         "x"          },
        {"<%s>",     b,           "<name>"     },
        {"<%6s>",    b,           "<  name>"   },
        {"<%-6.2s>", b,           "<na    >"   },
        {"no value", 0,           "no value"   },
    };
    put_text(b, "name");
    for (const auto &test : cases) {
        const i32 length = sprintf(text(a), put_text(c, test.format), test.value);
        EXPECT_EQ(read_text(text(a)), test.printed) << test.format;
        EXPECT_EQ(length, static_cast<i32>(std::strlen(test.printed)));
    }
    EXPECT_EQ(cpu.a[7], stack_top);
}

// Guest memory goes on at its start behind its end, whatever a text on the disc says.
TEST_F(GuestLibrary, StaysWithinGuestMemory) {
    sprintf(text(last_bytes), put_text(c, "%s"), put_text(b, "name"));
    EXPECT_EQ(load<u16>(last_bytes), 'n' << 8 | 'a');
    EXPECT_EQ(load<u16>(0), 'm' << 8 | 'e');
    EXPECT_EQ(read_text(text(last_bytes)), "name");
    EXPECT_EQ(read_text(strcpy(text(a), text(last_bytes))), "name");

    // More values than there are, an address that is none, a width and a text without an end
    EXPECT_GT(sprintf(text(a), put_text(c, "%s %d %x %s"), 0xFFFFFFFF), 0);
    // The huge width is cut so that the text and its end just fill guest memory.
    EXPECT_EQ(sprintf(text(a), put_text(c, "%999999999999d"), 1), i32{guest_ram_size} - 1);
    std::memset(guest_ram, 'x', guest_ram_size);
    EXPECT_EQ(strlen(text(a)), i32{guest_ram_size} - 1);
    // The format has no end either. What is tested is that the call returns.
    sprintf(text(a), text(b));
}

TEST_F(GuestLibrary, HandlesTextsAsC) {
    put_text(a, "one two");
    put_text(b, "two");
    // Positions count from 1, which leaves 0 for a text that is not found. `two` begins behind
    // four characters, hence 5, and a search from 6 misses it.
    EXPECT_EQ(find_text(text(a), text(b)), 5);
    EXPECT_EQ(find_text(text(a), text(b), 6), 0);
    EXPECT_EQ(strchr(text(a), ' ').address, a + 3);
    EXPECT_FALSE(strchr(text(a), 'x'));
    EXPECT_LT(strcmp(text(a), text(b)), 0);
    EXPECT_EQ(strncmp(text(a + 4), text(b), 3), 0);
    EXPECT_EQ(read_text(strcat(text(a), text(b))), "one twotwo");

    std::memset(ram_at(c), 'x', 8);
    strncpy(text(c), text(b), 5);
    // The five bytes written are `two` and two zeros, so the word from the third byte on is `o`,
    // 0, 0 and an old `x`.
    EXPECT_EQ(load(c + 2), static_cast<u32>('o' << 24 | 'x')) << "zeros fill the size and no more";
    strncpy(text(c), text(a), 2);
    EXPECT_EQ(load(c), static_cast<u32>('o' << 24 | 'n' << 16 | 'o' << 8)) << "no room for the end";

    // A plain copy from the front would read bytes it has just written and spread the first `o`,
    // giving `oooooooowo`.
    memcpy(pointer<u8>(a + 1), pointer<u8>(a), 7);
    EXPECT_EQ(read_text(text(a)), "oone twowo") << "the blocks may overlap";
}

TEST_F(GuestLibrary, DividesTowardZero) {
    EXPECT_EQ(divide(-7, 2), -3);
    EXPECT_EQ(cpu.d[1], static_cast<u32>(-1));
    EXPECT_EQ(remainder(7, -2), 1);
    // The quotient 2147483648 does not fit into 32 bits, so the dividend comes back unchanged. In
    // C++ itself this division would be undefined.
    EXPECT_EQ(divide(std::numeric_limits<i32>::min(), -1), std::numeric_limits<i32>::min());
    EXPECT_EQ(divide_unsigned(0xFFFFFFFF, 2), 0x7FFFFFFFu);
    // The product is 0x100020001, of which the lower 32 bits remain.
    EXPECT_EQ(multiply(0x10001, 0x10001), 0x20001);
    EXPECT_EXIT(divide(1, 0), testing::ExitedWithCode(1), "CPU exception 5");
}

TEST_F(GuestLibrary, FindsTheDevices) {
    const text video = device_name(video_device, 1);
    EXPECT_EQ(read_text(video), "/vid");
    EXPECT_EQ(read_text(device_parameters(video)), "PL#2:LI=\"525\":TV:");
    EXPECT_FALSE(device_name(video_device, 2));
    EXPECT_FALSE(device_parameters(put_text(a, "/none")));
    free_text(video);
    EXPECT_EQ(device_name(audio_device, 1).address, video.address) << "the memory is free again";
    EXPECT_EQ(cpu.a[7], stack_top);
}

// A file is written, read back and deleted. During run-ahead the writer would wait, whose interruptions are tried here.
constexpr function<i32(text name)> keep_file{tribes + 0x21800};

GUEST_FUNCTION(keep_file, text name)
    i32 path, size;
BEGIN:
    await(path = create_file(name, read_and_write, 0, 0));
    await(size = write_path(path, pointer<u8>(b), 4));
    seek_path(path, -3, from_end);
    // Each count is added as a decimal digit. 4 bytes were written, the read from three before the
    // end gets 3 of the 100 it asks for, and the next gets 0, which makes 430.
    size = size * 10 + read_path(path, pointer<u8>(c), 100);
    size = size * 10 + read_path(path, pointer<u8>(c), 100);
    close_path(path);
    await(delete_file(name));
    return size;
END

TEST_F(GuestLibrary, KeepsFiles) {
    const guest_run kept = run_guest(keep_file.address, [] {
        store(b, 0x01020304);
        cpu.d[0] = put_text(a, "/nvr/test").address;
    });
    EXPECT_EQ(kept.cpu.d[0], 430u) << "written, read, and nothing left to read";
    EXPECT_EQ(kept.at<u32>(c), 0x02030400u);

    EXPECT_EQ(open_path(put_text(a, "/nvr/test"), read_only), -1);
    EXPECT_EQ(module_errno(), os9_path_not_found);
}

// The kernel's event of that name is how the main game keeps time.
constexpr function<i32()> three_pictures{tribes + 0x21900};

GUEST_FUNCTION(three_pictures)
    i32 event, pictures, value;
BEGIN:
    event = link_event(text(a));
    // The value returned by each wait is added, so the result is 3 only if no wait reports more
    // than one picture at the end.
    for (pictures = 0; pictures < 3; pictures += value) await(value = wait_for_event(event, 1, 1));
    return pictures;
END

TEST_F(GuestLibrary, WaitsForThePicture) {
    const guest_run run = run_guest(three_pictures.address, [] { put_text(a, "line_event"); });
    EXPECT_EQ(run.cpu.d[0], 3u);
    // The division allows for the work between the waits: any time from 17748 to 23663 passes.
    EXPECT_EQ(run.cpu.guest_clock / 5916, 3);
}

// The game's own code calls the library where its own was: with arguments in registers, or all on the stack.
TEST_F(GuestLibrary, IsCalledByTheGamesOwnCode) {
    const guest_run printed = run_guest(tribes + 0x1BAEA, [] {
        cpu.d[0] = a, cpu.d[1] = put_text(c, "%d %d").address;
        // The last value pushed lies on top and is printed first.
        push(2), push(1);
    });
    EXPECT_EQ(printed.at<u32>(a), static_cast<u32>('1' << 24 | ' ' << 16 | '2' << 8));

    const auto sleep = [](u32 place) {
        return run_guest(place, [] {
            // The time is given both in D0 and on the stack, so the same setup serves both ways of
            // calling. The other registers get a value that the library must leave alone, as the
            // calling code may still need it.
            cpu.d[0] = 10;
            cpu.d[2] = cpu.a[0] = cpu.a[1] = 5;
            push(10);
        });
    };
    for (const u32 place : {tribes + 0x1DAB4, nvrui + 0xAB3E}) {
        const guest_run slept = sleep(place);
        EXPECT_EQ(slept.cpu.guest_clock / 3550, 10);
        for (const u32 kept : {slept.cpu.d[2], slept.cpu.a[0], slept.cpu.a[1]}) EXPECT_EQ(kept, 5u);
        // The four bytes of the pushed argument are still there, for the caller to remove.
        EXPECT_EQ(slept.cpu.a[7], stack_top - 4);
    }
}
