// The memory pool: data areas, data modules, what guest programs ask for, and the drivers' buffers. It is given out in
// steps of 16 bytes, always the first place that is large enough.
#include <algorithm>

#include "runtime/machine/os9_tables.h"

constexpr u32 step = 16;

static u64 whole_steps(u32 size) { return (u64{size} + step - 1) / step * step; }

u32 os9_mem_alloc(u32 size, u32 *rounded_size) {
    const u64 wanted = std::max<u64>(whole_steps(size), step);
    auto &free = kernel.free_memory;
    const auto block = std::find_if(free.begin(), free.end(), [&](const os9_block &b) { return b.size >= wanted; });
    if (block == free.end()) return 0;

    const u32 address = block->start, taken = static_cast<u32>(wanted);
    block->start += taken;
    block->size -= taken;
    if (!block->size) free.erase(block);

    std::memset(ram_at(address), 0, taken);
    os9_high_water = std::max(os9_high_water, address + taken);
    if (rounded_size) *rounded_size = taken;
    return address;
}

void os9_mem_free(u32 address, u32 size) {
    u64 start = address, end = start + whole_steps(size);
    if (start == end || start % step || start < os9_pool_start || end > os9_pool_end) return; // never given out

    // The block takes in all free ones that it touches, or overlaps because it is given back again.
    auto &free = kernel.free_memory;
    const auto first =
        std::find_if(free.begin(), free.end(), [&](const os9_block &b) { return b.start + b.size >= start; });
    auto behind = first;
    for (; behind != free.end() && behind->start <= end; behind++) {
        start = std::min<u64>(start, behind->start);
        end = std::max<u64>(end, behind->start + behind->size);
    }
    free.insert(free.erase(first, behind), {static_cast<u32>(start), static_cast<u32>(end - start)});
}

// ---- what the child has asked for is given back when it ends

// One that does not fit in the list stays taken.
static void remember(os9_block block) {
    for (os9_block &entry : kernel.processes.child_memory.blocks)
        if (!entry.size) return void(entry = block);
}

static void forget(u32 start, u32 size) {
    for (os9_block &entry : kernel.processes.child_memory.blocks)
        if (start < entry.start + entry.size && entry.start < u64{start} + size) entry = {};
}

void os9_free_child_memory() {
    for (const os9_block &block : kernel.processes.child_memory.blocks) os9_mem_free(block.start, block.size);
    kernel.processes.child_memory = {};
}

// ---- system calls

static int request(u32 &size) {
    constexpr u32 as_much_as_there_is = 0xFFFFFFFF, as_much_as_anyone_needs = 0x40000;
    size = cpu.d[0] == as_much_as_there_is ? as_much_as_anyone_needs : cpu.d[0];
    u32 taken;
    const u32 address = os9_mem_alloc(size, &taken);
    if (!address) return os9_out_of_memory;
    if (kernel.child_is_current) remember({address, taken});
    cpu.d[0] = taken;
    cpu.a[2] = address;
    return 0;
}

int os9_F_SRqMem() {
    u32 size;
    const int error = request(size);
    if (!error && log_level >= 2) log_message(2, "F$SRqMem %x -> %06x", size, cpu.a[2]);
    return error;
}

int os9_F_SRqCMem() {
    u32 size;
    const int error = request(size);
    if (!error && log_level >= 2) log_message(2, "F$SRqCMem %x type %x -> %06x", size, cpu.d[1], cpu.a[2]);
    return error;
}

int os9_F_SRtMem() {
    os9_mem_free(cpu.a[2], cpu.d[0]);
    forget(cpu.a[2], cpu.d[0]);
    return 0;
}
