/*
 * Finds the host function for a guest address and runs the guest with it. A table indexed by
 * address answers lookups, while an ordered map of the same addresses serves questions about
 * neighbours: where the next entry lies and which function an address belongs to. Entries go into
 * both through disp_enter_inside and leave both through disp_replace. In each turn cpu.pc goes to
 * a translated function or to the interpreter, and the address that comes back becomes the next
 * cpu.pc.
 */
#include "runtime/machine/dispatch.h"

#include <algorithm>
#include <cstdio>
#include <map>
#include <string>
#include <utility>

#include "runtime/machine/interpreter.h"
#include "runtime/machine/log.h"
#include "runtime/machine/os9.h"

static translated_fn *dispatch_table[translated_end - translated_start];

// The same addresses in their order, with what is known of the functions that start there.
struct entry_record {
    std::string function;
    u32 frame_size;
};
static std::map<u32, entry_record> &entries() {
    static std::map<u32, entry_record> all; // functions are entered before the statics of this file are
    return all;
}

static std::string name_of(u32 address) {
    const char *module = "cdi_launcher";
    u32 start = launcher_address;
    // The last module that starts at or below the address wins, so the table has to be in
    // ascending order for this to be the nearest one.
    for (const fixed_module &other : fixed_module_table)
        if (address >= other.address) module = other.name, start = other.address;
    char offset[12];
    std::snprintf(offset, sizeof offset, "+%x", address - start);
    return module + std::string(offset);
}

void disp_enter_inside(u32 address, translated_fn *function) {
    if (!in_translated_range(address)) log_fatal("%06x cannot be an entry point", address);
    translated_fn *&entry = dispatch_table[address - translated_start];
    if (entry && entry != function) log_fatal("two functions are entered at %06x", address);
    entry = function;
    // Creates an empty record or leaves the one that is there. Without a name, disp_symbol_for
    // steps past it to the function before.
    entries()[address];
}

void disp_enter(u32 address, translated_fn *function, u32 frame_size) {
    disp_enter_inside(address, function);
    entries()[address] = {name_of(address), frame_size};
}

translated_fn *disp_replace(u32 address, translated_fn *function) {
    // Emptied first, because disp_enter_inside refuses an address that still has another function.
    translated_fn *const before = std::exchange(dispatch_table[address - translated_start], nullptr);
    if (function) disp_enter_inside(address, function);
    else entries().erase(address);
    return before;
}

translated_fn *disp_lookup(u32 address) {
    return in_translated_range(address) && !interp_mode ? dispatch_table[address - translated_start] : nullptr;
}

u32 disp_checksum() {
    u32 sum = 0;
    // The map gives the addresses in ascending order, so the sum does not depend on the order in
    // which they were entered.
    for (const auto &[address, entry] : entries())
        for (const u32 value : {address, entry.frame_size}) sum = (sum ^ value) * 0x01000193;
    return sum;
}

u32 disp_interpreted_end(u32 address) {
    const u32 end_of_memory = address | (guest_ram_size - 1); // where it begins again
    if (interp_mode || address >= translated_end) return end_of_memory;
    if (address < translated_start) return translated_start;
    if (address & 1) return 0;
    // Strictly behind the address: an entry at the address itself would otherwise give a stretch
    // of length zero.
    const auto next = entries().upper_bound(address);
    return std::min(os9_module_end(address), next == entries().end() ? translated_end : next->first);
}

bool disp_turn() {
    translated_fn *const function = disp_lookup(cpu.pc);
    if (!function && log_level >= 2 && in_translated_range(cpu.pc))
        log_message(2, "%s is interpreted", name_of(cpu.pc).c_str());
    cpu.pc = function ? function(cpu.pc) : interp_run(cpu.pc);
    return std::exchange(cpu.cpu_yield_flag, 0);
}

void disp_run_loop(const bool &stop_flag) {
    while (!stop_flag)
        if (disp_turn()) os9_service();
}

const char *disp_symbol_for(u32 address) {
    for (auto next = entries().upper_bound(address); next != entries().begin();)
        if (const std::string &name = (--next)->second.function; !name.empty()) return name.c_str();
    return "?";
}

void disp_bad_entry(u32 at, u32 function) {
    log_fatal("bad entry %06x into function %06x (%s)", at, function, disp_symbol_for(function));
}
