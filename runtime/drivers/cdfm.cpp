/*
 * Keeps a fixed table of open disc files and serves reads, seeks and status calls on them. A slot
 * holds only a directory index and a byte position, so sizes and start sectors are looked up again
 * through cdfm_file on each use. Callers pass the slot number that cdfm_open returned, and no
 * function here checks its range. Real-time play shares the same slots: it starts at the slot's
 * position and moves it along, so closing a file must also end a play on it.
 */
#include "runtime/drivers/cdfm.h"

#include <algorithm>
#include <cstddef>

#include "runtime/drivers/audio.h"
#include "runtime/drivers/codes.h"
#include "runtime/machine/devices.h"
#include "runtime/machine/disc.h"
#include "runtime/machine/log.h"
#include "runtime/machine/os9.h"
#include "runtime/machine/save_stream.h"

constexpr cdfm_slot free_slot = {0, -1, 0};

void cdfm_reset() {
    std::fill_n(cdfm_slots, cdfm_slot_count, free_slot);
    cdfm_play = {};
}

// A path of a damaged saved state can lead to a free slot: nothing can be read there.
const disc_dir_entry &cdfm_file(int slot) {
    // Its size is 0, so cdfm_read on such a slot reports the end of the file at once.
    static constexpr disc_dir_entry nothing{};
    const disc_dir_entry *file = disc_entry(cdfm_slots[slot].file);
    return file ? *file : nothing;
}

int cdfm_open(const char *name) {
    const disc_dir_entry *file = disc_lookup(name);
    // Both failures return -1, but only a missing file is logged, not a full table.
    if (!file) {
        log_message(1, "cdfm: file '%s' not found", name);
        return -1;
    }
    const auto end = std::end(cdfm_slots);
    const auto slot = std::find_if(cdfm_slots, end, [](const cdfm_slot &s) { return !s.in_use; });
    if (slot == end) return -1;
    *slot = {1, static_cast<i32>(file - disc_entry(0)), 0};
    return static_cast<int>(slot - cdfm_slots);
}

// Unlike SS_Abort, closing neither marks the play as ended nor sends its signal.
void cdfm_close(int slot) {
    if (cdfm_play.playing && cdfm_play.slot == slot) {
        audio_drop_disc_sound();
        cdfm_play = {}; // the guest's control block stays unfinished
    }
    cdfm_slots[slot] = free_slot;
}

int cdfm_read(int slot, u32 address, u32 count, u32 &bytes_read) {
    const disc_dir_entry &file = cdfm_file(slot);
    // A reference into the slot: advancing it in the loop is what moves the file position.
    u32 &position = cdfm_slots[slot].position;
    bytes_read = 0;
    if (position >= file.size) return os9_end_of_file;
    // A read across the end is shortened and still succeeds; only one that starts at or past the
    // end fails.
    count = std::min(count, file.size - position);
    while (bytes_read < count) {
        u8 raw[disc_raw_sector_size];
        disc_read_sector(file.start_sector + position / disc_sector_size, raw);
        // Only the first piece can start inside a sector. If a sector holds 2048 bytes, a read of
        // 100 at position 2000 takes 48 bytes from the first sector and 52 from the next.
        const u32 offset = position % disc_sector_size;
        const u32 piece = std::min(count - bytes_read, disc_sector_size - offset);
        store_bytes(address + bytes_read, raw + disc_user_data + offset, piece);
        position += piece;
        bytes_read += piece;
    }
    return 0;
}

u32 cdfm_get_pos(int slot) { return cdfm_slots[slot].position; }
void cdfm_set_pos(int slot, u32 position) { cdfm_slots[slot].position = position; }
u32 cdfm_file_size(int slot) { return cdfm_file(slot).size; }

// ---- status calls; sounds can be had on a disc file's path too

int cdfm_getstat(u32 code) {
    if (code == SS_SM || code == SS_SD || code == SC_Atten) return audio_getstat(code);
    log_message(1, "cdfm: unknown getstat %x", code);
    return os9_unknown_service;
}

int cdfm_setstat(int slot, u32 code) {
    switch (code) {
    case SS_Play: cdfm_play_start(slot, cpu.a[0]); return 0;
    case SS_Seek: cdfm_set_pos(slot, cpu.d[2]); return 0;
    case SS_Abort: cdfm_play_abort(); return 0;
    case 0x33: // these are about the drive, not the file
    case 0x36:
    case 0x37:
    case 0x38:
    case 0x39: log_message(1, "cdfm setstat %x ignored", code); return 0;
    case SS_SM:
    case SS_SD:
    case SC_Atten: return audio_setstat(code);
    }
    log_message(1, "cdfm: unknown setstat %x", code);
    return os9_unknown_service;
}

// ---- save state

void cdfm_state_io(save_stream &stream) {
    // The slots come before the play, because the check of the play at the end relies on slots
    // already cleaned up.
    save_stream_item(stream, cdfm_slots);
    save_stream_bytes(stream, &cdfm_play, offsetof(cdfm_play_state, last_overrun));
    if (!stream.reading) return;
    for (cdfm_slot &slot : cdfm_slots)
        if (!slot.in_use || slot.file < 0 || slot.file >= disc_count()) slot = free_slot;
    const int slot = cdfm_play.slot;
    // A play whose slot did not survive the checks is dropped, as it would have no file to read
    // from.
    if (slot < 0 || slot >= cdfm_slot_count || !cdfm_slots[slot].in_use) cdfm_play = {};
}
