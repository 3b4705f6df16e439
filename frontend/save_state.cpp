#include "frontend/save_state.h"

#include <algorithm>
#include <ctime>

#include "runtime/drivers/audio.h"
#include "runtime/drivers/cdfm.h"
#include "runtime/drivers/video.h"
#include "runtime/machine/checksum.h"
#include "runtime/machine/disc.h"
#include "runtime/machine/dispatch.h"
#include "runtime/machine/files.h"
#include "runtime/machine/log.h"
#include "runtime/machine/os9.h"

constexpr u32 state_magic = 0x56585354, state_version = 1; // "VXST"
constexpr u32 longest_state = 64 << 20, longest_file = longest_state + 100;

// ---- the machine

// A state from a file brings the memory that was in use, and leaves what lies above. So there can be remains of what ran
// before, which a snapshot holds too: putting one back undoes everything.
static u32 touched_memory; // above it there are only zeros

static void memory_io(save_stream &stream) {
    if (!stream.in_memory) return save_stream_bytes(stream, guest_ram, os9_high_water);
    u32 size = touched_memory;
    save_stream_item(stream, size);
    save_stream_bytes(stream, guest_ram, size);
    if (touched_memory > size) std::memset(guest_ram + size, 0, touched_memory - size);
    touched_memory = size;
}

static void machine_io(save_stream &stream) {
    save_stream_item(stream, cpu);
    save_stream_item(stream, expected_a5);

    touched_memory = std::max(touched_memory, os9_high_water);
    u32 memory_size = os9_high_water;
    save_stream_item(stream, memory_size);
    const bool sound_size = memory_size >= os9_pool_start && memory_size <= guest_ram_size;
    constexpr i64 ten_years = 3650 * 86400 * guest_clock_rate; // a later clock could overflow in sums
    const bool sound_clock = cpu.guest_clock >= 0 && cpu.guest_clock < ten_years;
    if (!sound_size || !sound_clock) {
        stream.error = save_damaged;
        return;
    }
    os9_high_water = memory_size;
    memory_io(stream);

    os9_state_io(stream);
    cdfm_state_io(stream);
    audio_state_io(stream);
    video_state_io(stream);
}

int save_snapshot_mem(save_stream &stream) {
    if (!os9_have_process()) return -1;
    stream.reading = false;
    stream.data.clear();
    stream.in_memory = true;
    stream.shared.clear();
    stream.error = save_ok;
    machine_io(stream);
    return stream.error ? -1 : 0;
}

int save_restore_mem(save_stream &stream) {
    stream.reading = true;
    stream.position = 0;
    stream.error = save_ok;
    machine_io(stream);
    return stream.error;
}

// ---- the state in a file

// What a state can go on with: the same disc, and functions of ours that wait at the same places, for it holds their
// addresses. Without translated functions it holds none.
static u32 save_game_crc() { return (os9_launcher_crc ^ disc_identity() ^ (interp_mode ? 0 : disp_checksum())) | 1; }

// A state that does not belong here is refused before the machine is touched.
static void save_state_io(save_stream &stream) {
    for (const u32 expected : {state_magic, state_version, save_game_crc()}) {
        u32 found = expected;
        save_stream_item(stream, found);
        if (found != expected) {
            stream.error = save_of_another_version;
            return;
        }
    }
    machine_io(stream);
    u32 end = state_magic;
    save_stream_item(stream, end);
    if (end != state_magic) stream.error = save_damaged;
}

// The file holds the state's length and then chunks: a kind, a length, and for literal chunks as many bytes. At the end
// stands the CRC of all that, for nothing in the file may have changed.
enum chunk_kind : u8 { zero_chunk, literal_chunk };
constexpr int shortest_zero_run = 8;          // a shorter one stays in the literal chunk
constexpr u32 crc_of_whole_file = 0x2144DF1C; // of whatever has its own CRC at the end

static std::string pack(const std::vector<u8> &state) {
    std::string file;
    const auto put_number = [&](u64 number) { file.append(reinterpret_cast<const char *>(&number), sizeof(u32)); };
    const auto end = state.end();
    put_number(state.size());
    for (auto at = state.begin(); at != end;) {
        const auto zeros = std::search_n(at, end, shortest_zero_run, 0);
        if (zeros != at) {
            file += literal_chunk;
            put_number(zeros - at);
            file.append(at, zeros);
        }
        at = std::find_if(zeros, end, [](u8 byte) { return byte != 0; });
        if (at != zeros) {
            file += zero_chunk;
            put_number(at - zeros);
        }
    }
    put_number(crc_32(file.data(), file.size()));
    return file;
}

static bool unpack(std::string_view file, std::vector<u8> &state) {
    const auto take = [&](void *to, std::size_t size) {
        if (size > file.size()) return false;
        file.copy(static_cast<char *>(to), size);
        file.remove_prefix(size);
        return true;
    };
    u32 length, size;
    if (crc_32(file.data(), file.size()) != crc_of_whole_file) return false;
    if (!take(&length, sizeof length) || length > longest_state) return false;
    state.resize(length);
    for (u32 at = 0; at < length; at += size) {
        u8 kind;
        if (!take(&kind, sizeof kind) || !take(&size, sizeof size) || size > length - at) return false;
        if (kind == literal_chunk && !take(&state[at], size)) return false;
    }
    return true;
}

// ---- the player's slots

static std::string slot_path(int slot) {
    char name[32];
    std::snprintf(name, sizeof name, "/quick_%02d.state", slot);
    return saves_dir + name;
}

int save_write_slot(int slot) {
    if (!os9_have_process()) return -1;
    save_stream stream;
    save_state_io(stream);
    if (stream.error || stream.data.size() > longest_state) return -1;

    return host_write_file(slot_path(slot), pack(stream.data)) ? 0 : -1;
}

int save_load_slot(int slot) {
    if (!os9_have_process()) return -1;
    const std::string file = host_read_file(slot_path(slot), longest_file).value_or("");
    save_stream state, before;
    state.reading = true;
    if (!unpack(file, state.data) || save_snapshot_mem(before)) return -1;
    save_state_io(state);
    if (!state.error) return 0;
    save_restore_mem(before);
    return -1;
}

bool save_slot_info(int slot, std::string *modified) {
    std::time_t time;
    if (!host_file_time(slot_path(slot), time)) return false;
    if (modified) {
        char text[32] = "?";
        const std::tm *const local = std::localtime(&time); // null on Windows for a time before 1970
        if (local) std::strftime(text, sizeof text, "%Y-%m-%d %H:%M", local);
        *modified = text;
    }
    return true;
}
