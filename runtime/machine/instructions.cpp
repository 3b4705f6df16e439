// Nearly all instructions do the same: take a source and a destination, and put the result of some operation there. So the
// compiler puts them together from parts: binary<add, ea<u16, indirect>, data_register<u16, 9>> is ADD.W (An),Dn.
//
// The table of all opcodes stands at the end and names the parts, which come first: flags, operations, and the instructions
// that are put together otherwise.
#include "runtime/machine/instructions.h"

#include "runtime/machine/addressing.h"
#include "runtime/machine/log.h"
#include "runtime/machine/os9.h"

// One function for each value of the opcode word. It gets the address behind the opcode and the
// opcode itself, and returns the address at which the program goes on. The table is filled by the
// initializer of all_entered at the end.
instruction *instructions[0x10000];

// ---- flags

template <class T> constexpr int width = 8 * sizeof(T);

// The carry comes out above the top bit. Two numbers of one sign whose sum has the other have overflowed.
template <class T> static T interp_add_flags(T a, T b, u32 carry) {
    // In 64 bits even the sum of two 32-bit numbers and a carry keeps its top carry.
    const u64 sum = static_cast<u64>(a) + b + carry;
    const T result = static_cast<T>(sum);
    // As bytes, 0x7F + 0x01 gives 0x80: both operands differ from the result in the top bit, so V
    // is 1, while bit 8 of the sum is 0 and so is C.
    cpu_set_flags(result, ((a ^ result) & (b ^ result)) >> (width<T> - 1) & 1, sum >> width<T> & 1);
    cpu.x = cpu.c;
    return result;
}

// A comparison leaves X alone.
template <class T> static T interp_compare_flags(T a, T b, u32 borrow = 0) {
    // A difference below zero wraps around in 64 bits, which sets the bit above the operand's
    // width. As bytes, 0x10 - 0x20 gives 0xF0 with bit 8 set, so C is 1; the operands have the
    // same sign, so V is 0.
    const u64 difference = static_cast<u64>(a) - b - borrow;
    const T result = static_cast<T>(difference);
    return cpu_set_flags(result, ((a ^ b) & (a ^ result)) >> (width<T> - 1) & 1, difference >> width<T> & 1);
}
template <class T> static T interp_sub_flags(T a, T b, u32 borrow) {
    const T result = interp_compare_flags(a, b, borrow);
    cpu.x = cpu.c;
    return result;
}

// Takes the condition's number as the processor encodes it. Higher bits are masked away, so scc
// can pass the shifted opcode as it is.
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

// ---- operations: the values of destination and source, d and s, give what is written to the destination, or nothing

template <class S> static u32 extend(S s) { return static_cast<std::make_signed_t<S>>(s); }

constexpr auto move = [](auto, auto s) { return cpu_set_flags(s); };
// A word is extended by its sign to the whole register, 0x8000 to 0xFFFF8000, and the flags stay
// as they were.
constexpr auto move_address = [](u32, auto s) { return extend(s); };
// The source is converted to the destination's type, so the sum and its flags are formed at the
// destination's width. The third argument is used by chained, which passes X.
constexpr auto add = [](auto d, decltype(d) s, u32 x = 0) { return interp_add_flags(d, s, x); };
constexpr auto sub = [](auto d, decltype(d) s, u32 x = 0) { return interp_sub_flags(d, s, x); };
// Returns nothing, which tells binary to leave the destination unwritten.
constexpr auto cmp = [](auto d, decltype(d) s) { interp_compare_flags(d, s); };
constexpr auto add_address = [](u32 d, auto s) { return d + extend(s); };
constexpr auto sub_address = [](u32 d, auto s) { return d - extend(s); };
constexpr auto cmp_address = [](u32 d, auto s) { interp_compare_flags(d, extend(s)); };
// C++ widens small operands to int. The explicit type brings the result back, so that the flags
// are those of the operand's own width.
constexpr auto and_ = [](auto d, decltype(d) s) { return cpu_set_flags<decltype(d)>(d & s); };
constexpr auto or_ = [](auto d, decltype(d) s) { return cpu_set_flags<decltype(d)>(d | s); };
constexpr auto eor = [](auto d, decltype(d) s) { return cpu_set_flags<decltype(d)>(d ^ s); };

// With X, operations are links of a chain over a long number, which is zero when all its parts were.
template <auto Operation>
constexpr auto chained = [](auto d, decltype(d) s) {
    // Kept before the operation, which sets Z for its own part alone. If the low part gave 1 and
    // the high part gives 0, Z is 1 after the high part, and the old 0 clears it again. So the
    // program has to set Z before the chain starts.
    const u8 zero = cpu.z;
    const auto result = Operation(d, s, cpu.x);
    cpu.z &= zero;
    return result;
};
constexpr auto addx = chained<add>;
constexpr auto subx = chained<sub>;
constexpr auto abcd = [](u8 d, u8 s) { return cpu_abcd(d, s); };
constexpr auto sbcd = [](u8 d, u8 s) { return cpu_sbcd(d, s); };

// The low words as unsigned numbers. The largest product, 0xFFFF * 0xFFFF = 0xFFFE0001, still fits
// into 32 bits, so nothing is lost.
constexpr auto mulu = [](u32 d, u16 s) { return cpu_set_flags((d & 0xFFFF) * s); };
constexpr auto muls = [](u32 d, u16 s) { return cpu_set_flags<u32>(static_cast<i16>(d) * static_cast<i16>(s)); };

// The bit's number counts modulo the destination's width.
template <class T> static T bit(T d, u8 number) {
    // Number 33 means bit 1 of a 32-bit register, and number 9 means bit 1 of a byte.
    const T mask = static_cast<T>(T(1) << (number & (width<T> - 1)));
    // Z tells of the bit as it was before bchg, bclr or bset change it.
    cpu.z = !(d & mask);
    return mask;
}
constexpr auto btst = [](auto d, u8 s) { bit(d, s); };
constexpr auto bchg = [](auto d, u8 s) { return d ^ bit(d, s); };
constexpr auto bclr = [](auto d, u8 s) { return d & ~bit(d, s); };
constexpr auto bset = [](auto d, u8 s) { return d | bit(d, s); };

// As a subtraction from zero it gets its flags from there: C is set unless the operand is 0, and
// the byte 0x80 gives 0x80 again with V set.
constexpr auto neg = [](auto d) { return sub(decltype(d)(0), d); };
constexpr auto negx = [](auto d) { return subx(decltype(d)(0), d); };
constexpr auto nbcd = [](u8 d) { return cpu_sbcd(0, d); };
constexpr auto not_ = [](auto d) { return cpu_set_flags<decltype(d)>(~d); };
constexpr auto clr = [](auto d) { return cpu_set_flags<decltype(d)>(0); };
constexpr auto tst = [](auto d) { cpu_set_flags(d); };
// The flags describe the old value; the top bit is set only afterwards.
constexpr auto tas = [](u8 d) { return cpu_set_flags(d) | 0x80; };
constexpr auto swap = [](u32 d) { return cpu_set_flags(d << 16 | d >> 16); };
// The low byte 0x80 becomes 0xFF80; the old upper byte does not count.
constexpr auto ext_w = [](u16 d) { return cpu_set_flags<u16>(static_cast<i8>(d)); };
constexpr auto ext_l = [](u32 d) { return cpu_set_flags<u32>(static_cast<i16>(d)); };

template <auto Operation, class Source, class Destination> static u32 binary(u32 pc, u32 opcode) {
    // The source is read before the destination is set up, because its extension words come first
    // in the instruction and because it may step an address register that the destination uses
    // too, as in MOVE.L (A0)+,(A0).
    const auto s = Source(pc, opcode).read();
    // The same object serves reading and writing, so the address is worked out once and a register
    // that steps does so once.
    const Destination destination(pc, opcode);
    const auto d = destination.read();
    // Operations without a result, such as cmp and btst, only set flags.
    if constexpr (std::is_void_v<decltype(Operation(d, s))>) Operation(d, s);
    else destination.write(Operation(d, s));
    return pc;
}

template <auto Operation, class Destination> static u32 unary(u32 pc, u32 opcode) {
    const Destination destination(pc, opcode);
    const auto d = destination.read();
    if constexpr (std::is_void_v<decltype(Operation(d))>) Operation(d);
    else destination.write(Operation(d));
    return pc;
}

// ---- instructions that need more than an operation

static u32 unsupported(u32 pc, u32 opcode) {
    // Here pc is already behind the opcode, which lies 2 bytes before it.
    log_fatal("interpreter: unsupported opcode %04x at %06x", opcode, pc - 2);
}
// Vector 4 is the illegal instruction. The address passed on is that of the instruction itself,
// whereas chk passes the one behind its operand.
static u32 illegal(u32 pc, u32) { cpu_exception(4, pc - 2); }

static u32 moveq(u32 pc, u32 opcode) {
    // The constant is the opcode's low byte with its sign: 0xFF puts 0xFFFFFFFF into the register.
    // Bits 9 to 11 are the register's number.
    cpu.d[opcode >> 9 & 7] = cpu_set_flags<u32>(static_cast<i8>(opcode));
    return pc;
}

template <class Source, void (*Divide)(int, u32, u32)> static u32 divide(u32 pc, u32 opcode) {
    const u16 divisor = Source(pc, opcode).read();
    // Divide gets the register's number instead of its value and does the rest. By now the operand
    // has been fetched, so pc is the address of the next instruction.
    Divide(opcode >> 9 & 7, divisor, pc);
    return pc;
}

template <class Source> static u32 chk(u32 pc, u32 opcode) {
    const i16 bound = static_cast<i16>(Source(pc, opcode).read()), value = static_cast<i16>(cpu.d[opcode >> 9 & 7]);
    // Both are signed words, so a value with its top bit set is below zero and fails whatever the
    // bound is. Vector 6 is that of CHK.
    if (value < 0 || value > bound) cpu_exception(6, pc);
    cpu_set_flags(static_cast<u16>(value));
    return pc;
}

template <class Destination> static u32 scc(u32 pc, u32 opcode) {
    // SEQ D0 is 0x57C0; shifted it is 0x57, whose low four bits are condition 7, EQ.
    Destination(pc, opcode).write(interp_cond(opcode >> 8) ? 0xFF : 0);
    return pc;
}

// By kind and direction, as they stand in the opcode, and by size.
constexpr u32 (*shifts[4][2][3])(u32 operand, u32 count) = {
    {{cpu_asr_b, cpu_asr_w, cpu_asr_l},    {cpu_asl_b, cpu_asl_w, cpu_asl_l}   },
    {{cpu_lsr_b, cpu_lsr_w, cpu_lsr_l},    {cpu_lsl_b, cpu_lsl_w, cpu_lsl_l}   },
    {{cpu_roxr_b, cpu_roxr_w, cpu_roxr_l}, {cpu_roxl_b, cpu_roxl_w, cpu_roxl_l}},
    {{cpu_ror_b, cpu_ror_w, cpu_ror_l},    {cpu_rol_b, cpu_rol_w, cpu_rol_l}   },
};
template <class T, class Count> static u32 shift_register(u32 pc, u32 opcode) {
    // Half the size gives the index, 0, 1 or 2 for 1, 2 or 4 bytes. LSL.W #1,D0 is 0xE348: kind 1,
    // direction 1 and a word, which picks cpu_lsl_w.
    const auto shift = shifts[opcode >> 3 & 3][opcode >> 8 & 1][sizeof(T) / 2];
    const data_register<T, 0> d(pc, opcode);
    // The processor takes a count from a register modulo 64. That can still exceed the operand's
    // width, so the shift functions have to cope with up to 63.
    d.write(static_cast<T>(shift(d.read(), Count(pc, opcode).read() & 63)));
    return pc;
}
template <class Destination> static u32 shift_memory(u32 pc, u32 opcode) {
    // In memory only words are shifted, by one bit, and the kind stands in bits 9 and 10 instead
    // of 3 and 4.
    const auto shift = shifts[opcode >> 9 & 3][opcode >> 8 & 1][1];
    const Destination destination(pc, opcode);
    destination.write(static_cast<u16>(shift(destination.read(), 1)));
    return pc;
}

// ---- moves of several values

template <class Ea> static u32 lea(u32 pc, u32 opcode) {
    // Only the address is worked out; the memory there is not read.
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
    // The mask lies directly behind the opcode, before any extension words of the address, so it
    // must be fetched first.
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
    // When stepping, the register is read directly and set after the loop, because it moves by the
    // size of the whole list and not by that of one value.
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
        // The highest byte goes first. For a long, the shifts are 24, 16, 8 and 0 at the offsets
        // 0, 2, 4 and 6.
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
    // Keeps the bits that the 68000 has in the upper byte: trace, supervisor state and the
    // interrupt mask. 0x2700 gives 0x27.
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
    // The operation sets flags for its own result on the way. As cpu_set_ccr runs after it, the
    // computed value is what stays.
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
    // Kept because fetching a displacement word moves pc on, while the displacement counts from
    // here. The opcode 0x66FE has the displacement -2 and so branches to itself.
    const u32 base = pc;
    return base + (Short ? static_cast<i8>(opcode) : fetch<i16>(pc));
}
template <u32 Condition, bool Short> static u32 bcc(u32 pc, u32 opcode) {
    // Worked out even if the branch is not taken, since this also moves pc past the displacement
    // word.
    const u32 target = branch_target<Short>(pc, opcode);
    return interp_cond(Condition) ? target : pc;
}
template <bool Short> static u32 bsr(u32 pc, u32 opcode) {
    const u32 target = branch_target<Short>(pc, opcode);
    // The return address is pc behind the displacement, so the target has to be worked out before
    // the push.
    push(pc);
    return target;
}
template <u32 Condition> static u32 dbcc(u32 pc, u32 opcode) {
    const u32 target = branch_target<false>(pc, opcode);
    // A condition that holds ends the loop without counting.
    if (interp_cond(Condition)) return pc;
    const data_register<u16, 0> counter(pc, opcode);
    const u16 left = counter.read() - 1;
    counter.write(left);
    // The loop ends when the word passes below zero, not when it reaches zero: a counter that
    // starts at 3 branches back three times, and the loop's body runs four times.
    return left == 0xFFFF ? pc : target;
}

template <class Ea> static u32 jmp(u32 pc, u32 opcode) { return Ea(pc, opcode).place; }
template <class Ea> static u32 jsr(u32 pc, u32 opcode) {
    // Before the push, which moves A7: a target relative to A7 counts from its old value. It also
    // brings pc behind the extension words, where the subroutine has to return.
    const u32 target = Ea(pc, opcode).place;
    push(pc);
    return target;
}
static u32 rts(u32, u32) { return pop(); }
static u32 rtr(u32, u32) {
    // The flags lie as a word on top of the stack, with the return address behind them.
    cpu_set_ccr(load<u16>(cpu.a[7]));
    cpu.a[7] += 2;
    return pop();
}

static u32 link(u32 pc, u32 opcode) {
    u32 &a = cpu.a[opcode & 7];
    // With A7 at 0x1000, LINK A6,#-8 stores the old A6 at 0xFFC, points A6 there and leaves A7 at
    // 0xFF4. The displacement is normally negative and makes room for the function's variables.
    push(a);
    a = cpu.a[7];
    cpu.a[7] += fetch<i16>(pc);
    return pc;
}
static u32 unlk(u32 pc, u32 opcode) {
    u32 &a = cpu.a[opcode & 7];
    // A7 goes back to the frame first, which drops whatever lies below it; only then is the
    // register's old value on top of the stack.
    cpu.a[7] = a;
    a = pop();
    return pc;
}
static u32 nop(u32 pc, u32) { return pc; }
// The word behind the TRAP is the number of the system call. The program would go on behind that
// word, but the address that os9_syscall returns decides.
static u32 trap_0(u32 pc, u32) { return os9_syscall(load<u16>(pc), pc + 2); }

// ---- the table

constexpr u32 mode_bits(mode m) { return m < absolute_word ? m << 3 : 7 << 3 | (m - absolute_word); }
// Up to absolute_word the low three bits hold a register's number and are free. From there on they
// tell the modes apart, and a row must not vary them.
constexpr u32 register_bits(mode m) { return m < absolute_word ? 7 : 0; }
// Register in bits 9 to 11, mode in bits 6 to 8: the operand bits 0x28, mode 5, become 0x140.
constexpr u32 destination(u32 bits) { return (bits & 7) << 9 | (bits & 0x38) << 3; } // MOVE has another one, mirrored

// The bits of its opcode stand before every function, as in the processor's manual. Some letters stand for what a row is
// about; all others are numbers that the function reads by itself.
struct row_of {
    int bytes = 0;           // s, l for one bit, m for MOVE, which counts in its own way
    mode x = data, y = data; // x and y
    u32 condition = 0;       // c

    // Reads the row from bit 15 downwards, collecting in `opcode` the bits that are fixed and in
    // `numbers` those that may have any value. Then the function is entered for each combination
    // of the free bits. An entry that is already there is overwritten, so the order in which rows
    // are called matters.
    void operator()(const char *row, instruction *function) const {
        u32 opcode = 0, numbers = 0, bit = 0x8000;
        for (; *row; row++) {
            switch (*row) {
            // Goes on without shifting `bit`: spaces only group the digits.
            case ' ': continue;
            case '0': break;
            case '1': opcode |= bit; break;
            // Bytes, words and longs are 0, 1 and 2 in bits 6 and 7.
            case 's': opcode |= bit & (bytes >> 1) << 6; break;
            case 'l': opcode |= bytes == 4 ? bit : 0; break;
            // Here bytes are 01, words 11 and longs 10, in bits 12 and 13.
            case 'm': opcode |= bit & (bytes == 1 ? 0x1000 : bytes == 2 ? 0x3000 : 0x2000); break;
            case 'c': opcode |= bit & condition << 8; break;
            // The mode gives fixed bits and the register's number free ones, so one row covers all
            // eight registers.
            case 'x': opcode |= bit & mode_bits(x), numbers |= bit & register_bits(x); break;
            case 'y': opcode |= bit & destination(mode_bits(y)), numbers |= bit & destination(register_bits(y)); break;
            default: numbers |= bit;
            }
            bit >>= 1;
        }
        // Subtracting 1 and masking gives the next smaller combination of the free bits: 1010,
        // 1000, 0010, 0000. Zero comes last and is entered before the return, so a row without
        // free bits is entered once.
        for (u32 number = numbers;; number = (number - 1) & numbers) {
            instructions[opcode | number] = function;
            if (!number) return;
        }
    }
};

// Calls `enter` with 0 to Count - 1 in ascending order. The number is a template argument, so that
// types and `if constexpr` can depend on it.
template <int Count, class Enter> static void for_each(Enter enter) {
    [&]<int... N>(std::integer_sequence<int, N...>) { (enter.template operator()<N>(), ...); }
    (std::make_integer_sequence<int, Count>());
}

// Not every operand can be used everywhere. Constants, and what lies beside the program, cannot be changed.
constexpr bool can_change(mode m) { return m <= absolute_long; }
// This and can_change rely on the order of the modes: the two kinds of registers first, then
// memory that can be changed up to absolute_long, then the rest. An address register passes
// can_change, so the rows below exclude it themselves.
constexpr bool in_memory(mode m) { return m >= indirect && m != immediate; }
constexpr bool steps(mode m) { return m == postincrement || m == predecrement; }

// With an operand x in any mode, of any size.
template <class T, mode Mode> static void enter_sized() {
    constexpr row_of row{.bytes = sizeof(T), .x = Mode};
    using x = ea<T, Mode>;
    using d = data_register<T, 9>;
    using a = address_register<9>;
    using number = ea<T, immediate>;

    // Operations on address registers come as words and longs only. With bytes, these patterns
    // would mean something else.
    if constexpr (sizeof(T) > 1) {
        row("00mm rrr 001 xxxxxx", binary<move_address, x, a>);
        row("1001 rrr l11 xxxxxx", binary<sub_address, x, a>);
        row("1011 rrr l11 xxxxxx", binary<cmp_address, x, a>);
        row("1101 rrr l11 xxxxxx", binary<add_address, x, a>);
    }
    // An address register cannot be read as a byte.
    if constexpr (sizeof(T) > 1 || Mode != address) {
        row("1001 rrr 0ss xxxxxx", binary<sub, x, d>);
        row("1011 rrr 0ss xxxxxx", binary<cmp, x, d>);
        row("1101 rrr 0ss xxxxxx", binary<add, x, d>);
        // MOVE alone has two full operands, so each source mode is combined with each destination
        // mode. Address registers as destinations are left to move_address, which sets no flags.
        for_each<mode_count>([]<int To>() {
            constexpr mode y{To};
            if constexpr (y != address && can_change(y))
                row_of{sizeof(T), Mode, y}("00mm yyyyyy xxxxxx", binary<move, x, ea<T, y, 9>>);
        });
    }
    if constexpr (Mode != address) {
        row("1000 rrr 0ss xxxxxx", binary<or_, x, d>);
        row("1100 rrr 0ss xxxxxx", binary<and_, x, d>);
    }
    if constexpr (Mode != address && can_change(Mode)) {
        // The constant is the source, so binary fetches it before the extension words of x, as
        // they lie in the instruction.
        row("0000 000 0ss xxxxxx", binary<or_, number, x>);
        row("0000 001 0ss xxxxxx", binary<and_, number, x>);
        row("0000 010 0ss xxxxxx", binary<sub, number, x>);
        row("0000 011 0ss xxxxxx", binary<add, number, x>);
        row("0000 101 0ss xxxxxx", binary<eor, number, x>);
        row("0000 110 0ss xxxxxx", binary<cmp, number, x>);
        row("0100 000 0ss xxxxxx", unary<negx, x>);
        row("0100 001 0ss xxxxxx", unary<clr, x>);
        row("0100 010 0ss xxxxxx", unary<neg, x>);
        row("0100 011 0ss xxxxxx", unary<not_, x>);
        row("0100 101 0ss xxxxxx", unary<tst, x>);
        row("0101 qqq 0ss xxxxxx", binary<add, quick, x>);
        row("0101 qqq 1ss xxxxxx", binary<sub, quick, x>);
        row("1011 rrr 1ss xxxxxx", binary<eor, d, x>);
    }
    // Only memory here: with a register as x, the same patterns belong to ADDX, SUBX, ABCD, SBCD
    // and EXG, which are entered elsewhere.
    if constexpr (in_memory(Mode) && can_change(Mode)) {
        row("1000 rrr 1ss xxxxxx", binary<or_, d, x>);
        row("1001 rrr 1ss xxxxxx", binary<sub, d, x>);
        row("1100 rrr 1ss xxxxxx", binary<and_, d, x>);
        row("1101 rrr 1ss xxxxxx", binary<add, d, x>);
    }
}

// With an operand x in any mode, of one size.
template <mode Mode> static void enter_unsized() {
    constexpr row_of row{.x = Mode};
    using byte = ea<u8, Mode>;
    using word = ea<u16, Mode>;
    using bits = ea<std::conditional_t<Mode == data, u32, u8>, Mode>;
    using d = data_register<u32, 9>;
    using bit_number = data_register<u8, 9>;
    using number = ea<u8, immediate>;

    if constexpr (Mode != address) {
        // In a data register the bit is one of 32, in memory one of 8: number 12 tests bit 12 of a
        // register, but bit 4 of a byte.
        row("0000 rrr 100 xxxxxx", binary<btst, bit_number, bits>);
        row("0100 rrr 110 xxxxxx", chk<word>);
        row("0100 010 011 xxxxxx", move_to_ccr<word>);
        row("0100 011 011 xxxxxx", move_to_sr<word>);
        row("1000 rrr 011 xxxxxx", divide<word, cpu_divu_w>);
        row("1000 rrr 111 xxxxxx", divide<word, cpu_divs_w>);
        row("1100 rrr 011 xxxxxx", binary<mulu, word, d>);
        row("1100 rrr 111 xxxxxx", binary<muls, word, d>);
    }
    if constexpr (Mode != address && Mode != immediate) row("0000 100 000 xxxxxx", binary<btst, number, bits>);
    if constexpr (Mode != address && can_change(Mode)) {
        row("0000 rrr 101 xxxxxx", binary<bchg, bit_number, bits>);
        row("0000 rrr 110 xxxxxx", binary<bclr, bit_number, bits>);
        row("0000 rrr 111 xxxxxx", binary<bset, bit_number, bits>);
        row("0000 100 001 xxxxxx", binary<bchg, number, bits>);
        row("0000 100 010 xxxxxx", binary<bclr, number, bits>);
        row("0000 100 011 xxxxxx", binary<bset, number, bits>);
        row("0100 000 011 xxxxxx", move_from_sr<word>);
        row("0100 100 000 xxxxxx", unary<nbcd, byte>);
        row("0100 101 011 xxxxxx", unary<tas, byte>);
        // The condition stays a free number here, and scc reads it from the opcode as it runs.
        // Branches get theirs as a template argument.
        row("0101 nnnn 11 xxxxxx", scc<byte>);
    }
    if constexpr (in_memory(Mode) && can_change(Mode)) row("1110 0kk d11 xxxxxx", shift_memory<word>);
    // These use an address and not a value, so there is nothing by whose size a register could
    // step.
    if constexpr (in_memory(Mode) && !steps(Mode)) {
        row("0100 rrr 111 xxxxxx", lea<word>);
        row("0100 100 001 xxxxxx", pea<word>);
        row("0100 111 010 xxxxxx", jsr<word>);
        row("0100 111 011 xxxxxx", jmp<word>);
    }
    // Registers are stored downwards with predecrement and loaded upwards with postincrement, so
    // each direction lacks the other's stepping mode. Loading also works from beside the program,
    // which storing cannot change.
    if constexpr (in_memory(Mode) && can_change(Mode) && Mode != postincrement) {
        row("0100 100 010 xxxxxx", movem_store<u16, Mode>);
        row("0100 100 011 xxxxxx", movem_store<u32, Mode>);
    }
    if constexpr (in_memory(Mode) && Mode != predecrement) {
        row("0100 110 010 xxxxxx", movem_load<u16, Mode>);
        row("0100 110 011 xxxxxx", movem_load<u32, Mode>);
    }
}

// With registers, or stepping through memory with them.
template <class T> static void enter_registers() {
    constexpr row_of row{.bytes = sizeof(T)};
    using down = ea<T, predecrement, 0>;
    using down_9 = ea<T, predecrement, 9>;

    row("1001 rrr 1ss 000 rrr", binary<subx, data_register<T, 0>, data_register<T, 9>>);
    // Long numbers lie in memory with their highest part first, so a chain starts behind their
    // ends and steps down.
    row("1001 rrr 1ss 001 rrr", binary<subx, down, down_9>);
    row("1011 rrr 1ss 001 rrr", binary<cmp, ea<T, postincrement, 0>, ea<T, postincrement, 9>>);
    row("1101 rrr 1ss 000 rrr", binary<addx, data_register<T, 0>, data_register<T, 9>>);
    row("1101 rrr 1ss 001 rrr", binary<addx, down, down_9>);
    // The two rows differ in bit 5: the count is a small constant in the opcode, or it comes from
    // a data register.
    row("1110 qqq dss 0kk rrr", shift_register<T, quick>);
    row("1110 rrr dss 1kk rrr", shift_register<T, data_register<u8, 9>>);
}

template <u32 Condition> static void enter_branches() {
    constexpr row_of row{.condition = Condition};
    // Covers all 256 low bytes, including 0. The next row takes that one back for the form with a
    // displacement word, so it has to come second.
    row("0110 cccc nnnnnnnn", bcc<Condition, true>);
    row("0110 cccc 00000000", bcc<Condition, false>);
    row("0101 cccc 11001 rrr", dbcc<Condition>);
}

static void enter_others() {
    using d = data_register<u32, 0>;
    using d_9 = data_register<u32, 9>;
    using byte = data_register<u8, 0>;
    using byte_9 = data_register<u8, 9>;
    using down = ea<u8, predecrement, 0>;
    using down_9 = ea<u8, predecrement, 9>;

    constexpr row_of row;
    // This would be OR with a constant as its destination, which enter_sized leaves out; the
    // processor uses the place for the status register.
    row("0000 000 000 111 100", change_ccr<or_>);
    row("0000 000 001 111 100", change_sr<or_>);
    row("0000 001 000 111 100", change_ccr<and_>);
    row("0000 001 001 111 100", change_sr<and_>);
    row("0000 101 000 111 100", change_ccr<eor>);
    row("0000 101 001 111 100", change_sr<eor>);
    row("0000 rrr 100 001 rrr", movep<u16, false>);
    row("0000 rrr 101 001 rrr", movep<u32, false>);
    row("0000 rrr 110 001 rrr", movep<u16, true>);
    row("0000 rrr 111 001 rrr", movep<u32, true>);
    row("0100 100 001 000 rrr", unary<swap, d>);
    row("0100 100 010 000 rrr", unary<ext_w, data_register<u16, 0>>);
    row("0100 100 011 000 rrr", unary<ext_l, d>);
    row("0100 101 011 111 100", illegal);
    // Only TRAP #0 is entered; the other trap numbers stay with `unsupported`.
    row("0100 111 001 000 000", trap_0);
    row("0100 111 001 010 rrr", link);
    row("0100 111 001 011 rrr", unlk);
    row("0100 111 001 110 001", nop);
    row("0100 111 001 110 101", rts);
    row("0100 111 001 110 111", rtr);
    // On an address register the word and long forms do the same: all 32 bits change and the flags
    // do not. That is why enter_sized does not handle them.
    row("0101 qqq 001 001 rrr", binary<add_address, quick, address_register<0>>);
    row("0101 qqq 010 001 rrr", binary<add_address, quick, address_register<0>>);
    row("0101 qqq 101 001 rrr", binary<sub_address, quick, address_register<0>>);
    row("0101 qqq 110 001 rrr", binary<sub_address, quick, address_register<0>>);
    // These opcodes are those of a branch with condition 1, which enter_branches has filled with
    // bcc. So enter_others must run after it.
    row("0110 0001 nnnnnnnn", bsr<true>);
    row("0110 0001 00000000", bsr<false>);
    row("0111 rrr 0 nnnnnnnn", moveq);
    row("1000 rrr 100 000 rrr", binary<sbcd, byte, byte_9>);
    row("1000 rrr 100 001 rrr", binary<sbcd, down, down_9>);
    row("1100 rrr 100 000 rrr", binary<abcd, byte, byte_9>);
    row("1100 rrr 100 001 rrr", binary<abcd, down, down_9>);
    row("1100 rrr 101 000 rrr", exg<d, d_9>);
    row("1100 rrr 101 001 rrr", exg<address_register<0>, address_register<9>>);
    row("1100 rrr 110 001 rrr", exg<address_register<0>, d_9>);
}

// The variable exists for its initializer, which fills the table before `main` runs.
[[maybe_unused]] static const bool all_entered = [] {
    // Sixteen free bits reach all 65536 opcodes. This has to be first: later rows overwrite what
    // they know, and the rest ends in a message instead of a null pointer.
    row_of()("nnnnnnnnnnnnnnnn", unsupported);
    for_each<mode_count>([]<int N>() {
        enter_unsized<mode{N}>();
        enter_sized<u8, mode{N}>();
        enter_sized<u16, mode{N}>();
        enter_sized<u32, mode{N}>();
    });
    for_each<16>([]<int N>() { enter_branches<N>(); });
    enter_registers<u8>();
    enter_registers<u16>();
    enter_registers<u32>();
    enter_others();
    return true;
}();
