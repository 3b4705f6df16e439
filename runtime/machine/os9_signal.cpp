// Signals, and calls that wait. A signal is queued until its process runs and can take it: its handler is then entered
// like an interrupt, and F$RTE goes back.
#include <algorithm>
#include <iterator>
#include <limits>

#include "runtime/machine/os9_tables.h"

void os9_queue_signal(i32 pid, u32 code) {
    os9_process *process = os9_find_process(pid);
    if (!process) return;
    if (process->signal_count < std::ssize(process->signals)) process->signals[process->signal_count++] = code;
    if (log_level >= 2) log_message(2, "signal %u queued for pid %d", code, pid);
}

bool os9_deliver_signal() {
    constexpr u32 taken_from_stack = 80; // as much as by the console's own kernel
    os9_process &process = os9_current();
    if (!process.signal_count || process.signal_mask || !process.handler) return false;
    if (process.context_depth == std::ssize(process.contexts)) log_fatal("signal context overflow");

    const u32 signal = process.signals[0];
    std::copy(process.signals + 1, process.signals + process.signal_count--, process.signals);

    os9_signal_context &context = process.contexts[process.context_depth++];
    context = {{}, {}, cpu.pc, cpu_ccr(), cpu.sr_upper, {}};
    std::copy(cpu.d, cpu.d + 8, context.d);
    std::copy(cpu.a, cpu.a + 8, context.a);

    cpu.d[1] = signal;
    cpu.a[6] = process.handler_data;
    cpu.a[7] -= taken_from_stack;
    cpu.pc = process.handler;
    process.signal_mask++;
    if (log_level >= 2) log_message(2, "deliver signal %u -> %06x", signal, process.handler);
    return true;
}

void os9_service() {
    os9_service_timers();
    // A call that waits looks for signals itself when it is executed again.
    if (os9_current().parked_call != cpu.pc) os9_deliver_signal();
}

int os9_F_RTE() {
    os9_process &process = os9_current();
    if (!process.context_depth) log_fatal("F$RTE without signal context");
    const os9_signal_context &context = process.contexts[--process.context_depth];
    std::copy(context.d, context.d + 8, cpu.d);
    std::copy(context.a, context.a + 8, cpu.a);
    cpu.pc = context.pc;
    cpu_set_ccr(context.ccr);
    cpu.sr_upper = context.sr_upper;
    if (process.signal_mask > 0) process.signal_mask--;
    return 0;
}

int os9_F_Icpt() {
    os9_current().handler = cpu.a[0];
    os9_current().handler_data = cpu.a[6];
    log_message(1, "F$Icpt handler %06x a6=%06x", cpu.a[0], cpu.a[6]);
    return 0;
}

int os9_F_Send() {
    const i32 receiver = cpu.d[0] & 0xFFFF ? cpu.d[0] & 0xFFFF : os9_current_pid();
    if (!os9_find_process(receiver)) return os9_no_such_process;
    os9_queue_signal(receiver, cpu.d[1] & 0xFFFF);
    os9_deliver_signal();
    return 0;
}

int os9_F_SigMask() {
    i32 &mask = os9_current().signal_mask;
    switch (const u32 change = cpu.d[1] & 0xFFFF) {
    case 1: mask++; break;
    case 0xFFFF: mask = std::max(mask - 1, 0); break;
    default: mask = static_cast<i32>(change);
    }
    os9_deliver_signal();
    return 0;
}

// ---- waiting

int os9_wait_retry() {
    os9_current().parked_call = cpu.pc -= os9_call_size;
    cpu.cpu_yield_flag = 1;
    cpu.guest_clock = std::max(cpu.guest_clock, cpu.guest_deadline);
    return 0;
}

bool os9_is_retry() {
    const bool retry = os9_current().parked_call == cpu.pc - os9_call_size;
    if (retry) cpu.guest_clock--; // its TRAP has been counted already
    return retry;
}

int os9_F_Sleep() {
    os9_process &process = os9_current();
    const u32 duration = cpu.d[0];
    const bool first_time = !os9_is_retry();
    cpu.d[0] = 0;
    if (first_time) {
        i64 ticks = duration & ~os9_in_256ths;
        if (duration & os9_in_256ths) ticks = ticks * 100 / 256;
        process.signal_mask = 0;
        if (duration && ticks <= 1) { // it only offers others a turn
            os9_deliver_signal();
            return 0;
        }
        process.wake_time = duration ? cpu.guest_clock + ticks * os9_tick : std::numeric_limits<i64>::max();
    }
    if (cpu.guest_clock >= process.wake_time || os9_deliver_signal()) return 0;
    if (process.wake_time < cpu.guest_deadline) { // nothing else happens until then
        cpu.guest_clock = process.wake_time;
        return 0;
    }
    cpu.d[0] = duration;
    return os9_wait_retry();
}
