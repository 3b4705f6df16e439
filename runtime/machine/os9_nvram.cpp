// The player's saves: every file of /nvr is one in the data folder. What a program writes is kept in memory until it
// closes the file. Only then the whole new file takes the old one's place on the disk, in one step. So whenever this
// program ends, and wherever the disk is full, the old file is there or the new one, and a path is no more than a name and
// a position.
#include <algorithm>
#include <cstring>
#include <map>

#include "runtime/machine/files.h"
#include "runtime/machine/host.h"
#include "runtime/machine/os9_tables.h"
#include "runtime/machine/save_stream.h"
#include "runtime/machine/text.h"

constexpr u32 nvram_size = 8192, overhead_per_file = 64;

// What the console says of its devices. The guest's programs read it to find them, and cannot start without it. So it is
// there even where no file can be written.
static constexpr char configuration[] = "0::RV=\"1.1\":\r"
                                        "1:/cd:SP#27:\r"
                                        "2:/ap:AD#27:\r"
                                        "3:/vid:PL#2:LI=\"525\":TV:\r"
                                        "4:/nvr:SZ#8:\r"
                                        "5:/ptr:CL=\"d\":\r"
                                        "6:CDDRIVE:SK#3:\r"
                                        "8:MONITOR:LI=\"525\":\r";
constexpr const char *configuration_name = "csd";

// The file's name for one like /nvr/Save, in small letters. Empty when it is none that every host keeps inside the folder
// and apart from all other names: Windows drops a dot at the end, and has short names with a ~ for long ones.
static std::string file_name(const std::string &guest_name) {
    std::string name = lower_case(guest_name);
    if (!name.starts_with("/nvr")) return {};
    name.erase(0, name.starts_with("/nvr/") ? 5 : 4);
    const bool plain =
        std::ranges::all_of(name, [](char c) { return c > ' ' && c < 127 && !std::strchr("/\\:*?\"<>|~", c); });
    if (!plain || name.empty() || name.ends_with('.') || name.find("..") != name.npos) return {};
    return name;
}

static std::string host_file(const std::string &name) { return saves_dir + "/nvr_" + name; }

void os9_nvram_init() { host_write_file(host_file(configuration_name), configuration); }

// ---- open files
//
// Copies of a path made by I$Dup have its slot, and their positions move together. Files open for writing have odd
// slots.

static bool same_file(const os9_path &file, const os9_path &other) {
    return other.device == os9_nvram && other.position >= 0 && other.slot == file.slot;
}

static auto changed_file(const std::string &name) {
    return std::ranges::find(kernel.changed_files, name, &os9_changed_file::name);
}

// As the guest has it, on the disk or not yet.
static std::optional<std::string> content_of(const std::string &name) {
    const auto changed = changed_file(name);
    if (changed != kernel.changed_files.end()) return changed->content;
    const std::optional<std::string> content = host_read_file(host_file(name), guest_ram_size);
    return !content && name == configuration_name ? configuration : content;
}

static void change_file(const std::string &name, std::string content) {
    const auto changed = changed_file(name);
    if (changed != kernel.changed_files.end()) changed->content = std::move(content);
    else kernel.changed_files.push_back({name, std::move(content)});
}

int os9_nvram_open(os9_path &path, bool write, bool create) {
    const std::string name = file_name(path.name);
    if (name.empty() || (!create && !content_of(name))) return os9_path_not_found;
    if (create) change_file(name, {});

    path.slot = write || create;
    while (std::ranges::any_of(kernel.paths, [&](auto &other) { return same_file(path, other); })) path.slot += 2;
    path.position = 0;
    return 0;
}

// The last path that can write a file brings it to the disk. While the machine runs ahead, this has not happened yet.
int os9_nvram_close(const os9_path &closed) {
    const std::string name = file_name(closed.name);
    const auto changed = changed_file(name);
    const bool still_written = std::ranges::any_of(kernel.paths, [&](auto &other) {
        return other.device == os9_nvram && other.position >= 0 && other.slot & 1 && file_name(other.name) == name;
    });
    if (changed == kernel.changed_files.end() || still_written || runahead_shadow) return 0;
    const bool written = host_write_file(host_file(name), changed->content);
    kernel.changed_files.erase(changed);
    return written ? 0 : os9_write_failed;
}

void os9_nvram_seek(os9_path &path, u32 position) {
    if (path.position < 0 || static_cast<i32>(position) < 0) return;
    for (os9_path &other : kernel.paths)
        if (same_file(path, other)) other.position = static_cast<i32>(position);
}

int os9_nvram_read(os9_path &path, u32 address, u32 count, bool line) {
    const std::string content = path.position >= 0 ? content_of(file_name(path.name)).value_or("") : "";
    std::string bytes = content.substr(std::min<std::size_t>(path.position, content.size()), count);
    if (bytes.empty() && count) return os9_end_of_file;

    if (const std::size_t end = bytes.find('\r'); line && end != bytes.npos) bytes.resize(end + 1);
    cpu.d[1] = static_cast<u32>(bytes.size());
    store_bytes(address, bytes.data(), cpu.d[1]);
    os9_nvram_seek(path, path.position + cpu.d[1]);
    return 0;
}

int os9_nvram_write(os9_path &path, std::string_view bytes) {
    const std::string name = file_name(path.name);
    std::optional<std::string> content = content_of(name);
    const u64 end = u64{static_cast<u32>(path.position)} + bytes.size();
    if (!(path.slot & 1) || !content || end > guest_ram_size) return os9_write_failed;
    content->resize(std::max<u64>(content->size(), end));
    content->replace(path.position, bytes.size(), bytes);
    change_file(name, std::move(*content));
    os9_nvram_seek(path, static_cast<u32>(end));
    return 0;
}

int os9_nvram_delete(const std::string &guest_name) {
    const std::string name = file_name(guest_name);
    if (name.empty()) return os9_path_not_found;
    std::erase_if(kernel.changed_files, [&](auto &changed) { return changed.name == name; });
    return host_remove_file(host_file(name)) ? 0 : os9_write_failed;
}

void os9_nvram_state_io(save_stream &stream) {
    u32 count = static_cast<u32>(kernel.changed_files.size());
    save_stream_item(stream, count);
    kernel.changed_files.resize(std::min<u32>(count, std::size(kernel.paths)));
    for (os9_changed_file &changed : kernel.changed_files) {
        save_stream_blob(stream, changed.name);
        save_stream_blob(stream, changed.content);
        if (file_name("/nvr/" + changed.name) != changed.name) stream.error = save_damaged;
    }
}

// ---- status

static u32 free_bytes() {
    std::map<std::string, i64> sizes;
    for (const std::string &name : host_list_files(saves_dir))
        if (lower_case(name).starts_with("nvr_") && !name.ends_with(unfinished_file))
            sizes[lower_case(name)] = host_file_size(saves_dir + "/" + name);
    for (const os9_changed_file &changed : kernel.changed_files) sizes["nvr_" + changed.name] = changed.content.size();
    sizes.erase(std::string("nvr_") + configuration_name);
    i64 used = 0;
    for (const auto &[name, size] : sizes) used += size + overhead_per_file;
    return static_cast<u32>(std::max<i64>(nvram_size - used, 0));
}

int os9_nvram_getstat(const os9_path &path, u32 code) {
    const auto content = path.position >= 0 ? content_of(file_name(path.name)) : std::nullopt;
    switch (content || code == SS_Free ? code : ~0u) {
    case SS_Free: cpu.d[2] = free_bytes(); return 0;
    case SS_Size: cpu.d[2] = static_cast<u32>(content->size()); return 0;
    case SS_Pos: cpu.d[2] = path.position; return 0;
    case SS_EOF: return static_cast<u32>(path.position) >= content->size() ? os9_end_of_file : 0;
    }
    log_message(1, "GetStt %x on nvr path", code);
    return os9_unknown_service;
}
