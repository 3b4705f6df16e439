#include "tests/support/offered_calls.h"

// os9_syscall and what stands in its place, by the linker's names for them.
extern "C" u32 __real__Z11os9_syscalljj(u32 code, u32 return_address);
extern "C" u32 __wrap__Z11os9_syscalljj(u32 code, u32 return_address) {
    if (offered_calls && offered_calls(code)) return return_address;
    return __real__Z11os9_syscalljj(code, return_address);
}
