/*
 * Runs single 68000 instructions through the interpreter and checks registers, flags, memory and
 * the address that follows. One test sets nearly every opcode against a second, plain processor on
 * random states; the others use instructions encoded by hand, with results worked out beforehand.
 * All of them share the global cpu, interp_pc and guest memory, so within a test the steps often
 * build on what the previous instruction left behind and cannot be reordered freely.
 */
#include <gtest/gtest.h>

#include <random>
#include <sstream>

#include "runtime/machine/instructions.h"
#include "runtime/machine/interpreter.h"
#include "tests/support/fresh_machine.h"
#include "tests/support/plain_68000.h"

constexpr u32 here = 0x1000;

// Executes one instruction only: the words are its opcode and extension words, and whatever
// follows them in memory is not run. Registers and flags stay as the caller or the previous run
// left them.
static void run(std::initializer_list<u16> words) {
    u32 at = here;
    for (const u16 word : words) store<u16>(at, word), at += 2;
    interp_pc = here;
    interp_step();
}

// Shows the registers and the five flags only. If the states differ in another field, such as the
// clock, a failure prints two equal texts.
static std::string registers(const cpu_state &state) {
    std::ostringstream text;
    text << std::hex;
    for (const u32 d : state.d) text << " " << d;
    text << " |";
    for (const u32 a : state.a) text << " " << a;
    text << " |";
    // The plus turns the byte into an int, which is printed as a number and not as a character.
    for (const u8 flag : {state.x, state.n, state.z, state.v, state.c}) text << +flag;
    return text.str();
}

// Every opcode, on machines that are in any state whatever. What the plain processor knows must come out the same. The
// rest must leave all but the guest's memory alone, which the sanitizers see to.
TEST(Interpreter, AgreesWithThePlainProcessor) {
    fresh_machine();
    // The fixed seed makes a failure come back at the same opcode with the same values.
    std::mt19937 random(68000);
    for (u32 i = 0; i < guest_ram_size; i += 4) store(i, random());

    int compared = 0;
    for (u32 opcode = 0; opcode < 0x10000; opcode++) {
        const bool ends_the_program = instructions[opcode] == instructions[0xFFFF] || opcode == 0x4AFC;
        const bool may_end_it = (opcode & 0xF0C0) == 0x80C0 || (opcode & 0xF1C0) == 0x4180; // DIV, CHK
        // These would end the test program or enter the system: opcodes without an instruction,
        // ILLEGAL, divisions by zero, failed bounds checks and TRAP #0.
        if (ends_the_program || may_end_it || opcode == 0x4E40) continue;
        for (int i = 0; i < 8; i++) {
            // Odd rounds take full random values. Even rounds shift them right by 0 to 31, so that
            // small numbers, zeros and short shift counts turn up often enough.
            for (u32 &d : cpu.d) d = i & 1 ? random() : random() >> random() % 32;
            for (u32 &a : cpu.a) a = random();
            // Puts the address register that the opcode's low bits may name at 0xFFFFFC to
            // 0xFFFFFF, so that accesses run over the end of the 24-bit address space.
            if (i == 7) cpu.a[opcode & 7] = 0xFFFFFF - random() % 4;
            cpu_set_ccr(random());
            interp_pc = random();
            store<u16>(interp_pc, static_cast<u16>(opcode));

            plain_68000 plain;
            // The plain processor steps first, while memory is still as the instruction should
            // find it. Its writes are kept in a list and compared with guest memory once the
            // interpreter has made its own.
            const bool known = plain.step();
            interp_step();
            if (!known) continue;
            compared++;
            ASSERT_EQ(interp_pc, plain.pc) << std::hex << opcode;
            ASSERT_TRUE(std::memcmp(&cpu, &plain.state, sizeof cpu) == 0)
                << std::hex << opcode << registers(cpu) << ", and not" << registers(plain.state);
            for (const auto &[at, byte] : plain.written) ASSERT_EQ(guest_ram[at], byte) << std::hex << opcode;
        }
    }
    // Without this the test would also pass if the plain processor knew hardly anything. At most
    // 65536 * 8 = 524288 comparisons are possible.
    EXPECT_GT(compared, 200'000);
}

TEST(Interpreter, WorksOnDataRegisters) {
    // The values are the bits of the condition code register, so a sum of them can be compared
    // with cpu_ccr() directly.
    enum : u8 { X = 16, N = 8, Z = 4, V = 2, C = 1 };
    // D1 holds the source or the count where an instruction has one. Counts and bit numbers wrap:
    // bit 0x28 is 40 mod 32 = 8, and a shift by 64 is one by 0, which clears C and leaves X.
    // ROXL.W by 17 goes once round the 16 bits and X, so D0 comes back unchanged.
    const struct {
        const char *instruction;
        std::initializer_list<u16> words;
        u32 d0, d1, result;
        u8 flags; // all are set before
    } cases[] = {
        {"SWAP D0",       {0x4840},       0x12348678, 0,          0x86781234, X | N            },
        {"EXT.W D0",      {0x4880},       0x12345680, 0,          0x1234FF80, X | N            },
        {"EXT.L D0",      {0x48C0},       0x12348000, 0,          0xFFFF8000, X | N            },
        {"TAS D0",        {0x4AC0},       0x00000100, 0,          0x00000180, X | Z            },
        {"MULU D1,D0",    {0xC0C1},       0x1234FFFF, 0x5678FFFF, 0xFFFE0001, X | N            },
        {"MULS D1,D0",    {0xC1C1},       0x12348000, 0x56780002, 0xFFFF0000, X | N            },
        {"EXG D0,D1",     {0xC141},       1,          2,          2,          X | N | Z | V | C},
        {"MOVEQ #-1,D0",  {0x70FF},       0,          0,          0xFFFFFFFF, X | N            },
        {"NBCD D0",       {0x4800},       0x00000000, 0,          0x00000099, X | N | C        },
        {"ABCD D1,D0",    {0xC101},       0x00000045, 0x00000054, 0x00000000, X | Z | C        },
        {"SBCD D1,D0",    {0x8101},       0x00000045, 0x00000044, 0x00000000, Z                },
        {"CHK D1,D0",     {0x4181},       0xFFFF0000, 0,          0xFFFF0000, X | Z            },
        {"CHK D1,D0",     {0x4181},       7,          7,          7,          X                },
        {"BTST D1,D0",    {0x0101},       0x80000000, 0x3F,       0x80000000, X | N | V | C    },
        {"BCHG #33,D0",   {0x0840, 33},   0,          0,          2,          X | N | Z | V | C},
        {"BSET D1,D0",    {0x03C0},       0,          0x28,       0x00000100, X | N | Z | V | C},
        {"BCLR #0,D0",    {0x0880, 0},    0xFFFFFFFF, 0,          0xFFFFFFFE, X | N | V | C    },
        {"SEQ D0",        {0x57C0},       0x12345600, 0,          0x123456FF, X | N | Z | V | C},
        {"SNE D0",        {0x56C0},       0x123456FF, 0,          0x12345600, X | N | Z | V | C},
        {"ASR.B #1,D0",   {0xE200},       0x81,       0,          0xC0,       X | N | C        },
        {"ASL.B #1,D0",   {0xE300},       0x81,       0,          0x02,       X | V | C        },
        {"LSR.B #1,D0",   {0xE208},       0x81,       0,          0x40,       X | C            },
        {"LSL.B #1,D0",   {0xE308},       0x81,       0,          0x02,       X | C            },
        {"ROXR.B #1,D0",  {0xE210},       0x80,       0,          0xC0,       N                },
        {"ROXL.B #1,D0",  {0xE310},       0x01,       0,          0x03,       0                },
        {"ROR.B #1,D0",   {0xE218},       0x81,       0,          0xC0,       X | N | C        },
        {"ROL.B #1,D0",   {0xE318},       0x81,       0,          0x03,       X | C            },
        {"LSL.L #8,D0",   {0xE188},       0x01000001, 0,          0x00000100, X | C            },
        {"ROXL.W D1,D0",  {0xE370},       0x12345678, 17,         0x12345678, X | C            },
        {"ASL.L D1,D0",   {0xE3A0},       0x12345678, 64,         0x12345678, X                },
        {"ORI #1,CCR",    {0x003C, 1},    0,          0,          0,          X | N | Z | V | C},
        {"ANDI #$11,CCR", {0x023C, 0x11}, 0,          0,          0,          X | C            },
        {"EORI #$11,CCR", {0x0A3C, 0x11}, 0,          0,          0,          N | Z | V        },
        {"MOVE D1,CCR",   {0x44C1},       0,          0xFFE4,     0,          Z                },
        {"MOVE SR,D0",    {0x40C0},       0x12345678, 0,          0x1234001F, X | N | Z | V | C},
    };
    fresh_machine();
    for (const auto &c : cases) {
        cpu.d[0] = c.d0;
        cpu.d[1] = c.d1;
        // With X set, the instructions that use it must count it: ABCD gives 45 + 54 + 1 = 100, so
        // 00 and a carry, and NBCD of 0 gives 99. Z set beforehand shows that decimal arithmetic
        // clears it on a nonzero result but does not set it on zero.
        cpu_set_ccr(0x1F);
        run(c.words);
        EXPECT_EQ(cpu.d[0], c.result) << c.instruction << " of " << std::hex << c.d0;
        EXPECT_EQ(cpu_ccr(), c.flags) << c.instruction << " of " << std::hex << c.d0;
        // The address must have passed the extension words too, not only the opcode.
        EXPECT_EQ(interp_pc, here + 2 * c.words.size()) << c.instruction;
    }
    run({0x46FC, 0xFFFF}); // MOVE #$FFFF,SR
    // Of the upper byte only the trace bit 0x80, the supervisor bit 0x20 and the interrupt mask
    // 0x07 are kept.
    EXPECT_EQ(cpu.sr_upper, 0xA7);
}

TEST(Interpreter, ShiftsMemoryAsItShiftsRegisters) {
    fresh_machine();
    // Kinds 0 to 3 are arithmetic shift, logical shift, rotation through X and plain rotation.
    // They sit at bit 3 in the register form and at bit 9 in the memory form; direction 1 is left.
    for (const u16 kind : {0, 1, 2, 3})
        for (const u16 direction : {0, 1})
            for (const u16 word : {0x8001, 0x4000, 0x7FFE}) {
                cpu.d[0] = word;
                run({static_cast<u16>(0xE240 | direction << 8 | kind << 3)}); // by 1, D0
                const u8 flags = cpu_ccr();
                // Both forms must start with the same X, because the rotation through X shifts it
                // in. The clearing at the end of the round does this for the next register shift.
                cpu_set_ccr(0);
                store<u16>(cpu.a[0] = 0x2000, word);
                run({static_cast<u16>(0xE0D0 | direction << 8 | kind << 9)}); // (A0)
                EXPECT_EQ(load<u16>(0x2000), cpu.d[0]) << kind << direction;
                EXPECT_EQ(cpu_ccr(), flags) << kind << direction;
                cpu_set_ccr(0);
            }
}

TEST(Interpreter, MovesListsOfRegisters) {
    fresh_machine();
    for (u32 i = 0; i < 8; i++) cpu.d[i] = i, cpu.a[i] = 0x2000 + 0x100 * i;
    run({0x48E7, 0xFFFE}); // MOVEM.L D0-D7/A0-A6,-(A7)
    // 15 registers of 4 bytes make 60. The lowest address gets D0 and the highest A6, as the mask
    // is read in reverse when the address counts down.
    EXPECT_EQ(cpu.a[7], 0x2700u - 60);
    EXPECT_EQ(load(cpu.a[7] + 4), 1u);
    EXPECT_EQ(load(0x2700 - 4), 0x2600u);

    run({0x48E0, 0x0080}); // MOVEM.L A0,-(A0) stores it as it was
    EXPECT_EQ(cpu.a[0], 0x1FFCu);
    EXPECT_EQ(load(0x1FFC), 0x2000u);

    store(0x1FFC, 0x80017FFF);
    run({0x4C98, 0x0102}); // MOVEM.W (A0)+,D1/A0 extends words, and keeps A0's last step
    EXPECT_EQ(cpu.d[1], 0xFFFF8001);
    // The word loaded for A0 is 0x7FFF, but the stepped address 0x1FFC + 4 wins.
    EXPECT_EQ(cpu.a[0], 0x2000u);

    store<u16>(here + 4, 0x1234);
    run({0x4CBA, 0x0004, 0x000C}); // MOVEM.W 12(PC),D2, counted from the displacement
    // The displacement is the third word, at here + 4, and 4 + 12 gives 16.
    EXPECT_EQ(cpu.d[2], load<u16>(here + 16));
}

TEST(Interpreter, MovesBytesApart) {
    fresh_machine();
    cpu.a[0] = 0x2000;
    cpu.d[0] = 0x12345678;
    run({0x01C8, 1}); // MOVEP.L D0,1(A0)
    // The bytes go to every other address, 0x2001, 0x2003, 0x2005 and 0x2007; those between them
    // stay 0.
    EXPECT_EQ(load(0x2000), 0x00120034u);
    EXPECT_EQ(load(0x2004), 0x00560078u);
    run({0x0308, 3}); // MOVEP.W 3(A0),D1
    EXPECT_EQ(cpu.d[1], 0x3456u);
}

TEST(Interpreter, BuildsFramesOnTheStack) {
    fresh_machine();
    cpu.a[6] = 0x1234;
    cpu.a[7] = 0x3000;
    run({0x4E56, 0xFFF0}); // LINK A6,#-16
    EXPECT_EQ(cpu.a[6], 0x2FFCu);
    EXPECT_EQ(cpu.a[7], 0x2FECu);
    run({0x4E5E}); // UNLK A6
    EXPECT_EQ(cpu.a[6], 0x1234u);
    EXPECT_EQ(cpu.a[7], 0x3000u);

    run({0x4E57, 0xFFF0}); // LINK A7,#-16 stores A7 as it was
    EXPECT_EQ(load(0x2FFC), 0x3000u);
    EXPECT_EQ(cpu.a[7], 0x2FECu);
    // UNLK A7 reads where A7 points now, at 0x2FEC, and not at 0x2FFC where LINK put the old
    // value. The value read must also win over the usual step of 4.
    store(0x2FEC, 0x3000);
    run({0x4E5F}); // UNLK A7
    EXPECT_EQ(cpu.a[7], 0x3000u);

    run({0x4857}); // PEA (A7)
    EXPECT_EQ(load(0x2FFC), 0x3000u);
    run({0x4EAF, 0x0010}); // JSR 16(A7)
    // The target is 0x2FFC + 16, taken before the return address is pushed and moves A7.
    EXPECT_EQ(interp_pc, 0x300Cu);
    EXPECT_EQ(load(0x2FF8), here + 4);

    // RTR pops a word for the flags first and then the return address that JSR left at 0x2FF8. Of
    // 0xFF15 only the lower five bits count.
    store<u16>(cpu.a[7] -= 2, 0xFF15);
    run({0x4E77}); // RTR
    EXPECT_EQ(interp_pc, here + 4);
    EXPECT_EQ(cpu_ccr(), 0x15);
    EXPECT_EQ(cpu.a[7], 0x2FFCu);
}

TEST(Interpreter, BranchesOnWhatAComparisonFound) {
    fresh_machine();
    for (const int a : {0, 1, 5, 0x7F, 0x80, 0x81, 0xFF})
        for (const int b : {0, 1, 5, 0x7F, 0x80, 0x81, 0xFF}) {
            const int signed_a = static_cast<i8>(a), signed_b = static_cast<i8>(b), difference = signed_a - signed_b;
            const bool overflow = difference < -128 || difference > 127, minus = (a - b) & 0x80;
            // In the order of the condition numbers in the opcodes, for a comparison that computes
            // a - b. Numbers 2 to 5 compare unsigned, 12 to 15 signed.
            const bool holds[] = {true,
                                  false,
                                  a > b,
                                  a <= b,
                                  a >= b,
                                  a < b,
                                  a != b,
                                  a == b,
                                  !overflow,
                                  overflow,
                                  !minus,
                                  minus,
                                  signed_a >= signed_b,
                                  (signed_a < signed_b),
                                  (signed_a > signed_b),
                                  signed_a <= signed_b};
            cpu.d[0] = a;
            cpu.d[1] = b;
            run({0xB001}); // CMP.B D1,D0
            // One comparison serves all 16 conditions, since neither branches nor DBcc change the
            // flags.
            for (u16 condition = 0; condition < 16; condition++) {
                run({static_cast<u16>(0x6000 | condition << 8), 0x7FFE});
                const bool taken = holds[condition] || condition == 1; // which is BSR
                EXPECT_EQ(interp_pc, taken ? here + 0x8000 : here + 4) << condition;
                cpu.d[2] = 0x10000;
                // If the condition holds, DBcc leaves the counter alone. Otherwise the low word
                // goes from 0 to 0xFFFF, which ends the loop, and the upper word stays: 0x10000
                // becomes 0x1FFFF.
                run({static_cast<u16>(0x50CA | condition << 8), 0xFFFE}); // DBcc D2
                EXPECT_EQ(interp_pc, here + 4) << "the counter was 0";
                EXPECT_EQ(cpu.d[2], holds[condition] ? 0x10000u : 0x1FFFFu) << condition;
            }
        }
    // The low word goes from 1 to 0, which is not yet -1, so this time the branch is taken.
    cpu.d[2] = 0x10001;
    run({0x51CA, 0x8000}); // DBF D2
    EXPECT_EQ(interp_pc, here + 2 - 0x8000);
    EXPECT_EQ(cpu.d[2], 0x10000u);

    cpu.a[7] = 0x3000;
    run({0x61FF}); // BSR back by 1, which no 68000 could run on from
    EXPECT_EQ(interp_pc, here + 1);
    EXPECT_EQ(load(0x2FFC), here + 2);
}

TEST(Interpreter, StopsAtWhatItCannotRun) {
    fresh_machine();
    // 8 lies above the bound of 7, which makes CHK fail below. Each exit happens in a child
    // process, so these values last for all of them.
    cpu.d[0] = 8;
    cpu.d[1] = 7;
    const testing::ExitedWithCode ended(1);
    EXPECT_EXIT(run({0x4E41}), ended, "interpreter: unsupported opcode 4e41 at 001000");
    EXPECT_EXIT(run({0xA000}), ended, "interpreter: unsupported opcode a000 at 001000");
    EXPECT_EXIT(run({0x4AFC}), ended, "CPU exception 4 at 001000");
    // The illegal instruction is reported at its own address, CHK and DIVS at the one behind them,
    // which for DIVS includes the immediate word.
    EXPECT_EXIT(run({0x4181}), ended, "CPU exception 6 at 001002");    // CHK D1,D0
    EXPECT_EXIT(run({0x81FC, 0}), ended, "CPU exception 5 at 001004"); // DIVS #0,D0
}
