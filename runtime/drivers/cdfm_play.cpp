// Real-time play. A file made for it interleaves sectors of many channels: pictures, sound and data that belong together.
// The guest says in a control block which channels it wants, and hangs a chain of buffers on each. From then on one sector
// arrives every 1/75 s: sound that is to be heard goes to the audio driver, all else into the channel's current buffer.
#include "runtime/drivers/audio.h"
#include "runtime/drivers/cdfm.h"
#include "runtime/drivers/records.h"
#include "runtime/machine/devices.h"
#include "runtime/machine/disc.h"
#include "runtime/machine/log.h"
#include "runtime/machine/os9.h"

static u32 field_number() { return static_cast<u32>(cpu.guest_clock / field_period); }

// Signal 0 in a guest record means that none is wanted.
static void signal_player(u32 code) {
    if (code) os9_queue_signal(cdfm_play.pid, code);
}

// The common end of a play, whether by its records, the end of the file or an abort. The ended bit
// is set before the signal is queued, so a program woken by the signal finds it in place.
static void cdfm_play_finish() {
    auto &block = record<pcb>(cdfm_play.control_block);
    block.status |= play_ended;
    cdfm_play.playing = 0;
    if (log_level >= 2) log_message(2, "play finished (err 0), sig %u", u32{block.signal});
    signal_player(block.signal);
}

// The entry is the channel's place in the guest's own index list, so changing it here moves the
// channel to its next buffer. Nothing here clears the full flag or the byte count; if the chain is
// a circle, the guest must do that before a buffer comes round again.
static void cdfm_pcl_store(pointer_to<pcl> &entry, u32 channel, const u8 *raw, u32 length) {
    if (!entry) return;
    const u32 address = entry.address;
    pcl &list = *entry;
    // The channel stays on a full buffer and loses its sectors until the guest clears the flag.
    // last_overrun keeps the log to one line for a run of drops on the same buffer, while the
    // error bit is set each time.
    if (list.control & pcl_full) {
        if (cdfm_play.last_overrun != address && log_level >= 2)
            log_message(2, "play overrun on PCL %06x (chan %d): sector dropped, field %u", address, channel,
                        field_number());
        cdfm_play.last_overrun = address;
        list.errors |= pcl_overrun;
        return;
    }
    list.submode = raw[sector_submode];
    list.coding = raw[sector_coding];
    // Without a buffer nothing is copied, yet the list below still counts as full after this one
    // sector and sends its signal.
    if (list.buffer) {
        store_bytes(list.buffer + list.byte_count, raw + disc_user_data, length);
        list.byte_count += length;
    }
    // Counted in sectors of the present length: with size 2, the first sector gives 1 and returns,
    // the second gives 2 and fills the buffer.
    const u32 sectors = list.byte_count / length;
    if (list.buffer && sectors < list.size) return;

    list.control |= pcl_full;
    // From here the entry names the next buffer, or none at the end of the chain; the log and the
    // signal below still use the old record.
    entry = list.next;
    if (log_level >= 2)
        log_message(2, "PCL %06x full (%u sectors), sig %u, field %u", address, sectors, u32{list.signal},
                    field_number());
    signal_player(list.signal);
}

// Picks the destination of a sector whose channel the guest has selected. A heard channel goes
// straight to the audio driver and needs no buffer.
static void deliver(pcb &block, u32 channel, const u8 *raw) {
    const u32 submode = raw[sector_submode];
    const bool sound = submode & audio_sector;
    // Sound has only 16 channels: heard_channels is 16 bits wide, and the audio list is taken to
    // have 16 entries.
    if (sound && channel >= 16) return;
    if (sound && block.heard_channels >> channel & 1) return audio_decode_xa_sector(raw);
    // The video bit wins over the audio bit, and a sector with neither goes to the data list.
    const cil lists = submode & video_sector ? block.video : sound ? block.audio : block.data;
    // Form 2 sound is cut to its whole sound groups; other form 2 sectors are stored at their full
    // form 2 length.
    const u32 form_2_length = sound ? xa_groups_in_sector * xa_group_size : disc_form_2_size;
    const u32 length = submode & form_2 ? form_2_length : disc_sector_size;
    if (lists) cdfm_pcl_store(lists[channel], channel, raw, length);
}

// Handles one sector period. If the player's process has died, the play stops without touching its
// control block or sending a signal.
void cdfm_play_sector() {
    cdfm_play_state &play = cdfm_play;
    if (!os9_is_alive(play.pid)) play.playing = 0;
    if (!play.playing) return;
    if (play.next_sector >= play.sector_count) return cdfm_play_finish();

    const disc_dir_entry &file = cdfm_file(play.slot);
    u8 raw[disc_raw_sector_size];
    disc_read_sector(file.start_sector + play.next_sector, raw);
    // The mask keeps the channel within the 32 bits of the channel mask that it is shifted by
    // below.
    const u32 file_number = raw[sector_file_number], channel = raw[sector_channel] & 31, submode = raw[sector_submode];
    if (log_level >= 3)
        log_message(3, "  sector %u fn %u ch %u sm %02x ci %02x", play.next_sector, file_number, channel, submode,
                    raw[sector_coding]);
    // Advanced before the sector is judged, so that skipped sectors are passed too. The file
    // position follows, and a later SS_Play on this path goes on from there.
    play.next_sector++;
    cdfm_set_pos(play.slot, play.next_sector * disc_sector_size);

    if (file_number != file.file_number) return; // an interleaved neighbour
    auto &block = record<pcb>(play.control_block);
    // An end-of-file sector ends the play even on a channel that was not selected.
    if (!(block.channels >> channel & 1)) {
        if (submode & end_of_file_sector) cdfm_play_finish();
        return;
    }
    block.status &= play_ended;
    block.submode = static_cast<u8>(submode);
    if (submode & (video_sector | audio_sector | data_sector)) deliver(block, channel, raw);

    // The guest's record count is itself counted down. With 2 records, the first end of record
    // leaves 1 and only signals; the second reaches 0 and finishes, which sends the same signal
    // once.
    if (submode & end_of_record && (block.records == 0 || --block.records == 0)) return cdfm_play_finish();
    if (submode & (end_of_record | trigger_sector)) signal_player(block.signal);
    // With a count of 0 from the start, the play ends after the first selected sector, whatever
    // its kind.
    if (block.records == 0 || submode & end_of_file_sector) cdfm_play_finish();
}

// The guest sees an ordinary end: the status bit is set and the signal is sent.
void cdfm_play_abort() {
    if (!cdfm_play.playing) return;
    if (log_level >= 2) log_message(2, "SS_Abort");
    audio_drop_disc_sound();
    cdfm_play_finish();
}

// ---- start

static void trace_lists(const char *kind, cil lists, int channels) {
    // A null index list ends the loop before its first entry is read.
    for (int channel = 0; lists && channel < channels; channel++) {
        const pointer_to<pcl> entry = lists[channel];
        if (!entry) continue;
        const pcl &list = *entry;
        log_message(2, "  %s cil %06x chan %d -> pcl %06x ctrl %02x buf %06x sz %u cnt %u nxt %06x sig %u", kind,
                    u32{lists.address}, channel, u32{entry.address}, u32{list.control}, u32{list.buffer},
                    u32{list.size}, u32{list.byte_count}, u32{list.next.address}, u32{list.signal});
    }
}

// Only sets up the state; the sectors themselves are delivered by later calls of cdfm_play_sector.
// It starts at the whole sector that holds the file position, so a position inside a sector is
// rounded down.
void cdfm_play_start(int slot, u32 control_block) {
    const disc_dir_entry &file = cdfm_file(slot);
    // The new play replaces the old one, whose control block gets neither the ended bit nor a
    // signal.
    if (cdfm_play.playing) {
        log_message(1, "SS_Play while busy (old pcb %06x %s, new pcb %06x %s):%s", cdfm_play.control_block,
                    cdfm_file(cdfm_play.slot).name, control_block, file.name, os9_backtrace(40, 200).c_str());
        audio_drop_disc_sound();
    }

    cdfm_play = {
        .playing = 1,
        .slot = slot,
        .control_block = control_block,
        .next_sector = cdfm_get_pos(slot) / disc_sector_size,
        .sector_count = file.sector_count(),
        .pid = os9_current_pid(),
        .last_overrun = cdfm_play.last_overrun,
    };
    auto &block = record<pcb>(control_block);
    // Cleared so that an ended bit left from an earlier play with the same block is not taken for
    // this one's.
    block.status = 0;
    block.submode = 0;

    if (log_level < 2) return;
    log_message(2, "SS_Play %s pcb %06x from sector %u chan %08x achan %04x rec %u", file.name, control_block,
                cdfm_play.next_sector, u32{block.channels}, u32{block.heard_channels}, u32{block.records});
    trace_lists("video", block.video, 32);
    trace_lists("audio", block.audio, 16);
    trace_lists("data", block.data, 32);
}
