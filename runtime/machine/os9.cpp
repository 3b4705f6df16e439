#include "runtime/machine/os9.h"

#include "runtime/machine/devices.h"
#include "runtime/machine/host.h"

void os9_init() {}
void os9_timers_init() { cpu.guest_deadline = 4733; }
void os9_load_main(const u8 *, u32) {}
u32 os9_syscall(u32, u32 return_address) { return return_address; }
void os9_service() {
    cpu.guest_deadline += 5916;
    video_field();
    host_end_field();
}
u32 os9_module_end(u32) { return 0; }
void os9_queue_signal(i32, u32) {}
i32 os9_current_pid() { return 1; }
void os9_signal_line_event() {}
u32 os9_mem_alloc(u32, u32 *) { return 0; }
void os9_mem_free(u32, u32) {}
bool os9_have_process() { return false; }
u32 os9_child_data_ptr(u32) { return 0; }
void os9_state_io(save_stream &) {}
