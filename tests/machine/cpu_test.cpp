#include <gtest/gtest.h>

#include "runtime/machine/cpu.h"
#include "tests/support/fresh_machine.h"

TEST(GuestMemory, WrapsItsAddressesButNotItsValues) {
    fresh_machine();
    store(0x12000001, 0x01020304);
    EXPECT_EQ(load(0x000001), 0x01020304u);
    store<u8>(0, 0xFF);
    EXPECT_EQ(load(0xFFFFFE), 0u);

    const u8 bytes[] = {1, 2, 3, 4};
    store_bytes(0xFFFFFE, bytes, 4);
    EXPECT_EQ(load<u16>(0), 0x0304);
    u8 read[4];
    load_bytes(read, 0xFFFFFFFE, 4);
    EXPECT_EQ(read[3], 4);
}

// ---- shifts and rotates, one place at a time as the processor does them

struct shift_case {
    const char *name;
    u32 (*by_width[3])(u32, u32);
    char kind; // a: arithmetic, l: logical, r: rotate, x: rotate through X
    bool left;
};
constexpr shift_case shift_cases[] = {
    {"ASL",  {cpu_asl_b, cpu_asl_w, cpu_asl_l},    'a', true },
    {"ASR",  {cpu_asr_b, cpu_asr_w, cpu_asr_l},    'a', false},
    {"LSL",  {cpu_lsl_b, cpu_lsl_w, cpu_lsl_l},    'l', true },
    {"LSR",  {cpu_lsr_b, cpu_lsr_w, cpu_lsr_l},    'l', false},
    {"ROL",  {cpu_rol_b, cpu_rol_w, cpu_rol_l},    'r', true },
    {"ROR",  {cpu_ror_b, cpu_ror_w, cpu_ror_l},    'r', false},
    {"ROXL", {cpu_roxl_b, cpu_roxl_w, cpu_roxl_l}, 'x', true },
    {"ROXR", {cpu_roxr_b, cpu_roxr_w, cpu_roxr_l}, 'x', false},
};

static u32 shift_by_places(const shift_case &shift, u32 value, u32 count, int width, u32 &ccr) {
    const u32 top = 1u << (width - 1), all = top | (top - 1);
    bool x = ccr >> 4, carry = shift.kind == 'x' && x, sign_changed = false;
    for (u32 i = 0; i < count; i++) {
        carry = value & (shift.left ? top : 1);
        const bool enters = shift.kind == 'x'   ? x
                            : shift.kind == 'r' ? carry
                            : shift.kind == 'a' ? !shift.left && value & top
                                                : false;
        const u32 moved = shift.left ? (value << 1 & all) | enters : value >> 1 | (enters ? top : 0);
        sign_changed |= (moved ^ value) & top;
        value = moved;
        if (shift.kind != 'r') x = carry;
    }
    const bool overflow = shift.kind == 'a' && shift.left && sign_changed;
    ccr = x << 4 | !!(value & top) << 3 | !value << 2 | overflow << 1 | carry;
    return value;
}

TEST(Shifts, MoveOnePlaceAtATime) {
    for (const shift_case &shift : shift_cases)
        for (const int column : {0, 1, 2})
            for (u32 count = 0; count < 64; count++)
                for (u32 i = 0; i < 512; i++) {
                    const int width = 8 << column;
                    const u32 value = (column ? i * 0x9E3779B1u : i) >> (column == 1 ? 16 : 0);
                    const u32 operand = column ? value : value & 0xFF;
                    u32 ccr = i & 256 ? 0x1F : 0;
                    cpu_set_ccr(ccr);
                    const u32 expected = shift_by_places(shift, operand, count, width, ccr);
                    ASSERT_EQ(shift.by_width[column](operand, count), expected)
                        << shift.name << " " << width << " bits, " << std::hex << operand << " by " << count;
                    ASSERT_EQ(cpu_ccr(), ccr)
                        << shift.name << " " << width << " bits, " << std::hex << operand << " by " << count;
                }
}

// ---- division and decimal arithmetic

TEST(Division, FillsTheRegisterOrLeavesItAlone) {
    enum : u32 { N = 8, Z = 4, V = 2 };
    const struct {
        void (*divide)(int, u32, u32);
        u32 dividend, divisor, result, ccr;
    } cases[] = {
        {cpu_divs_w, static_cast<u32>(-7), 2,      0xFFFFFFFD, N    },
        {cpu_divs_w, 7,                    0xFFFE, 0x0001FFFD, N    },
        {cpu_divs_w, 1,                    2,      0x00010000, Z    },
        {cpu_divs_w, 0x80000000,           0xFFFF, 0x80000000, N | V},
        {cpu_divs_w, 0x8000,               1,      0x8000,     N | V},
        {cpu_divs_w, 0x8000,               0xFFFF, 0x00008000, N    },
        {cpu_divu_w, 0x10000,              1,      0x10000,    N | V},
        {cpu_divu_w, 0xFFFE0001,           0xFFFF, 0x0000FFFF, N    },
    };
    for (const auto &c : cases) {
        cpu = {};
        cpu.d[3] = c.dividend;
        cpu_set_ccr(0x11);
        c.divide(3, c.divisor | 0xABCD0000, 0);
        EXPECT_EQ(cpu.d[3], c.result) << std::hex << c.dividend << " / " << c.divisor;
        EXPECT_EQ(cpu_ccr(), 0x10 | c.ccr) << std::hex << c.dividend << " / " << c.divisor;
    }
    EXPECT_EXIT(cpu_divu_w(0, 0xFFFF0000, 0x1234), testing::ExitedWithCode(1), "CPU exception 5 at 001234");
}

TEST(DecimalArithmetic, CountsInTens) {
    const auto decimal = [](int n) { return static_cast<u8>(n / 10 % 10 << 4 | n % 10); };
    for (int a = 0; a < 100; a++)
        for (int b = 0; b < 100; b++)
            for (int x = 0; x < 2; x++) {
                const auto check = [&](auto operation, int exact) {
                    cpu_set_ccr(x << 4 | 4);
                    const u8 expected = decimal((exact + 100) % 100);
                    ASSERT_EQ(operation(decimal(a), decimal(b)), expected) << a << " " << b << " " << x;
                    ASSERT_EQ(cpu.x, exact < 0 || exact > 99) << a << " " << b << " " << x;
                    ASSERT_EQ(cpu.c, cpu.x);
                    ASSERT_EQ(cpu.z, expected == 0);
                };
                check(cpu_abcd, a + b + x);
                check(cpu_sbcd, a - b - x);
            }
    cpu_set_ccr(0);
    cpu_abcd(0, 0);
    EXPECT_EQ(cpu.z, 0) << "an earlier byte of the number was not zero";
}
