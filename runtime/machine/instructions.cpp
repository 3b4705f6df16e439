// Most instructions are the same sentence: take a source, take a destination, put the result of an operation there. So
// they are put together from parts, by the compiler: `two<add, ea<u16, indirect>, data_register<u16, 9>>` is the function
// for ADD.W (An),Dn. Read this file from its end: there is the table of all opcodes, which names the parts.
#include "runtime/machine/instructions.h"

#include "runtime/machine/addressing.h"
#include "runtime/machine/log.h"
#include "runtime/machine/os9.h"

instruction *instructions[0x10000];

// 1 to 8, in the opcode.
struct quick {
    u32 value;
    quick(u32 &, u32 opcode) : value((((opcode >> 9) - 1) & 7) + 1) {}
    u8 read() const { return static_cast<u8>(value); }
};

// ---- flags

template <class T> constexpr int top_bit = 8 * sizeof(T) - 1;

template <class T> static T logic(T result) {
    cpu.n = result >> top_bit<T>;
    cpu.z = result == 0;
    cpu.v = cpu.c = 0;
    return result;
}

// The carry comes out above the top bit. Two numbers of one sign whose sum has the other have overflowed.
template <class T> static T interp_add_flags(T a, T b, u32 carry = 0) {
    const u64 sum = static_cast<u64>(a) + b + carry;
    const T result = static_cast<T>(sum);
    cpu.n = result >> top_bit<T>;
    cpu.z = result == 0;
    cpu.v = ((a ^ result) & (b ^ result)) >> top_bit<T> & 1;
    cpu.x = cpu.c = sum >> (top_bit<T> + 1) & 1;
    return result;
}

template <class T> static T interp_compare_flags(T a, T b, u32 borrow = 0) {
    const u64 difference = static_cast<u64>(a) - b - borrow;
    const T result = static_cast<T>(difference);
    cpu.n = result >> top_bit<T>;
    cpu.z = result == 0;
    cpu.v = ((a ^ b) & (a ^ result)) >> top_bit<T> & 1;
    cpu.c = difference >> (top_bit<T> + 1) & 1;
    return result;
}

template <class T> static T interp_sub_flags(T a, T b, u32 borrow = 0) {
    const T result = interp_compare_flags(a, b, borrow);
    cpu.x = cpu.c;
    return result;
}

static bool interp_cond(u32 condition) {
    switch (condition & 15) {
    case 0: return true;
    case 1: return false;
    case 2: return !cpu.c && !cpu.z;          // HI
    case 3: return cpu.c || cpu.z;            // LS
    case 4: return !cpu.c;                    // CC
    case 5: return cpu.c;                     // CS
    case 6: return !cpu.z;                    // NE
    case 7: return cpu.z;                     // EQ
    case 8: return !cpu.v;                    // VC
    case 9: return cpu.v;                     // VS
    case 10: return !cpu.n;                   // PL
    case 11: return cpu.n;                    // MI
    case 12: return cpu.n == cpu.v;           // GE
    case 13: return cpu.n != cpu.v;           // LT
    case 14: return !cpu.z && cpu.n == cpu.v; // GT
    default: return cpu.z || cpu.n != cpu.v;  // LE
    }
}

// ---- operations: the destination's value d and the source's s give what is written back, or nothing

template <class S> static u32 extend(S s) { return static_cast<std::make_signed_t<S>>(s); }

constexpr auto move = [](auto, auto s) { return logic(s); };
constexpr auto move_address = [](u32, auto s) { return extend(s); };
constexpr auto add = [](auto d, decltype(d) s, u32 x = 0) { return interp_add_flags(d, s, x); };
constexpr auto sub = [](auto d, decltype(d) s, u32 x = 0) { return interp_sub_flags(d, s, x); };
constexpr auto cmp = [](auto d, decltype(d) s) { interp_compare_flags(d, s); };
constexpr auto add_address = [](u32 d, auto s) { return d + extend(s); };
constexpr auto sub_address = [](u32 d, auto s) { return d - extend(s); };
constexpr auto cmp_address = [](u32 d, auto s) { interp_compare_flags(d, extend(s)); };
constexpr auto and_ = [](auto d, decltype(d) s) { return logic<decltype(d)>(d & s); };
constexpr auto or_ = [](auto d, decltype(d) s) { return logic<decltype(d)>(d | s); };
constexpr auto eor = [](auto d, decltype(d) s) { return logic<decltype(d)>(d ^ s); };

// With X, operations are links of a chain over a long number, which is zero when all its parts were.
template <auto Operation>
constexpr auto chained = [](auto d, decltype(d) s) {
    const u8 zero = cpu.z;
    const auto result = Operation(d, s, cpu.x);
    cpu.z &= zero;
    return result;
};
constexpr auto addx = chained<add>;
constexpr auto subx = chained<sub>;
constexpr auto abcd = [](u8 d, u8 s) { return cpu_abcd(d, s); };
constexpr auto sbcd = [](u8 d, u8 s) { return cpu_sbcd(d, s); };

constexpr auto mulu = [](u32 d, u16 s) { return logic((d & 0xFFFF) * s); };
constexpr auto muls = [](u32 d, u16 s) { return logic<u32>(static_cast<i16>(d) * static_cast<i16>(s)); };

// The bit's number counts modulo the destination's width.
template <class T> static T bit(T d, u8 number) {
    const T mask = static_cast<T>(T(1) << (number & top_bit<T>));
    cpu.z = !(d & mask);
    return mask;
}
constexpr auto btst = [](auto d, u8 s) { bit(d, s); };
constexpr auto bchg = [](auto d, u8 s) { return d ^ bit(d, s); };
constexpr auto bclr = [](auto d, u8 s) { return d & ~bit(d, s); };
constexpr auto bset = [](auto d, u8 s) { return d | bit(d, s); };

// With one operand.
constexpr auto neg = [](auto d) { return sub(decltype(d)(0), d); };
constexpr auto negx = [](auto d) { return subx(decltype(d)(0), d); };
constexpr auto nbcd = [](u8 d) { return cpu_sbcd(0, d); };
constexpr auto not_ = [](auto d) { return logic<decltype(d)>(~d); };
constexpr auto clr = [](auto d) { return logic<decltype(d)>(0); };
constexpr auto tst = [](auto d) { logic(d); };
constexpr auto tas = [](u8 d) { return logic(d) | 0x80; };
constexpr auto swap = [](u32 d) { return logic(d << 16 | d >> 16); };
constexpr auto ext_w = [](u16 d) { return logic<u16>(static_cast<i8>(d)); };
constexpr auto ext_l = [](u32 d) { return logic<u32>(static_cast<i16>(d)); };

template <auto Operation, class Source, class Destination> static u32 two(u32 pc, u32 opcode) {
    const auto s = Source(pc, opcode).read();
    const Destination destination(pc, opcode);
    const auto d = destination.read();
    if constexpr (std::is_void_v<decltype(Operation(d, s))>) Operation(d, s);
    else destination.write(Operation(d, s));
    return pc;
}

template <auto Operation, class Destination> static u32 one(u32 pc, u32 opcode) {
    const Destination destination(pc, opcode);
    const auto d = destination.read();
    if constexpr (std::is_void_v<decltype(Operation(d))>) Operation(d);
    else destination.write(Operation(d));
    return pc;
}

// ---- instructions that are sentences of their own

static u32 unsupported(u32 pc, u32 opcode) {
    log_fatal("interpreter: unsupported opcode %04x at %06x", opcode, pc - 2);
}
static u32 illegal(u32 pc, u32) { cpu_exception(4, pc - 2); }

static u32 moveq(u32 pc, u32 opcode) {
    cpu.d[opcode >> 9 & 7] = logic<u32>(static_cast<i8>(opcode));
    return pc;
}

template <class Source, void (*Divide)(int, u32, u32)> static u32 divide(u32 pc, u32 opcode) {
    const u16 divisor = Source(pc, opcode).read();
    Divide(opcode >> 9 & 7, divisor, pc);
    return pc;
}

template <class Source> static u32 chk(u32 pc, u32 opcode) {
    const i16 bound = static_cast<i16>(Source(pc, opcode).read()), value = static_cast<i16>(cpu.d[opcode >> 9 & 7]);
    if (value < 0 || value > bound) cpu_exception(6, pc);
    logic(static_cast<u16>(value));
    return pc;
}

template <class Destination> static u32 scc(u32 pc, u32 opcode) {
    Destination(pc, opcode).write(interp_cond(opcode >> 8) ? 0xFF : 0);
    return pc;
}

using shift = u32(u32 operand, u32 count);
constexpr shift *shifts[8][3] = {
    {cpu_asr_b,  cpu_asr_w,  cpu_asr_l },
    {cpu_asl_b,  cpu_asl_w,  cpu_asl_l },
    {cpu_lsr_b,  cpu_lsr_w,  cpu_lsr_l },
    {cpu_lsl_b,  cpu_lsl_w,  cpu_lsl_l },
    {cpu_roxr_b, cpu_roxr_w, cpu_roxr_l},
    {cpu_roxl_b, cpu_roxl_w, cpu_roxl_l},
    {cpu_ror_b,  cpu_ror_w,  cpu_ror_l },
    {cpu_rol_b,  cpu_rol_w,  cpu_rol_l },
};
template <class T, shift *Shift, class Count> static u32 shift_register(u32 pc, u32 opcode) {
    const data_register<T, 0> destination(pc, opcode);
    destination.write(static_cast<T>(Shift(destination.read(), Count(pc, opcode).read() & 63)));
    return pc;
}
template <shift *Shift> constexpr auto shift_by_one = [](u16 d) { return Shift(d, 1); };

// ---- moves of several values

template <class Ea> static u32 lea(u32 pc, u32 opcode) {
    cpu.a[opcode >> 9 & 7] = Ea(pc, opcode).place;
    return pc;
}
template <class Ea> static u32 pea(u32 pc, u32 opcode) {
    push(Ea(pc, opcode).place);
    return pc;
}

// The mask's lowest bit stands for D0, or for A7 when the registers are stored downwards. An address register that is in
// the list and steps over the memory as well is stored as it was, and keeps its last step when it is loaded.
static u32 &listed_register(u32 i) { return i < 8 ? cpu.d[i] : cpu.a[i - 8]; }

template <class T, mode Mode> static u32 movem_store(u32 pc, u32 opcode) {
    const u16 mask = fetch<u16>(pc);
    if constexpr (Mode == predecrement) {
        u32 &a = cpu.a[opcode & 7], place = a;
        for (u32 i = 0; i < 16; i++)
            if (mask >> i & 1) store<T>(place -= sizeof(T), static_cast<T>(listed_register(15 - i)));
        a = place;
    } else {
        u32 place = ea<T, Mode>(pc, opcode).place;
        for (u32 i = 0; i < 16; i++)
            if (mask >> i & 1) store<T>(place, static_cast<T>(listed_register(i))), place += sizeof(T);
    }
    return pc;
}
template <class T, mode Mode> static u32 movem_load(u32 pc, u32 opcode) {
    const u16 mask = fetch<u16>(pc);
    u32 place = Mode == postincrement ? cpu.a[opcode & 7] : ea<T, Mode>(pc, opcode).place;
    for (u32 i = 0; i < 16; i++)
        if (mask >> i & 1) listed_register(i) = extend(load<T>(place)), place += sizeof(T);
    if (Mode == postincrement) cpu.a[opcode & 7] = place;
    return pc;
}

// Every other byte of memory: the way to a device that has half of the data bus.
template <class T, bool ToMemory> static u32 movep(u32 pc, u32 opcode) {
    const u32 place = ea<T, displaced>(pc, opcode).place;
    const data_register<T, 9> d(pc, opcode);
    T value = ToMemory ? d.read() : 0;
    for (u32 i = 0; i < sizeof(T); i++) {
        const u32 down = 8 * (sizeof(T) - 1 - i);
        if (ToMemory) store<u8>(place + 2 * i, static_cast<u8>(value >> down));
        else value |= static_cast<T>(load<u8>(place + 2 * i) << down);
    }
    if (!ToMemory) d.write(value);
    return pc;
}

template <class First, class Second> static u32 exg(u32 pc, u32 opcode) {
    const First first(pc, opcode);
    const Second second(pc, opcode);
    const u32 value = first.read();
    first.write(second.read());
    second.write(value);
    return pc;
}

// ---- the status register

static u16 status() { return cpu.sr_upper << 8 | cpu_ccr(); }
static void set_status(u16 value) {
    cpu_set_ccr(value);
    cpu.sr_upper = value >> 8 & 0xA7;
}
template <class Destination> static u32 move_from_sr(u32 pc, u32 opcode) {
    Destination(pc, opcode).write(status());
    return pc;
}
template <class Source> static u32 move_to_ccr(u32 pc, u32 opcode) {
    cpu_set_ccr(Source(pc, opcode).read());
    return pc;
}
template <class Source> static u32 move_to_sr(u32 pc, u32 opcode) {
    set_status(Source(pc, opcode).read());
    return pc;
}
template <auto Operation> static u32 change_ccr(u32 pc, u32) {
    cpu_set_ccr(Operation(cpu_ccr(), fetch<u16>(pc)));
    return pc;
}
template <auto Operation> static u32 change_sr(u32 pc, u32) {
    set_status(static_cast<u16>(Operation(status(), fetch<u16>(pc))));
    return pc;
}

// ---- where the program goes on

// A displacement counts from behind the opcode. It lies there as a word when the opcode's own byte is 0.
template <bool Short> static u32 branch_target(u32 &pc, u32 opcode) {
    const u32 base = pc;
    return base + (Short ? static_cast<i8>(opcode) : fetch<i16>(pc));
}
template <u32 Condition, bool Short> static u32 bcc(u32 pc, u32 opcode) {
    const u32 target = branch_target<Short>(pc, opcode);
    return interp_cond(Condition) ? target : pc;
}
template <bool Short> static u32 bsr(u32 pc, u32 opcode) {
    const u32 target = branch_target<Short>(pc, opcode);
    push(pc);
    return target;
}
template <u32 Condition> static u32 dbcc(u32 pc, u32 opcode) {
    const u32 target = branch_target<false>(pc, opcode);
    if (interp_cond(Condition)) return pc;
    const data_register<u16, 0> counter(pc, opcode);
    const u16 left = counter.read() - 1;
    counter.write(left);
    return left == 0xFFFF ? pc : target;
}

template <class Ea> static u32 jmp(u32 pc, u32 opcode) { return Ea(pc, opcode).place; }
template <class Ea> static u32 jsr(u32 pc, u32 opcode) {
    const u32 target = Ea(pc, opcode).place;
    push(pc);
    return target;
}
static u32 rts(u32, u32) { return pop(); }
static u32 rtr(u32, u32) {
    cpu_set_ccr(load<u16>(cpu.a[7]));
    cpu.a[7] += 2;
    return pop();
}

static u32 link(u32 pc, u32 opcode) {
    u32 &a = cpu.a[opcode & 7];
    push(a);
    a = cpu.a[7];
    cpu.a[7] += fetch<i16>(pc);
    return pc;
}
static u32 unlk(u32 pc, u32 opcode) {
    u32 &a = cpu.a[opcode & 7];
    cpu.a[7] = a;
    a = pop();
    return pc;
}
static u32 nop(u32 pc, u32) { return pc; }
static u32 trap_0(u32 pc, u32) { return os9_syscall(load<u16>(pc), pc + 2); }

// ---- the table

// Every opcode that differs from this one in the bits of `numbers` only: the function reads them by itself.
static void enter(u32 opcode, instruction *function, u32 numbers = 0) {
    for (u32 bits = numbers;; bits = (bits - 1) & numbers) {
        instructions[opcode | bits] = function;
        if (!bits) return;
    }
}
constexpr u32 register_0 = 0x0007, register_9 = 0x0E00, registers = register_9 | register_0;
constexpr u32 condition = 0x0F00, low_byte = 0x00FF;

constexpr u32 sizes[] = {0, 0x00, 0x40, 0, 0x80}; // by the number of bytes

constexpr u32 mode_bits(mode m) { return m < absolute_word ? m << 3 : 7 << 3 | (m - absolute_word); }
constexpr u32 mode_numbers(mode m) { return m < absolute_word ? register_0 : 0; }

template <mode... Modes> struct modes {};
using changeable_data =
    modes<data, indirect, postincrement, predecrement, displaced, indexed, absolute_word, absolute_long>;

template <class T, mode From, mode... To> static void enter_move(modes<To...>) {
    constexpr u32 lines[] = {0, 0x1000, 0x3000, 0, 0x2000};
    const auto at_9 = [](u32 bits) { return (bits & 7) << 9 | (bits & 0x38) << 3; };
    (enter(lines[sizeof(T)] | at_9(mode_bits(To)) | mode_bits(From), two<move, ea<T, From>, ea<T, To, 9>>,
           at_9(mode_numbers(To)) | mode_numbers(From)),
     ...);
}

// The instructions that have an operand x of any size in any mode.
template <class T, mode Mode> static void enter_sized() {
    using x = ea<T, Mode>;
    using d = data_register<T, 9>;
    using a = address_register<9>;
    using number = ea<T, immediate>;
    const auto row = [](u32 opcode, instruction *function, u32 numbers = 0) {
        enter(opcode | mode_bits(Mode), function, numbers | mode_numbers(Mode));
    };
    constexpr u32 size = sizes[sizeof(T)], long_bit = sizeof(T) == 4 ? 0x100 : 0;

    if constexpr (sizeof(T) > 1) {
        row(long_bit ? 0x2040 : 0x3040, two<move_address, x, a>, register_9);
        row(0x90C0 | long_bit, two<sub_address, x, a>, register_9);
        row(0xB0C0 | long_bit, two<cmp_address, x, a>, register_9);
        row(0xD0C0 | long_bit, two<add_address, x, a>, register_9);
    }
    if constexpr (sizeof(T) > 1 || Mode != address) {
        row(0x9000 | size, two<sub, x, d>, register_9);
        row(0xB000 | size, two<cmp, x, d>, register_9);
        row(0xD000 | size, two<add, x, d>, register_9);
        enter_move<T, Mode>(changeable_data());
    }
    if constexpr (sizeof(T) > 1 && Mode == address) {
        row(0x5000 | size, two<add_address, quick, address_register<0>>, register_9);
        row(0x5100 | size, two<sub_address, quick, address_register<0>>, register_9);
    }
    if constexpr (Mode != address) {
        row(0x8000 | size, two<or_, x, d>, register_9);
        row(0xC000 | size, two<and_, x, d>, register_9);
    }
    if constexpr (Mode != address && Mode <= absolute_long) {
        row(0x0000 | size, two<or_, number, x>);
        row(0x0200 | size, two<and_, number, x>);
        row(0x0400 | size, two<sub, number, x>);
        row(0x0600 | size, two<add, number, x>);
        row(0x0A00 | size, two<eor, number, x>);
        row(0x0C00 | size, two<cmp, number, x>);
        row(0x4000 | size, one<negx, x>);
        row(0x4200 | size, one<clr, x>);
        row(0x4400 | size, one<neg, x>);
        row(0x4600 | size, one<not_, x>);
        row(0x4A00 | size, one<tst, x>);
        row(0x5000 | size, two<add, quick, x>, register_9);
        row(0x5100 | size, two<sub, quick, x>, register_9);
        row(0xB100 | size, two<eor, d, x>, register_9);
    }
    if constexpr (Mode >= indirect && Mode <= absolute_long) {
        row(0x8100 | size, two<or_, d, x>, register_9);
        row(0x9100 | size, two<sub, d, x>, register_9);
        row(0xC100 | size, two<and_, d, x>, register_9);
        row(0xD100 | size, two<add, d, x>, register_9);
    }
}

// Those whose operand has one size.
template <mode Mode> static void enter_unsized() {
    using byte = ea<u8, Mode>;
    using word = ea<u16, Mode>;
    using bits = ea<std::conditional_t<Mode == data, u32, u8>, Mode>;
    using d = data_register<u8, 9>;
    using number = ea<u8, immediate>;
    constexpr bool steps = Mode == postincrement || Mode == predecrement;
    const auto row = [](u32 opcode, instruction *function, u32 numbers = 0) {
        enter(opcode | mode_bits(Mode), function, numbers | mode_numbers(Mode));
    };

    if constexpr (Mode != address) {
        row(0x0100, two<btst, d, bits>, register_9);
        row(0x4180, chk<word>, register_9);
        row(0x44C0, move_to_ccr<word>);
        row(0x46C0, move_to_sr<word>);
        row(0x80C0, divide<word, cpu_divu_w>, register_9);
        row(0x81C0, divide<word, cpu_divs_w>, register_9);
        row(0xC0C0, two<mulu, word, data_register<u32, 9>>, register_9);
        row(0xC1C0, two<muls, word, data_register<u32, 9>>, register_9);
    }
    if constexpr (Mode != address && Mode != immediate) row(0x0800, two<btst, number, bits>);
    if constexpr (Mode != address && Mode <= absolute_long) {
        row(0x0140, two<bchg, d, bits>, register_9);
        row(0x0180, two<bclr, d, bits>, register_9);
        row(0x01C0, two<bset, d, bits>, register_9);
        row(0x0840, two<bchg, number, bits>);
        row(0x0880, two<bclr, number, bits>);
        row(0x08C0, two<bset, number, bits>);
        row(0x40C0, move_from_sr<word>);
        row(0x4800, one<nbcd, byte>);
        row(0x4AC0, one<tas, byte>);
        row(0x50C0, scc<byte>, condition);
    }
    if constexpr (Mode >= indirect && Mode <= absolute_long) {
        row(0xE0C0, one<shift_by_one<cpu_asr_w>, word>);
        row(0xE1C0, one<shift_by_one<cpu_asl_w>, word>);
        row(0xE2C0, one<shift_by_one<cpu_lsr_w>, word>);
        row(0xE3C0, one<shift_by_one<cpu_lsl_w>, word>);
        row(0xE4C0, one<shift_by_one<cpu_roxr_w>, word>);
        row(0xE5C0, one<shift_by_one<cpu_roxl_w>, word>);
        row(0xE6C0, one<shift_by_one<cpu_ror_w>, word>);
        row(0xE7C0, one<shift_by_one<cpu_rol_w>, word>);
    }
    if constexpr (Mode >= indirect && Mode != immediate && !steps) {
        row(0x41C0, lea<word>, register_9);
        row(0x4840, pea<word>);
        row(0x4E80, jsr<word>);
        row(0x4EC0, jmp<word>);
    }
    if constexpr (Mode >= indirect && Mode <= absolute_long && Mode != postincrement) {
        row(0x4880, movem_store<u16, Mode>);
        row(0x48C0, movem_store<u32, Mode>);
    }
    if constexpr (Mode >= indirect && Mode != immediate && Mode != predecrement) {
        row(0x4C80, movem_load<u16, Mode>);
        row(0x4CC0, movem_load<u32, Mode>);
    }
}

// Those of any size that work on registers, or step through memory with them.
template <class T, int... Kinds> static void enter_registers(std::integer_sequence<int, Kinds...>) {
    constexpr u32 size = sizes[sizeof(T)], column = size >> 6;
    using x = data_register<T, 0>;
    using y = data_register<T, 9>;
    using down_x = ea<T, predecrement, 0>;
    using down_y = ea<T, predecrement, 9>;

    enter(0x9100 | size, two<subx, x, y>, registers);
    enter(0x9108 | size, two<subx, down_x, down_y>, registers);
    enter(0xB108 | size, two<cmp, ea<T, postincrement, 0>, ea<T, postincrement, 9>>, registers);
    enter(0xD100 | size, two<addx, x, y>, registers);
    enter(0xD108 | size, two<addx, down_x, down_y>, registers);

    const auto row = [](int kind, instruction *by_quick, instruction *by_register) {
        const u32 opcode = 0xE000 | (kind & 1) << 8 | size | (kind >> 1) << 3;
        enter(opcode, by_quick, registers);
        enter(opcode | 0x20, by_register, registers);
    };
    (row(Kinds, shift_register<T, shifts[Kinds][column], quick>,
         shift_register<T, shifts[Kinds][column], data_register<u8, 9>>),
     ...);
}

template <u32... Conditions> static void enter_branches(std::integer_sequence<u32, Conditions...>) {
    const auto row = [](u32 number, instruction *by_byte, instruction *by_word, instruction *counting) {
        enter(0x6000 | number << 8, by_byte, low_byte);
        enter(0x6000 | number << 8, by_word);
        enter(0x50C8 | number << 8, counting, register_0);
    };
    (row(Conditions, bcc<Conditions, true>, bcc<Conditions, false>, dbcc<Conditions>), ...);
    enter(0x6100, bsr<true>, low_byte);
    enter(0x6100, bsr<false>);
}

static void enter_others() {
    enter(0x003C, change_ccr<or_>);
    enter(0x007C, change_sr<or_>);
    enter(0x023C, change_ccr<and_>);
    enter(0x027C, change_sr<and_>);
    enter(0x0A3C, change_ccr<eor>);
    enter(0x0A7C, change_sr<eor>);
    enter(0x0108, movep<u16, false>, registers);
    enter(0x0148, movep<u32, false>, registers);
    enter(0x0188, movep<u16, true>, registers);
    enter(0x01C8, movep<u32, true>, registers);
    enter(0x4840, one<swap, data_register<u32, 0>>, register_0);
    enter(0x4880, one<ext_w, data_register<u16, 0>>, register_0);
    enter(0x48C0, one<ext_l, data_register<u32, 0>>, register_0);
    enter(0x4AFC, illegal);
    enter(0x4E40, trap_0);
    enter(0x4E50, link, register_0);
    enter(0x4E58, unlk, register_0);
    enter(0x4E71, nop);
    enter(0x4E75, rts);
    enter(0x4E77, rtr);
    enter(0x7000, moveq, register_9 | low_byte);
    enter(0x8100, two<sbcd, data_register<u8, 0>, data_register<u8, 9>>, registers);
    enter(0x8108, two<sbcd, ea<u8, predecrement, 0>, ea<u8, predecrement, 9>>, registers);
    enter(0xC100, two<abcd, data_register<u8, 0>, data_register<u8, 9>>, registers);
    enter(0xC108, two<abcd, ea<u8, predecrement, 0>, ea<u8, predecrement, 9>>, registers);
    enter(0xC140, exg<data_register<u32, 0>, data_register<u32, 9>>, registers);
    enter(0xC148, exg<address_register<0>, address_register<9>>, registers);
    enter(0xC188, exg<address_register<0>, data_register<u32, 9>>, registers);
}

template <mode... Modes> static void enter_modes(modes<Modes...>) {
    (enter_unsized<Modes>(), ...);
    (enter_sized<u8, Modes>(), ...);
    (enter_sized<u16, Modes>(), ...);
    (enter_sized<u32, Modes>(), ...);
}

[[maybe_unused]] static const bool all_entered = [] {
    enter(0, unsupported, 0xFFFF);
    enter_modes(modes<data, address, indirect, postincrement, predecrement, displaced, indexed, absolute_word,
                      absolute_long, pc_displaced, pc_indexed, immediate>());
    constexpr auto kinds = std::make_integer_sequence<int, std::size(shifts)>();
    enter_registers<u8>(kinds);
    enter_registers<u16>(kinds);
    enter_registers<u32>(kinds);
    enter_branches(std::make_integer_sequence<u32, 16>());
    enter_others();
    return true;
}();
