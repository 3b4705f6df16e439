#include "tests/support/offered_calls.h"

#include "runtime/machine/host.h"
#include "runtime/machine/os9.h"

// os9_syscall and what stands in its place, by the linker's names for them.
extern "C" u32 __real__Z11os9_syscalljj(u32 code, u32 return_address);
extern "C" u32 __wrap__Z11os9_syscalljj(u32 code, u32 return_address) {
    if (offered_calls && offered_calls(code)) return return_address;
    return __real__Z11os9_syscalljj(code, return_address);
}

void throw_at_programs_end() {
    offered_calls = [](u32 code) {
        if (code == F_Exit && !runahead_shadow && os9_current_pid() == 1) throw program_has_ended();
        return false;
    };
}
