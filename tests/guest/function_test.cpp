// What the layer for guest functions promises to those who write them.
#include <gtest/gtest.h>

#include "guest/abi/function.h"
#include "guest/abi/modules.h"
#include "runtime/machine/os9_tables.h"
#include "tests/support/guest_run.h"

constexpr u32 here = tribes + 0x21000; // room for the functions of these tests

struct thing : in_guest_memory {
    u8 kind;
    i16 height; // at an odd address
    pointer<thing> next;
};
constexpr global<pointer<thing>, 0x100> first;
constexpr global<i8, 0x104> small;
constexpr global<array<u16, 3>, 0x106> sizes;

static void use_memory() {
    thing &a = record<thing>(scratch), &b = record<thing>(scratch + 0x1000);
    first = &a;
    first->next = &b;
    b.height = -2;
    a.height = b.height;
    a.height <<= 1;
    small = 127;
    small++;
    sizes[1] = 0x1234;
    sizes[2] = sizes[1]--;
    a.kind = first->next->height == -2 ? small & 0xF1 : 0;
}
GUEST_LEAF(use_memory, here);

TEST(GuestVariables, AreWrittenLikeThoseOfC) {
    const guest_run run = run_guest(here);
    EXPECT_EQ(run.at<u32>(data_area + 0x100), scratch);
    EXPECT_EQ(run.at<u32>(scratch + 3), scratch + 0x1000);
    EXPECT_EQ(run.at<i16>(scratch + 1), -4);
    EXPECT_EQ(run.at<i8>(data_area + 0x104), -128);
    EXPECT_EQ(run.at(scratch), 0x80);
    EXPECT_EQ(run.at<u16>(data_area + 0x108), 0x1233);
    EXPECT_EQ(run.at<u16>(data_area + 0x10A), 0x1234);
}

// The modules pass arguments in two ways. cdi_nvrui was built by another compiler: all lie on the stack, A5 points to the
// data, and the elements of its screens hold their procedures.
struct element : in_guest_memory {
    i16 clicks;
    function<i32(pointer<element> self, i32 event), on_stack> procedure;
};
constexpr global<pointer<element>, 0x7000, 5> selected;

constexpr function<i32(pointer<element> to, i32 event), on_stack> send{here + 0x100}, count_click{here + 0x200};

GUEST_FUNCTION(send, pointer<element> to, i32 event)
    i32 answer;
BEGIN:
    selected = to;
    await(answer = to->procedure(to, event));
    return answer + event;
END

GUEST_FUNCTION(count_click, pointer<element> self, i32 event)
BEGIN:
    await_until(cpu.guest_clock > 100);
    selected->clicks += event;
    return self->clicks;
END

TEST(GuestFunctions, CallWhatARecordHolds) {
    const guest_run sent = run_guest(send.address, [] {
        record<element>(scratch).clicks = 5;
        store(scratch + 2, count_click.address);
        push(10), push(scratch);
    });
    EXPECT_EQ(sent.cpu.d[0], 25u);
    EXPECT_EQ(sent.cpu.a[5], data_area + 0x8000);
    EXPECT_EQ(sent.cpu.a[7], stack_top - 8) << "the caller takes its arguments from the stack";
    EXPECT_GT(sent.interruptions, 15);
}

// What nobody has written runs from the module, and finds the functions that have been written.
constexpr function<i32(i32 n)> count_on{here + 0xA00}, ask_the_original{here + 0xB00};

static i32 triple(i32 n) { return 3 * n; }
GUEST_LEAF(triple, here + 0xC00);

GUEST_FUNCTION(ask_the_original, i32 n)
    i32 answer;
BEGIN:
    await(answer = count_on(n));
    return answer + n;
END

TEST(GuestFunctions, CallTheModulesOwnCodeAndAreCalledByIt) {
    const guest_run asked = run_guest(ask_the_original.address, [] {
        os9_module_register("test", here, 0x1000);
        u32 at = count_on.address;
        for (const u16 word : {0x7214,                          // MOVEQ #20,D1
                               0x5280,                          // ADDQ.L #1,D0
                               0x51C9, 0xFFFC,                  // DBRA D1, back to it
                               0x4EB9, 0x000E, 0x7C00, 0x4E75}) // JSR to `triple`; RTS
            store<u16>(at, word), at += 2;
        cpu.d[0] = 5;
    });
    static_assert(here + 0xC00 == 0xE7C00);
    EXPECT_EQ(asked.cpu.d[0], 3u * (5 + 21) + 5);
    EXPECT_GT(asked.interruptions, 20);
}
