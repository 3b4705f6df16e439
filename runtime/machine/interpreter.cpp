#include "runtime/machine/interpreter.h"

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

u32 interp_run(u32 pc) {
    for (u16 opcode = 0;;) {
        const u32 start = pc, end = disp_interpreted_end(pc);
        if (end == pc) return pc;
        if (!end) log_fatal("%s to unrecompiled code address %06x", is_call(opcode) ? "call" : "jump", pc);

        do {
            const u32 address = pc;
            opcode = load<u16>(pc);
            cpu.guest_clock++;
            pc = instructions[opcode](pc + 2, opcode);
            if (pc <= address && cpu.guest_clock >= cpu.guest_deadline && closes_loop(opcode)) cpu.cpu_yield_flag = 1;
        } while (!cpu.cpu_yield_flag && std::rotr(pc - start, 1) < (end - start) / 2);
        if (cpu.cpu_yield_flag) return pc;
    }
}
