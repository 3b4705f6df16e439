// Modules: programs from the disc, and named data that several programs share. A module stays in memory as long as
// somebody is linked to it.
#include <algorithm>

#include "runtime/machine/checksum.h"
#include "runtime/machine/disc.h"
#include "runtime/machine/os9_tables.h"
#include "runtime/machine/text.h"

// Keeps the directory kernel.modules, where an empty name marks a free entry, and counts the links
// to each module. Loading brings a file from the disc to a fixed address or into the pool and
// registers the modules found in it, while F$DatMod builds a new one in the pool. Both set the
// entry's allocation after os9_module_register, and os9_module_unlink later gives that memory
// back. The system calls find a module by name or address, and those that hand one out answer
// through give_module.
static os9_module_header &header_of(const os9_module_entry &module) {
    return record<os9_module_header>(module.address);
}

static std::string name_in(u32 module) {
    return os9_read_text(module + (record<os9_module_header>(module).name & 0xFFFFFF), 31);
}

// ---- the directory

os9_module_entry *os9_module_find(const std::string &name) {
    for (os9_module_entry &module : kernel.modules)
        if (module.name[0] && os9_same_name(module.name, name)) return &module;
    return nullptr;
}

// The subtraction is unsigned, so one comparison tests both ends. For a module at 0x1000 with size
// 0x100, address 0x0FFF gives 0xFFFFFFFF and 0x1100 gives 0x100, and neither is below the size.
os9_module_entry *os9_module_at(u32 address) {
    for (os9_module_entry &module : kernel.modules)
        if (module.name[0] && address - module.address < module.size) return &module;
    return nullptr;
}

u32 os9_module_end(u32 address) {
    const os9_module_entry *module = os9_module_at(address);
    return module ? module->address + module->size : 0;
}

// The entry starts with one link, the caller's, and an empty allocation. A caller that took pool
// memory must fill in the allocation afterwards, or os9_module_unlink has nothing to give back.
os9_module_entry &os9_module_register(const std::string &name, u32 address, u32 size) {
    const auto free = std::ranges::find_if(kernel.modules, [](auto &module) { return !module.name[0]; });
    if (free == std::end(kernel.modules)) log_fatal("module directory full");
    kernel.module_count = std::max(kernel.module_count, static_cast<i32>(free - kernel.modules) + 1);
    *free = {{}, address, size, 1, {}};
    os9_keep_name(free->name, name);
    return *free;
}

void os9_module_unlink(os9_module_entry &module) {
    if (--module.links > 0) return;
    log_message(1, "module '%s' at %06x removed", module.name, module.address);
    // The name goes first, so that the search below does not count this entry as a user of its own
    // memory.
    module.name[0] = 0;
    // The modules of one file share its memory.
    const os9_block allocation = module.allocation;
    const bool still_used = std::ranges::any_of(
        kernel.modules, [&](auto &other) { return other.name[0] && other.allocation.start == allocation.start; });
    if (!still_used) os9_mem_free(allocation.start, allocation.size);
}

// ---- files

// By these numbers the log of a player tells which edition of the disc he has. The last three bytes of a module are the
// CRC that its maker gave it. Returns the one of all its bytes, which tells a damaged module too.
static u32 log_edition(const os9_module_entry &module) {
    const u32 crc = crc_32(ram_at(module.address), module.size);
    log_message(1, "module '%s' has %u bytes, its own CRC is %06x, that of all bytes %08x", module.name, module.size,
                load(module.address + module.size - 4) & 0xFFFFFF, crc);
    return crc;
}

// Registers what a file holds from an address on, and returns the first module. A damaged module ends with its file.
static os9_module_entry *register_modules(u32 address, u32 size, os9_block allocation) {
    os9_module_entry *first = nullptr;
    for (u32 offset = 0; offset + 48 <= size;) {
        const u32 at = address + offset;
        const auto &header = record<os9_module_header>(at);
        const std::string name = name_in(at);
        if (header.sync != os9_module_sync || name.empty()) break;

        // A header that claims more than the file holds is cut to what is left, so that later
        // lookups and the CRC stay inside the loaded bytes.
        const u32 module_size = std::min<u32>(header.size, size - offset);
        os9_module_entry &module = os9_module_register(name, at, module_size);
        module.allocation = allocation;
        if (!first) first = &module;
        log_message(1, "loaded module '%s' at %06x size %x", module.name, at, module_size);
        log_edition(module);
        // A size of 0 would leave the offset where it is, and the same module would be registered
        // until the directory is full.
        if (!module_size) break;
        offset = (offset + module_size + 3) & ~3u;
    }
    return first;
}

// The caller gets one link on the returned module, whether it was in the directory or is new.
// Further modules of the same file start with a link of their own, so the shared memory stays
// until they are unlinked too.
os9_module_entry *os9_module_load(const std::string &file_name) {
    if (os9_module_entry *module = os9_module_find(file_name)) return module->links++, module;
    const disc_dir_entry *file = disc_lookup(file_name.c_str());
    if (!file) return nullptr;
    const std::vector<u8> image = disc_read_file(*file);
    const u32 size = static_cast<u32>(image.size());

    os9_block allocation{};
    u32 address = 0;
    // Address 0 first means that the file is not in this table and goes to the pool. Behind that
    // step it means failure: the pool has no room, or the file would run into it.
    for (const auto &fixed : fixed_module_table)
        if (equal_ignoring_case(fixed.name, file_name.c_str())) address = fixed.address;
    if (!address) address = allocation.start = os9_mem_alloc(size, &allocation.size);
    else if (size > os9_pool_start - address) address = 0; // no module of the game is that large
    if (!address) return nullptr;

    store_bytes(address, image.data(), size);
    os9_module_entry *first = register_modules(address, size, allocation);
    // With no entry made, no later unlink could give the block back.
    if (!first) os9_mem_free(allocation.start, allocation.size);
    return first;
}

bool os9_load_main(const u8 *image, u32 size) {
    size = std::min(size, os9_pool_start - launcher_address);
    store_bytes(launcher_address, image, size);
    const auto &header = record<os9_module_header>(launcher_address);
    const std::string name = name_in(launcher_address);
    if (name.empty()) return false;
    // This must come before os9_create_process, which asks os9_module_end how far the module
    // reaches and would get 0 for one that is not registered.
    const auto &module = os9_module_register(name, launcher_address, std::min<u32>(header.size, size));
    const u32 data = os9_create_process(launcher_address, 1, 0, 0, 0, 3);
    expected_a5 = 0;
    log_message(1, "main module '%s' at %06x, data %06x, a5=%06x, entry %06x", name.c_str(), launcher_address, data,
                expected_a5, cpu.pc);
    os9_launcher_crc = log_edition(module);
    return true;
}

// ---- system calls

static int give_module(const os9_module_entry &module) {
    const os9_module_header &header = header_of(module);
    cpu.d[0] = header.type_language;
    cpu.d[1] = header.attributes_revision;
    cpu.a[1] = module.address + header.entry;
    cpu.a[2] = module.address;
    return 0;
}

int os9_F_Link() {
    const std::string name = os9_read_text(cpu.a[0], 63);
    os9_module_entry *module = os9_module_find(name);
    if (!module) {
        log_message(1, "F$Link '%s' failed", name.c_str());
        return os9_module_not_found;
    }
    module->links++;
    log_message(1, "F$Link '%s' -> %06x", name.c_str(), module->address);
    return give_module(*module);
}

int os9_F_Load() {
    const std::string path = os9_read_text(cpu.a[0], 63);
    // From /cd/CMDS/play this takes play. Without a slash rfind gives npos, and adding 1 wraps to
    // 0, so the whole text is the name. The link is already counted by os9_module_load.
    os9_module_entry *module = os9_module_load(path.substr(path.rfind('/') + 1));
    if (!module) {
        log_message(1, "F$Load '%s' failed", path.c_str());
        return os9_path_not_found;
    }
    log_message(1, "F$Load '%s' -> %06x", path.c_str(), module->address);
    return give_module(*module);
}

int os9_F_UnLink() {
    os9_module_entry *module = os9_module_at(cpu.a[2]);
    if (!module) return os9_module_not_found;
    os9_module_unlink(*module);
    return 0;
}

int os9_F_UnLoad() {
    os9_module_entry *module = os9_module_find(os9_read_name(cpu.a[0], 63));
    if (!module) return os9_module_not_found;
    os9_module_unlink(*module);
    return 0;
}

int os9_F_DatMod() {
    constexpr u32 header_size = 52;
    constexpr u16 type_of_data = 4 << 8;
    const std::string name = os9_read_name(cpu.a[0], 31);
    if (os9_module_find(name)) return os9_module_exists;

    // The data, the name and its NUL, and at least four bytes more.
    const u64 name_offset = header_size + (u64{cpu.d[0]} + 3) / 4 * 4;
    // For 10 bytes of data and the name abc, the name is at 52 + 12 = 64 and ends with its NUL at
    // 68, and the size is 75 rounded down to 72.
    const u64 size = (name_offset + name.size() + 1 + 7) / 4 * 4;
    os9_block allocation;
    // The sum is made in 64 bits because a huge D0 would wrap to a small size. Cut to 0xFFFFFFFF,
    // it is rounded up beyond what a free block can have, and the call fails.
    allocation.start = os9_mem_alloc(static_cast<u32>(std::min<u64>(size, 0xFFFFFFFF)), &allocation.size);
    if (!allocation.start) return os9_out_of_memory;

    auto &header = record<os9_module_header>(allocation.start);
    header.sync = os9_module_sync;
    header.system_revision = 1;
    header.size = static_cast<u32>(size);
    header.name = static_cast<u32>(name_offset);
    header.permissions = cpu.d[2] & 0x7FFF;
    header.type_language = type_of_data;
    header.attributes_revision = cpu.d[1] & 0xFFFF;
    header.entry = header_size;
    store_bytes(allocation.start + header.name, name.c_str(), static_cast<u32>(name.size()) + 1);

    os9_module_entry &module = os9_module_register(name, allocation.start, header.size);
    module.allocation = allocation;
    log_message(1, "F$DatMod '%s' size %x -> %06x", name.c_str(), cpu.d[0], module.address);
    cpu.a[0] += static_cast<u32>(name.size());
    return give_module(module);
}
