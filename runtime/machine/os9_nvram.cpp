// The player's saves: every file of /nvr is one in the data folder. It is opened anew for each access. So a path is no
// more than a name and a position, and nothing is left unwritten when a call returns.
#include <algorithm>
#include <cstring>

#include "runtime/machine/os9_tables.h"

constexpr u32 nvram_size = 8192, overhead_per_file = 64;

// What the console says of its devices. The guest's programs read it to find them.
static constexpr char configuration[] = "0::RV=\"1.1\":\r"
                                        "1:/cd:SP#27:\r"
                                        "2:/ap:AD#27:\r"
                                        "3:/vid:PL#2:LI=\"525\":TV:\r"
                                        "4:/nvr:SZ#8:\r"
                                        "5:/ptr:CL=\"d\":\r"
                                        "6:CDDRIVE:SK#3:\r"
                                        "8:MONITOR:LI=\"525\":\r";
constexpr const char *configuration_file = "nvr_csd";

void os9_nvram_init() {
    std::FILE *file = host_open_file(saves_dir + "/" + configuration_file, "wb");
    if (!file) return;
    std::fputs(configuration, file);
    std::fclose(file);
}

// The host file for a name like /nvr/save. Empty when the name is none that every host keeps inside the folder and
// apart from all other names: Windows drops a dot at the end, and has short names with a ~ for long ones.
static std::string host_file(const std::string &guest_name) {
    std::string name = lower_case(guest_name);
    if (!name.starts_with("/nvr")) return {};
    name.erase(0, name.starts_with("/nvr/") ? 5 : 4);
    const bool plain =
        std::ranges::all_of(name, [](char c) { return c > ' ' && c < 127 && !std::strchr("/\\:*?\"<>|~", c); });
    if (!plain || name.empty() || name.ends_with('.') || name.find("..") != name.npos) return {};
    return saves_dir + "/nvr_" + name;
}

// ---- open files
//
// Copies of a path made by I$Dup have its slot, and their positions move together. Files open for writing have odd
// slots.

static bool same_file(const os9_path &file, const os9_path &other) {
    return other.device == os9_nvram && other.position >= 0 && other.slot == file.slot;
}

int os9_nvram_open(os9_path &path, bool write, bool create) {
    const std::string name = host_file(path.name);
    std::FILE *file = name.empty() ? nullptr : host_open_file(name, create ? "w+b" : write ? "r+b" : "rb");
    if (!file) return os9_path_not_found;
    std::fclose(file);

    path.slot = write || create;
    while (std::ranges::any_of(kernel.paths, [&](auto &other) { return same_file(path, other); })) path.slot += 2;
    path.position = 0;
    return 0;
}

void os9_nvram_seek(os9_path &path, u32 position) {
    if (path.position < 0 || static_cast<i32>(position) < 0) return;
    for (os9_path &other : kernel.paths)
        if (same_file(path, other)) other.position = static_cast<i32>(position);
}

int os9_nvram_read(os9_path &path, u32 address, u32 count, bool line) {
    std::FILE *file = path.position >= 0 ? host_open_file(host_file(path.name), "rb") : nullptr;
    if (!file) return os9_end_of_file;
    std::string bytes(std::min(count, guest_ram_size), 0);
    bytes.resize(std::fseek(file, path.position, SEEK_SET) ? 0 : std::fread(bytes.data(), 1, bytes.size(), file));
    std::fclose(file);
    if (bytes.empty() && count) return os9_end_of_file;

    if (const std::size_t end = bytes.find('\r'); line && end != bytes.npos) bytes.resize(end + 1);
    cpu.d[1] = static_cast<u32>(bytes.size());
    store_bytes(address, bytes.data(), cpu.d[1]);
    os9_nvram_seek(path, path.position + cpu.d[1]);
    return 0;
}

int os9_nvram_write(os9_path &path, std::string_view bytes) {
    std::FILE *file = path.slot & 1 ? host_open_file(host_file(path.name), "r+b") : nullptr;
    if (!file) return os9_write_failed;
    bool written = std::fseek(file, path.position, SEEK_SET) == 0 &&
                   std::fwrite(bytes.data(), 1, bytes.size(), file) == bytes.size() && host_flush_to_disk(file);
    written &= std::fclose(file) == 0;
    if (!written) return os9_write_failed;
    os9_nvram_seek(path, path.position + static_cast<u32>(bytes.size()));
    return 0;
}

int os9_nvram_delete(const std::string &name) {
    const std::string file = host_file(name);
    if (file.empty()) return os9_path_not_found;
    return host_remove_file(file) ? 0 : os9_write_failed;
}

// ---- status

static u32 free_bytes() {
    i64 used = 0;
    for (const std::string &name : host_list_files(saves_dir))
        if (lower_case(name).starts_with("nvr_") && !equal_ignoring_case(name.c_str(), configuration_file))
            used += host_file_size(saves_dir + "/" + name) + overhead_per_file;
    return static_cast<u32>(std::max<i64>(nvram_size - used, 0));
}

int os9_nvram_getstat(const os9_path &path, u32 code) {
    const i64 size = path.position >= 0 ? host_file_size(host_file(path.name)) : -1;
    switch (size >= 0 || code == SS_Free ? code : ~0u) {
    case SS_Free: cpu.d[2] = free_bytes(); return 0;
    case SS_Size: cpu.d[2] = static_cast<u32>(size); return 0;
    case SS_Pos: cpu.d[2] = path.position; return 0;
    case SS_EOF: return path.position >= size ? os9_end_of_file : 0;
    }
    log_message(1, "GetStt %x on nvr path", code);
    return os9_unknown_service;
}
