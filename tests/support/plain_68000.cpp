/*
 * Interprets a part of the 68000's instructions, one for each call of step(). It takes the opcode
 * apart, lets find() turn the addressing modes into operands, and has work_out() compute the
 * result and the flags. Registers and flags are in `state`. Written bytes are kept in `written`,
 * which hides guest_ram when reading, so the guest's memory itself stays as it was.
 */
#include "tests/support/plain_68000.h"

// Sizes are numbers of bytes.
static i64 as_signed(u32 value, int size) {
    // For one byte 0xFF the range is 256, and 255 is not below 128, so it becomes -1. With 64 bits
    // the range of four bytes fits as well.
    const i64 range = i64{1} << 8 * size, number = value & (range - 1);
    return number < range / 2 ? number : number - range;
}
static i64 as_unsigned(u32 value, int size) { return value & ((i64{1} << 8 * size) - 1); }

u32 plain_68000::read_memory(u32 address, int size) const {
    u32 value = 0;
    for (int i = 0; i < size; i++) {
        // Every byte is looked up by itself, since a value can be partly written and partly still
        // the original. The highest byte comes first.
        const u32 at = (address & 0xFFFFFF) + i;
        const auto found = written.find(at);
        value = value << 8 | (found == written.end() ? guest_ram[at] : found->second);
    }
    return value;
}

u32 plain_68000::fetch(int size) {
    pc += size;
    return read_memory(pc - size, size);
}

u32 plain_68000::indexed(u32 base) {
    // The extension word 0x1804 adds the whole of D1 and 4. Without bit 0x800 only the register's
    // low word counts, with its sign.
    const u32 word = fetch(2), number = word >> 12 & 7;
    const u32 index = word & 0x8000 ? state.a[number] : state.d[number];
    return static_cast<u32>(base + as_signed(word, 1) + (word & 0x800 ? index : as_signed(index, 2)));
}

plain_68000::operand plain_68000::find(int mode, int number, int size) {
    // Finding an operand moves pc past its extension words and can change an address register. It
    // must therefore happen once per operand, in the order in which the instruction has them.
    u32 &a = state.a[number];
    // A byte on the stack takes two, which keeps A7 even.
    const int step = size == 1 && number == 7 ? 2 : size;
    // Addresses relative to pc count from the extension word, so pc is kept before that is
    // fetched.
    const u32 base = pc;
    switch (mode < 7 ? mode : 7 + number) {
    case 0: return {operand::data, static_cast<u32>(number)};
    case 1: return {operand::address, static_cast<u32>(number)};
    case 2: return {operand::memory, a};
    case 3: a += step; return {operand::memory, a - step};
    case 4: a -= step; return {operand::memory, a};
    case 5: return {operand::memory, static_cast<u32>(a + as_signed(fetch(2), 2))};
    case 6: return {operand::memory, indexed(a)};
    case 7: return {operand::memory, static_cast<u32>(as_signed(fetch(2), 2))};
    case 8: return {operand::memory, fetch(4)};
    case 9: return {operand::memory, static_cast<u32>(base + as_signed(fetch(2), 2))};
    case 10: return {operand::memory, indexed(base)};
    // An immediate byte takes up a whole word; read() cuts it down to its low byte.
    default: return {operand::value, fetch(size == 4 ? 4 : 2)};
    }
}

u32 plain_68000::read(operand from, int size) const {
    const u32 value = from.kind == operand::data      ? state.d[from.at]
                      : from.kind == operand::address ? state.a[from.at]
                      : from.kind == operand::memory  ? read_memory(from.at, size)
                                                      : from.at;
    return static_cast<u32>(as_unsigned(value, size));
}

void plain_68000::write(operand to, int size, u32 value) {
    // An address register is always changed as a whole: the word 0x8000 becomes 0xFFFF8000.
    if (to.kind == operand::address) state.a[to.at] = static_cast<u32>(as_signed(value, size));
    if (to.kind == operand::memory)
        for (int i = 0; i < size; i++) written[(to.at & 0xFFFFFF) + i] = static_cast<u8>(value >> 8 * (size - 1 - i));
    if (to.kind == operand::data) {
        // The upper part stays: the byte 0xFF written to 0x12345678 gives 0x123456FF. Four bytes
        // are a case of their own, as a shift by 32 is undefined.
        const u32 kept = size == 4 ? 0 : state.d[to.at] >> 8 * size << 8 * size;
        state.d[to.at] = static_cast<u32>(kept | as_unsigned(value, size));
    }
}

u32 plain_68000::work_out(operation what, u32 d, u32 s, int size) {
    const bool subtracts = what == sub || what == cmp || what == subx, with_x = what == addx || what == subx;
    const bool counts = what == add || subtracts || with_x;
    const int sign = subtracts ? -1 : 1, x = with_x && state.x;
    // Calculated twice without loss, with signs and without. A result that no longer fits its size
    // differs from the exact one, and that gives V and C. For bytes, 0x7F + 1 is 128 but reads as
    // -128, so V is set and C is not; 0xFF + 1 is 256 without signs but leaves 0, so C is set and
    // V is not.
    const i64 exact = as_signed(d, size) + sign * (as_signed(s, size) + x);
    const i64 exact_unsigned = as_unsigned(d, size) + sign * (as_unsigned(s, size) + x);

    const u32 value = what == and_ ? d & s : what == or_ ? d | s : what == eor ? d ^ s : what == move ? s : 0;
    const u32 result = static_cast<u32>(as_unsigned(counts ? static_cast<u32>(exact) : value, size));
    state.n = as_signed(result, size) < 0;
    // With X, a zero result leaves Z as it was, so that after a chain of them it speaks for the
    // whole long number.
    state.z = with_x ? state.z && !result : !result;
    state.v = counts && exact != as_signed(result, size);
    state.c = counts && exact_unsigned != result;
    // Comparing, moving and the logical operations leave X alone.
    if (counts && what != cmp) state.x = state.c;
    return result;
}

void plain_68000::change(operation what, operand destination, operand source, int size) {
    const u32 result = work_out(what, read(destination, size), read(source, size), size);
    if (what != cmp) write(destination, size, result);
}

bool plain_68000::step() {
    // When step() returns false, nothing but pc has changed, and that stands behind the opcode.
    const u32 opcode = fetch(2);
    const int line = opcode >> 12, size_code = opcode >> 6 & 3, size = 1 << size_code;
    const int mode = opcode >> 3 & 7, number = opcode & 7, other = opcode >> 9 & 7;
    const bool to_operand = opcode & 0x100;
    const operand data{operand::data, static_cast<u32>(other)};

    switch (line) {
    case 0: {
        constexpr operation operations[] = {or_, and_, sub, add, move, eor, cmp, move};
        // The table's entries 4 and 7 only fill their places, as both are turned away here.
        if (to_operand || size_code == 3 || other == 4 || other == 7 || (mode == 7 && number == 4)) return false;
        // The immediate value comes before the destination's extension words, so it has to be
        // fetched first.
        const operand source = find(7, 4, size);
        return change(operations[other], find(mode, number, size), source, size), true;
    }
    case 1:
    case 2:
    case 3: {
        const int bytes = line == 1 ? 1 : line == 2 ? 4 : 2;
        // The source is read before the destination is found, because finding it can change the
        // same address register.
        const u32 value = read(find(mode, number, bytes), bytes);
        const operand destination = find(opcode >> 6 & 7, other, bytes);
        // A move to an address register leaves the flags alone.
        if (destination.kind != operand::address) work_out(move, 0, value, bytes);
        return write(destination, bytes, value), true;
    }
    case 4: {
        if (to_operand || size_code == 3 || other > 3) return false; // NEGX, CLR, NEG and NOT
        const operand destination = find(mode, number, size);
        const u32 value = read(destination, size);
        return write(destination, size,
                     other == 0   ? work_out(subx, 0, value, size)
                     : other == 1 ? work_out(move, 0, 0, size)
                     : other == 2 ? work_out(sub, 0, value, size)
                                  : work_out(move, 0, ~value, size)),
               true;
    }
    case 5: {
        if (size_code == 3) return false;
        // Three bits hold 1 to 7, and 0 stands for 8.
        const operand quick{operand::value, other ? static_cast<u32>(other) : 8};
        const operand destination = find(mode, number, size);
        // The whole address register changes, whatever the size, and no flags do.
        if (destination.kind == operand::address) state.a[number] += to_operand ? -quick.at : quick.at;
        else change(to_operand ? sub : add, destination, quick, size);
        return true;
    }
    case 8:
    case 9:
    case 11:
    case 12:
    case 13: {
        const operation what = line == 8 ? or_ : line == 9 ? sub : line == 11 ? cmp : line == 12 ? and_ : add;
        const bool on_addresses = line == 9 || line == 11 || line == 13;
        if (size_code == 3) { // SUBA, CMPA and ADDA
            if (!on_addresses) return false;
            const int bytes = to_operand ? 4 : 2;
            // A word is extended with its sign, and the operation then uses all 32 bits.
            const u32 value = static_cast<u32>(as_signed(read(find(mode, number, bytes), bytes), bytes));
            if (what == cmp) work_out(cmp, state.a[other], value, 4);
            else state.a[other] += what == sub ? -value : value;
            return true;
        }
        if (!to_operand) return change(what, data, find(mode, number, size), size), true;
        // On the line of CMP this direction means EOR; the data register's case follows below.
        if (mode > 1) return change(what == cmp ? eor : what, find(mode, number, size), data, size), true;
        if (!on_addresses) return false;
        if (what == cmp && mode == 0) return change(eor, find(mode, number, size), data, size), true;
        const int step_mode = what == cmp ? 3 : mode ? 4 : 0; // CMPM, SUBX and ADDX
        // Found in a statement of its own, since the order of arguments is not fixed and both
        // operands may step the same register.
        const operand source = find(step_mode, number, size);
        return change(what == cmp ? cmp : what == sub ? subx : addx, find(step_mode, other, size), source, size), true;
    }
    default: return false;
    }
}
