// Processes take turns: F$Fork prepares a child, F$Wait lets it run, and its F$Exit lets its parent go on.
#include <algorithm>
#include <cstdlib>

#include "runtime/machine/dispatch.h"
#include "runtime/machine/host.h"
#include "runtime/machine/os9_tables.h"

bool os9_have_process() { return kernel.processes.main.in_use; }

i32 os9_current_pid() { return os9_current().pid; }

os9_process *os9_find_process(i32 pid) {
    for (os9_process *process : {&kernel.processes.main, &kernel.processes.child})
        if (process->in_use && process->pid == pid) return process;
    return nullptr;
}

bool os9_is_alive(i32 pid) { return os9_find_process(pid); }

u32 os9_child_data_ptr(u32 module) {
    return kernel.fork.phase == child_running && kernel.fork.module == module ? kernel.processes.child.handler_data : 0;
}

// ---- a new process
//
// Its module says what its data area starts with, and which longs there are addresses. What a damaged module says can
// fill that area with nonsense, but reaches no other memory.

struct data_area {
    u32 start, size;
};

static void copy_initialised_data(u32 from, u32 module_end, data_area data) {
    if (from + 8 > module_end) return;
    const u32 offset = load(from), count = load(from + 4);
    if (offset > data.size) return;
    store_bytes(data.start + offset, ram_at(from + 8), std::min({count, data.size - offset, module_end - from - 8}));
}

// A list of groups: the upper half of their offsets, a count, and as many lower halves. Returns where the next list is.
static u32 relocate(u32 list, u32 module_end, data_area data, u32 base) {
    while (list + 4 <= module_end) {
        const u32 upper = load<u8>(list + 1) << 16;
        const u32 group_end = list + 4 + 2 * load<u16>(list + 2);
        list += 4;
        if (list == group_end) break;
        for (; list < std::min(group_end, module_end); list += 2)
            if (const u32 offset = upper | load<u16>(list); offset + 4 <= data.size)
                store(data.start + offset, load(data.start + offset) + base);
    }
    return list;
}

// Behind the module's data come what it asks for beyond that, its stack, and the parameters.
u32 os9_create_process(u32 module, i32 pid, u32 parameters, u32 parameter_size, u32 extra_memory, u32 paths) {
    constexpr u32 spare = 256, spare_behind_parameters = 16;
    const auto &header = record<os9_module_header>(module);
    const u64 parameter_room = (u64{parameter_size} + 15) / 16 * 16;
    const u64 needed = u64{extra_memory} + header.data_size + header.stack_size + parameter_room + spare;
    data_area data;
    data.start = os9_mem_alloc(static_cast<u32>(std::min<u64>(needed, 0xFFFFFFFF)), &data.size);
    if (!data.start) log_fatal("out of memory creating process");

    const u32 module_end = os9_module_end(module), module_size = module_end - module;
    copy_initialised_data(module + std::min<u32>(header.initialised_data, module_size), module_end, data);
    const u32 references = module + std::min<u32>(header.references, module_size);
    relocate(relocate(references, module_end, data, module), module_end, data, data.start);

    const u32 end = data.start + data.size, stack = end - static_cast<u32>(parameter_room) - spare_behind_parameters;
    for (u32 i = 0; i < parameter_size; i++) store<u8>(stack + i, load<u8>(parameters + i));

    const i64 clock = cpu.guest_clock, deadline = cpu.guest_deadline;
    cpu = {};
    cpu.guest_clock = clock, cpu.guest_deadline = deadline;
    cpu.d[0] = pid;
    cpu.d[2] = 128; // priority
    cpu.d[3] = paths;
    cpu.d[5] = parameter_size;
    cpu.d[6] = data.size;
    cpu.a[1] = end;
    cpu.a[3] = module;
    cpu.a[5] = cpu.a[7] = stack;
    cpu.a[6] = data.start + 0x8000; // so that 16-bit offsets reach 64 KiB
    cpu.pc = module + header.entry;
    return data.start;
}

static bool keeps_a5(u32 module) {
    return std::ranges::any_of(fixed_module_table,
                               [&](auto &fixed) { return fixed.address == module && fixed.keeps_a5; });
}

int os9_F_Fork() {
    const std::string name = os9_read_text(cpu.a[0], 63);
    os9_module_entry *module = os9_module_find(name);
    const bool loaded_for_it = !module;
    if (!module) module = os9_module_load(name);
    if (!module) {
        log_message(1, "F$Fork '%s': module not found", name.c_str());
        return os9_module_not_found;
    }
    const u32 address = module->address;
    if (!in_translated_range(address + record<os9_module_header>(address).entry))
        log_message(1, "F$Fork '%s': module at %06x is not recompiled, it will be interpreted", name.c_str(), address);
    if (kernel.fork.phase != no_child) {
        if (loaded_for_it) os9_module_unlink(*module);
        return os9_child_exists;
    }

    const cpu_state parent = cpu;
    const i32 pid = static_cast<i32>(kernel.next_pid++);
    const u32 data = os9_create_process(address, pid, cpu.a[1], cpu.d[2], cpu.d[1], cpu.d[3] & 0xFFFF);
    // Such a program's A5 points as far behind the first two longs of its data as the second one says.
    const os9_register_set child{cpu, keeps_a5(address) ? data + 8 + load(data + 4) : 0, 0};
    kernel.fork = {child_forked, pid, address, 0, child, {}};
    kernel.processes.child = {};
    kernel.processes.child.in_use = 1;
    kernel.processes.child.pid = pid;
    kernel.processes.child_memory = {};
    kernel.processes.child_memory.blocks[0] = {data, cpu.d[6]};
    module->links++;
    log_message(1, "F$Fork '%s' -> pid %d", name.c_str(), pid);

    cpu = parent;
    cpu.d[0] = pid;
    os9_skip_text(cpu.a[0]);
    return 0;
}

// Time goes on while the processes change.
static void switch_to(const os9_register_set &registers) {
    const i64 clock = cpu.guest_clock, deadline = cpu.guest_deadline;
    const i32 yield = cpu.cpu_yield_flag;
    cpu = registers.cpu;
    cpu.guest_clock = clock, cpu.guest_deadline = deadline, cpu.cpu_yield_flag = yield;
    expected_a5 = registers.expected_a5;
}

int os9_F_Wait() {
    if (kernel.fork.phase != child_forked) return os9_no_child;
    kernel.fork.parent = {cpu, expected_a5, 0};
    switch_to(kernel.fork.child);
    kernel.child_is_current = 1;
    kernel.fork.phase = child_running;
    log_message(1, "running child pid %d", kernel.fork.pid);
    return 0;
}

int os9_F_Exit() {
    const u32 status = cpu.d[1] & 0xFFFF;
    const i32 pid = os9_current_pid();
    if (!kernel.child_is_current) {
        if (runahead_shadow) return os9_wait_retry(); // this end may never come
        os9_close_paths_of(pid);
        log_message(0, "F$Exit(%u) by pid %d (child state %d)", cpu.d[1], pid, kernel.fork.phase);
        std::exit(static_cast<int>(status));
    }

    kernel.processes.child.in_use = 0;
    os9_close_paths_of(pid);
    for (os9_alarm &alarm : kernel.alarms)
        if (alarm.pid == pid) alarm = {};
    os9_free_child_memory();
    kernel.fork.phase = no_child;
    if (os9_module_entry *module = os9_module_at(kernel.fork.module)) os9_module_unlink(*module);
    log_message(1, "child pid %d exited (%u)", pid, status);

    switch_to(kernel.fork.parent);
    kernel.child_is_current = 0;
    cpu.d[0] = pid;
    cpu.d[1] = status;
    return 0;
}
