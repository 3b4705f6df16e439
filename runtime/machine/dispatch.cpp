#include "runtime/machine/dispatch.h"

#include "runtime/machine/interpreter.h"
#include "runtime/machine/log.h"
#include "runtime/machine/os9.h"

void disp_enter(u32, translated_fn *) {}
translated_fn *disp_lookup(u32) { return nullptr; }
u32 disp_checksum() { return 0; }

void disp_run_loop(const bool &stop_flag) {
    while (!stop_flag) {
        cpu.pc = interp_run(cpu.pc);
        if (cpu.cpu_yield_flag) {
            cpu.cpu_yield_flag = 0;
            os9_service();
        }
    }
}

const char *disp_symbol_for(u32) { return "?"; }

void disp_bad_entry(u32 at, u32 function) {
    log_fatal("bad entry %06x into function %06x (%s)", at, function, disp_symbol_for(function));
}
