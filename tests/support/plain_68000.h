// The instructions that programs are full of, as the processor's manual tells them: decoded bit by bit, worked out with
// numbers that have room enough, and in no hurry. It never touches the machine, so that both can be compared.
#pragma once
#include <map>

#include "runtime/machine/interpreter.h"

struct plain_68000 {
    cpu_state state = cpu;
    u32 pc = interp_pc;
    std::map<u32, u8> written;

    bool step(); // false for an instruction that it does not know

  private:
    struct operand {
        enum { data, address, memory, value } kind;
        u32 at;
    };
    u32 read_memory(u32 address, int size) const;
    u32 fetch(int size);
    u32 indexed(u32 base);
    operand find(int mode, int number, int size);
    u32 read(operand from, int size) const;
    void write(operand to, int size, u32 value);

    enum operation { add, sub, cmp, and_, or_, eor, move, addx, subx };
    u32 work_out(operation what, u32 destination, u32 source, int size);
    void change(operation what, operand destination, operand source, int size);
};
