// Paths: the small numbers by which programs know their open files and devices.
#include <algorithm>
#include <utility>

#include "runtime/machine/devices.h"
#include "runtime/machine/host.h"
#include "runtime/machine/os9_tables.h"
#include "runtime/machine/text.h"

// Turns the guest's I$ calls into calls of the code behind each device. Opening picks the device
// by the start of the name and fills an entry of kernel.paths, whose index is the number that
// later calls bring in D0. An entry without a device is free. Later calls get their entry through
// path_in_d0 and branch on its device. Copies made by I$Dup share a slot, so a disc file is
// released only with the last of them. While runahead_shadow is set, calls that would change a
// save go to os9_wait_retry instead.
static os9_path *path_in_d0() {
    const u32 number = cpu.d[0] & 0xFFFF;
    return number < std::size(kernel.paths) && kernel.paths[number].device ? &kernel.paths[number] : nullptr;
}

static os9_path *free_path() {
    const auto path =
        std::find_if(kernel.paths + os9_console_paths, std::end(kernel.paths), [](auto &p) { return !p.device; });
    return path == std::end(kernel.paths) ? nullptr : path;
}

static u32 number_of(const os9_path &path) { return static_cast<u32>(&path - kernel.paths); }

// ---- opening and closing

// The first prefix that fits decides.
static constexpr struct {
    // The order matters where one prefix starts another: /cdikeys must stand before /cd, or the
    // pointer would be opened as a disc file.
    std::string_view prefix;
    os9_device_type device;
} devices[] = {
    {"/nvr",     os9_nvram      },
    {"/vid",     os9_video      },
    {"/dev/vid", os9_video      },
    {"/ptr",     os9_pointer    },
    {"/cdikeys", os9_pointer    },
    {"/pt",      os9_pointer    },
    {"/ap",      os9_audio      },
    {"/audio",   os9_audio      },
    {"/adpcm",   os9_audio      },
    {"/nil",     os9_null_device},
    {"/term",    os9_null_device},
    {"/t1",      os9_null_device},
    {"/kb",      os9_keyboard   },
    {"/cd",      os9_disc_file  },
};

static int open_disc_file(os9_path &path, const std::string &name) {
    path.device = os9_disc_file;
    path.slot = cdfm_open(name.c_str());
    return path.slot < 0 ? os9_path_not_found : 0;
}

// Fills only the path it is given, not the table. A name without a leading slash is a disc file.
// From /cd/play the prefix goes first and then the slash, which leaves play, while /cd alone
// becomes an audio path.
static int os9_open_path(os9_path &path, const std::string &name, bool write, bool create) {
    std::string file = lower_case(name);
    if (!file.starts_with('/')) return open_disc_file(path, file);

    const auto device = std::ranges::find_if(devices, [&](auto &d) { return file.starts_with(d.prefix); });
    if (device == std::end(devices)) {
        log_message(1, "I$Open of unknown device '%s'", name.c_str());
        return os9_path_not_found;
    }
    path.device = device->device;
    file.erase(0, device->prefix.size());
    const bool no_file = file.empty() || file == "/";
    if (path.device == os9_nvram && !no_file) return os9_nvram_open(path, write, create);
    if (path.device == os9_disc_file && no_file) path.device = os9_audio; // the drive itself: it only plays
    else if (path.device == os9_disc_file) return open_disc_file(path, file.substr(file.starts_with('/')));
    return 0;
}

static int open(bool create) {
    constexpr u32 write_mode = 2;
    const std::string name = os9_read_text(cpu.a[0], sizeof os9_path::name - 1);
    // This comes before the open because creating a save empties its content at once.
    if (create && runahead_shadow && lower_case(name).starts_with("/nvr")) return os9_wait_retry();

    os9_path opened{};
    opened.pid = os9_current_pid();
    // The name must be in place before os9_open_path, since os9_nvram_open finds its file by it,
    // and so do later reads, writes and the close.
    name.copy(opened.name, sizeof opened.name - 1);
    os9_path *const path = free_path();
    const int error = path ? os9_open_path(opened, name, cpu.d[0] & write_mode, create) : os9_path_table_full;
    // The number is worked out only when there is no error, because path is null when the table is
    // full.
    log_message(1, "I$%s '%s' mode %x -> %d", create ? "Create" : "Open", name.c_str(), cpu.d[0] & 0xFF,
                error ? -error : static_cast<int>(number_of(*path)));
    if (error) return error;

    *path = opened;
    cpu.d[0] = number_of(*path);
    os9_skip_text(cpu.a[0]);
    return 0;
}

int os9_I_Create() { return open(true); }
int os9_I_Open() { return open(false); }

int os9_I_Dup() {
    const os9_path *source = path_in_d0();
    if (!source) return os9_bad_path;
    os9_path *copy = free_path();
    if (!copy) return os9_path_table_full;
    *copy = *source;
    // The copy belongs to the process that asked for it, so it is closed when that one ends, even
    // if another opened the source.
    copy->pid = os9_current_pid();
    cpu.d[0] = number_of(*copy);
    return 0;
}

int os9_close_path(os9_path &path) {
    if (number_of(path) < os9_console_paths) return 0;
    // The entry is emptied before the others are searched. Otherwise this path would find itself
    // as one that still uses the file, so a save would not reach the disk and a disc file would
    // stay open.
    const os9_path closed = std::exchange(path, {});
    if (closed.device == os9_nvram) return os9_nvram_close(closed);
    if (closed.device != os9_disc_file) return 0;
    const auto shares_file = [&](auto &other) { return other.device == os9_disc_file && other.slot == closed.slot; };
    if (std::ranges::none_of(kernel.paths, shares_file)) cdfm_close(closed.slot);
    return 0;
}

void os9_close_paths_of(i32 pid) {
    for (os9_path &path : kernel.paths)
        if (path.pid == pid) os9_close_path(path);
}

int os9_I_Close() {
    os9_path *path = path_in_d0();
    return path ? os9_close_path(*path) : os9_bad_path;
}

int os9_I_Delete() {
    const std::string name = os9_read_text(cpu.a[0], sizeof os9_path::name - 1);
    const bool in_nvram = lower_case(name).starts_with("/nvr/");
    if (in_nvram && runahead_shadow) return os9_wait_retry();
    log_message(1, "I$Delete '%s'", name.c_str());
    return in_nvram ? os9_nvram_delete(name) : os9_path_not_found;
}

// ---- reading and writing

// Only a number that no path can have is refused.
int os9_I_Seek() {
    if ((cpu.d[0] & 0xFFFF) >= std::size(kernel.paths)) return os9_bad_path;
    os9_path *path = path_in_d0();
    // The position belongs to the slot, so copies of the path move with it.
    if (path && path->device == os9_disc_file) cdfm_set_pos(path->slot, cpu.d[1]);
    if (path && path->device == os9_nvram) os9_nvram_seek(*path, cpu.d[1]);
    return 0;
}

static int read(bool line) {
    os9_path *path = path_in_d0();
    if (!path) return os9_bad_path;
    if (path->device == os9_nvram) return os9_nvram_read(*path, cpu.a[0], cpu.d[1], line);
    if (path->device != os9_disc_file) return os9_end_of_file;
    u32 bytes_read = 0;
    const int error = cdfm_read(path->slot, cpu.a[0], cpu.d[1], bytes_read);
    // After an error D1 keeps the count that was asked for.
    if (!error) cpu.d[1] = bytes_read;
    return error;
}

int os9_I_Read() { return read(false); }
int os9_I_ReadLn() { return read(true); }

static int write(bool line) {
    constexpr u32 longest_console_line = 511;
    os9_path *path = path_in_d0();
    if (!path) return os9_bad_path;
    const bool to_file = path->device == os9_nvram && path->position >= 0;
    if (!to_file && path->device != os9_console) return 0; // and the guest believes that all was written
    // Console output has no such wait, as it changes no file.
    if (to_file && runahead_shadow) return os9_wait_retry();

    // The limit keeps a huge D1 from asking for a buffer larger than the guest's whole memory. On
    // the console, 600 bytes become 511, and D1 then reports 511.
    std::string bytes(std::min(cpu.d[1], to_file ? guest_ram_size : longest_console_line), 0);
    load_bytes(bytes.data(), cpu.a[0], static_cast<u32>(bytes.size()));
    // A line ends with its first carriage return, which is written too: of the five bytes ab,
    // return, cd, three remain.
    if (const std::size_t end = bytes.find('\r'); line && end != bytes.npos) bytes.resize(end + 1);
    if (to_file) {
        if (const int error = os9_nvram_write(*path, bytes)) return error;
    } else {
        std::ranges::replace(bytes, '\r', '\n');
        log_message(1, "[console] %s", bytes.c_str());
    }
    cpu.d[1] = static_cast<u32>(bytes.size());
    return 0;
}

int os9_I_Write() { return write(false); }
int os9_I_WritLn() { return write(true); }

// ---- status

static int disc_file_getstat(int slot, u32 code) {
    switch (code) {
    case SS_Size: cpu.d[2] = cdfm_file_size(slot); return 0;
    case SS_Pos: cpu.d[2] = cdfm_get_pos(slot); return 0;
    case SS_EOF:
        // An empty file is at its end from the start, as 0 >= 0.
        if (cdfm_get_pos(slot) >= cdfm_file_size(slot)) return os9_end_of_file;
        cpu.d[1] = 0;
        return 0;
    default: return cdfm_getstat(code);
    }
}

int os9_I_GetStt() {
    const os9_path *path = path_in_d0();
    const u32 code = cpu.d[1] & 0xFFFF;
    if (!path) return os9_bad_path;
    switch (path->device) {
    case os9_disc_file: return disc_file_getstat(path->slot, code);
    case os9_video: return video_getstat(code);
    case os9_pointer: return ptr_getstat(code);
    case os9_audio: return audio_getstat(code);
    default: break;
    }
    // Video, pointer, audio and disc paths have answered this code themselves above. The rest get
    // 128 zero bytes at A0, and this must come before the test for nvram, whose own function would
    // refuse the code.
    if (code == SS_Opt) {
        constexpr u8 no_options[128] = {};
        store_bytes(cpu.a[0], no_options, sizeof no_options);
        return 0;
    }
    if (path->device == os9_nvram) return os9_nvram_getstat(*path, code);
    // Console, keyboard and null paths end up here. They are never ready, which agrees with read,
    // where they give end of file.
    return code == SS_Ready ? os9_not_ready : os9_unknown_service;
}

int os9_I_SetStt() {
    const os9_path *path = path_in_d0();
    const u32 code = cpu.d[1] & 0xFFFF;
    if (!path) return os9_bad_path;
    switch (path->device) {
    case os9_video: return video_setstat(code);
    case os9_pointer: return ptr_setstat(code);
    case os9_nvram:
        // Each code counts as done on a save, though nothing is changed, and the unexpected ones
        // are logged.
        if (code != SS_Opt && code != SS_Size) log_message(1, "SetStt %x on nvr path", code);
        return 0;
    case os9_disc_file:
    case os9_audio: break;
    default: return 0;
    }
    // Only disc and audio paths get this far, since the other devices have returned from the
    // switch.
    const int error = path->device == os9_audio ? audio_setstat(code) : cdfm_setstat(path->slot, code);
    if (!error) os9_deliver_signal(); // a play that starts or stops may have sent one already
    return error;
}
