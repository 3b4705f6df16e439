// Soundmaps: sounds that the guest keeps in its memory and plays whole. One plays, one more can wait for its end and then
// follows without a gap. Each tells the guest when it is over: in a status block, and with a signal.
#include <algorithm>
#include <limits>
#include <utility>

#include "runtime/drivers/audio.h"
#include "runtime/drivers/codes.h"
#include "runtime/drivers/records.h"
#include "runtime/machine/devices.h"
#include "runtime/machine/log.h"
#include "runtime/machine/os9.h"
#include "runtime/machine/save_stream.h"

struct soundmap_slot {
    i32 in_use;
    i32 coding;
    i32 groups;
    u32 descriptor, buffer;
};
static soundmap_slot soundmaps[32]; // by id, from 1 on

struct soundmap_voice {
    i32 active;
    i32 id;
    u32 status_block;
    i32 length;                                      // in frames of the output
    i64 start;                                       // on the output's clock
    i32 pid;                                         // who gets the signal
    std::shared_ptr<const std::vector<i16>> samples; // left, right, left ..., and one frame to spare
};
static soundmap_voice playing, queued;
static xa_decoder decoder; // goes on from one soundmap to the next that follows it

void audio_soundmaps_init() {
    std::fill(std::begin(soundmaps), std::end(soundmaps), soundmap_slot{});
    playing = queued = {};
    decoder = {};
}

static bool is_soundmap(u32 id) { return id > 0 && id < std::size(soundmaps) && soundmaps[id].in_use; }

// ---- play

// The whole sound at once: the guest may use its buffer for something else from now on.
static void audio_soundmap_decode(soundmap_voice &voice, bool carry_on) {
    if (!carry_on) decoder = {};
    const soundmap_slot &map = soundmaps[voice.id];
    const auto &descriptor = record<soundmap_descriptor>(map.descriptor);
    const int first = descriptor.first, most_groups = 16384;
    int groups = descriptor.last - first + 1;
    u32 address = descriptor.start;
    if (groups < 1 || groups > most_groups) groups = map.groups, address = map.buffer;
    if (!address) address = descriptor.buffer + first * xa_group_size;

    std::vector<stereo_frame> source(groups * xa_most_frames + 1);
    int count = 0;
    u32 checksum = 0;
    for (int i = 0; i < groups; i++) {
        u8 group[xa_group_size];
        load_bytes(group, address + i * xa_group_size, xa_group_size);
        count += audio_xa_decode_group(group, map.coding, decoder, &source[count]);
        if (log_level >= 2)
            for (const u8 byte : group) checksum = checksum * 31 + byte;
    }
    if (count) source[count] = source[count - 1]; // what the last frames go on to

    const int rate = audio_xa_rate(map.coding);
    voice.length = static_cast<i32>(count * static_cast<double>(audio_rate) / rate);
    std::vector<i16> samples((voice.length + 1) * 2);
    for (int i = 0; i < voice.length; i++) {
        const double at = static_cast<double>(i) * rate / audio_rate;
        const int before = static_cast<int>(at);
        const auto [left, right] = audio_between(source[before], source[before + 1], at - before);
        samples[2 * i] = left, samples[2 * i + 1] = right;
    }
    voice.samples = std::make_shared<std::vector<i16>>(std::move(samples));
    if (log_level >= 2)
        log_message(2, "sm_decode id %d cyc %lld rendered %lld ck %08x cont %d", voice.id,
                    static_cast<long long>(cpu.guest_clock), static_cast<long long>(audio_rendered), checksum,
                    carry_on);
}

static i64 end_of(const soundmap_voice &voice) { return voice.start + voice.length; }

static void audio_complete_status(const soundmap_voice &voice) {
    if (!voice.status_block || !os9_is_alive(voice.pid)) return;
    auto &block = record<soundmap_status_block>(voice.status_block);
    block.status |= soundmap_done;
    if (block.signal) os9_queue_signal(voice.pid, block.signal);
}

i64 audio_next_event_time() {
    if (!playing.active) return std::numeric_limits<i64>::max();
    return (end_of(playing) * guest_clock_rate + audio_rate - 1) / audio_rate;
}

void audio_soundmap_service() {
    while (playing.active && audio_now() >= end_of(playing)) {
        audio_mix_to(end_of(playing));
        const soundmap_voice ended = playing;
        playing.active = 0;
        if (queued.active) {
            playing = std::exchange(queued, {});
            playing.start = end_of(ended);
            audio_soundmap_decode(playing, true);
            if (log_level >= 2)
                log_message(2, "SM switch to %d at %lld", playing.id, static_cast<long long>(playing.start));
        }
        audio_complete_status(ended);
    }
}

bool audio_soundmap_frame(i64 position, stereo_frame &frame) {
    if (!playing.active || position < playing.start || position >= end_of(playing)) return false;
    const i16 *sample = &(*playing.samples)[2 * (position - playing.start)];
    frame = {sample[0], sample[1]};
    return true;
}

void audio_sm_off() {
    audio_mix_to_now();
    for (soundmap_voice *voice : {&queued, &playing})
        if (std::exchange(voice->active, 0)) audio_complete_status(*voice);
}

// ---- the guest's calls

static int sm_creat(int coding, u32 groups) {
    const auto free =
        std::find_if(soundmaps + 1, std::end(soundmaps), [](const soundmap_slot &s) { return !s.in_use; });
    if (free == std::end(soundmaps)) return os9_no_free_id;
    const u32 id = static_cast<u32>(free - soundmaps), size = groups * xa_group_size;
    const u32 address = os9_mem_alloc(sizeof(soundmap_descriptor));
    const u32 buffer = address ? os9_mem_alloc(size) : 0;
    if (!buffer) {
        os9_mem_free(address, sizeof(soundmap_descriptor));
        return os9_out_of_memory;
    }
    *free = {1, coding, static_cast<i32>(groups), address, buffer};

    auto &descriptor = record<soundmap_descriptor>(address);
    descriptor.id = static_cast<u16>(id);
    descriptor.last = static_cast<u16>(groups - 1);
    descriptor.always_1 = 1;
    descriptor.buffer = descriptor.start = buffer;
    descriptor.buffer_size = size;
    descriptor.groups = static_cast<u16>(groups);
    descriptor.coding = static_cast<u8>(coding);
    cpu.d[0] = id;
    cpu.a[0] = buffer;
    if (log_level >= 2) log_message(2, "SM_Creat coding %02x groups %u -> %u @%06x", coding, groups, id, buffer);
    return 0;
}

static int sm_out(u32 id, u32 status_block) {
    if (!is_soundmap(id)) return os9_bad_id;
    if (status_block) record<soundmap_status_block>(status_block).status = 0;
    const soundmap_voice voice{
        .active = 1,
        .id = static_cast<i32>(id),
        .status_block = status_block,
        .length = 0,
        .start = 0,
        .pid = os9_current_pid(),
        .samples = {},
    };
    if (playing.active) {
        if (queued.active) audio_complete_status(queued);
        queued = voice;
        if (log_level >= 2) log_message(2, "SM_Out %u queued", id);
        return 0;
    }
    audio_mix_to_now();
    playing = voice;
    playing.start = audio_now();
    audio_soundmap_decode(playing, false);
    if (log_level >= 2) log_message(2, "SM_Out %u start (%d samples)", id, playing.length);
    cpu.guest_deadline = std::min(cpu.guest_deadline, audio_next_event_time());
    return 0;
}

static void sm_close(u32 id) {
    if (!is_soundmap(id)) return;
    const auto uses_it = [=](const soundmap_voice &voice) { return voice.active && voice.id == static_cast<i32>(id); };
    if (uses_it(playing) || uses_it(queued)) audio_sm_off();
    const soundmap_slot &map = soundmaps[id];
    os9_mem_free(map.buffer, std::max(map.groups * xa_group_size, 1)); // an empty one took room too
    os9_mem_free(map.descriptor, sizeof(soundmap_descriptor));
    soundmaps[id] = {};
}

int audio_soundmap_setstat(u32 function) {
    const u32 id = cpu.d[3] & 0xFFFF;
    switch (function) {
    case SM_Creat: return sm_creat(cpu.d[3] & 0xFF, cpu.d[4] & 0xFFFF);
    case SM_Out: return sm_out(id, cpu.a[0]);
    case SM_Off: audio_sm_off(); return 0;
    case SM_Close: sm_close(id); return 0;
    }
    log_message(1, "SM function %x not implemented", function);
    return 0;
}

int audio_soundmap_getstat(u32 function) {
    if (function == SM_Info) {
        const u32 id = cpu.d[3] & 0xFFFF;
        if (!is_soundmap(id)) return os9_bad_id;
        cpu.a[0] = soundmaps[id].descriptor;
        return 0;
    }
    const auto sectors = [](i64 frames) { return playing.active ? static_cast<u16>(frames * 75 / audio_rate) : 0; };
    store<u16>(cpu.a[0], sectors(audio_now() - playing.start));
    store<u16>(cpu.a[0] + 2, sectors(playing.length));
    store<u16>(cpu.a[0] + 4, 0);
    return playing.active ? 0 : os9_nothing_plays;
}

// ---- save state

static void voice_io(save_stream &stream, soundmap_voice &voice) {
    save_stream_item(stream, voice.active);
    save_stream_item(stream, voice.id);
    save_stream_item(stream, voice.status_block);
    save_stream_item(stream, voice.length);
    save_stream_item(stream, voice.start);
    save_stream_item(stream, voice.pid);
    save_stream_shared(stream, voice.samples);
}

void audio_soundmaps_io(save_stream &stream) {
    save_stream_item(stream, soundmaps);
    voice_io(stream, playing);
    voice_io(stream, queued);
    audio_xa_decoder_io(stream, decoder);

    const auto is_possible = [](const soundmap_voice &voice) { return !voice.active || is_soundmap(voice.id); };
    bool possible = is_possible(playing) && is_possible(queued);
    if (playing.active) {
        const u64 frames = playing.samples ? playing.samples->size() / 2 : 0;
        possible &= playing.length >= 0 && static_cast<u64>(playing.length) <= frames;
        possible &= audio_near_now(playing.start, playing.length + 60 * audio_rate);
    }
    for (const soundmap_slot &map : soundmaps) possible &= map.groups >= 0 && map.groups <= 0xFFFF;
    if (!possible) stream.error = save_damaged;
}
