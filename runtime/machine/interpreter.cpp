#include "runtime/machine/interpreter.h"

#include <algorithm>

u32 interp_run(u32 address) {
    cpu.guest_clock = std::max(cpu.guest_clock, cpu.guest_deadline);
    cpu.cpu_yield_flag = 1;
    return address;
}
void interp_step() {}
