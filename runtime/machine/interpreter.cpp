#include "runtime/machine/interpreter.h"

#include <algorithm>
#include <bit>

#include "runtime/machine/dispatch.h"
#include "runtime/machine/instructions.h"
#include "runtime/machine/log.h"

// The main game's routine that takes energy from the player. It returns at once when he is invincible.
constexpr u32 energy_routine = 0xDBD0C;

void interp_step() {
    if (interp_pc == energy_routine && cpu_invincible_hook()) {
        cpu.guest_clock++; // for the return
        interp_pc = pop();
    } else {
        const u16 opcode = load<u16>(interp_pc);
        interp_pc = instructions[opcode](interp_pc + 2, opcode);
    }
}

static bool is_call(u16 opcode) { return (opcode & 0xFF00) == 0x6100 || (opcode & 0xFFC0) == 0x4E80; }

// BRA, Bcc, DBcc and the PC-relative JMPs: what loops are closed with.
static bool closes_loop(u16 opcode) {
    const bool branch = (opcode & 0xF000) == 0x6000 && !is_call(opcode);
    return branch || (opcode & 0xF0F8) == 0x50C8 || opcode == 0x4EFA || opcode == 0x4EFB;
}

static bool is_overdue_by(i64 time) { return cpu.guest_clock - cpu.guest_deadline >= time; }

// Loops of another kind, and code without any, hold up the machine until it is overdue by a whole field.
static bool must_yield(u16 opcode) { return is_overdue_by(0) && (closes_loop(opcode) || is_overdue_by(field_period)); }

// Code is run in stretches: within one there is neither a translated entry nor the energy routine's beginning, so that
// nothing but the end has to be looked for. What lies at an odd distance from the start is no part of it.
u32 interp_run(u32 pc) {
    for (u16 opcode = 0;;) {
        if (disp_lookup(pc)) return pc;
        u32 end = disp_interpreted_end(pc);
        if (!end) log_fatal("%s to unrecompiled code address %06x", is_call(opcode) ? "call" : "jump", pc);
        if (pc == energy_routine) {
            cpu.guest_clock++;
            interp_pc = pc;
            interp_step();
            pc = interp_pc;
            continue;
        }
        if (pc < energy_routine) end = std::min(end, energy_routine);

        const u32 start = pc;
        do {
            const u32 address = pc;
            opcode = load<u16>(pc);
            cpu.guest_clock++;
            pc = instructions[opcode](pc + 2, opcode);
            if (pc <= address && must_yield(opcode)) cpu.cpu_yield_flag = 1;
        } while (!cpu.cpu_yield_flag && std::rotr(pc - start, 1) < (end - start) / 2);
        if (is_overdue_by(field_period)) cpu.cpu_yield_flag = 1;
        if (cpu.cpu_yield_flag) return pc;
    }
}
