// The stream from the disc. Channel 15 has the film, with a sector of tables before it and the sound beside it; channel 16
// has the still picture and then the figure's frames. The disc sends a signal whenever one of them has come.

#include "guest/bumper/bumper.h"
#include "guest/library/devices.h"
#include "guest/library/strings.h"
#include "runtime/machine/disc.h"

constexpr u32 film_channel = 15, still_channel = 16, rest_channel = 0;
constexpr u32 film_channels = 1 << film_channel | 1 << still_channel;
constexpr i32 ring_sectors = 22;

enum signal { play_signal = 300, table_signal, ring_signal, still_signal, figure_signal };

// ---- buffers, one behind the other

struct play_with_lists : pcb {
    array<pointer<pcl>, 32> video_lists, data_lists;
    array<pointer<pcl>, 16> audio_lists;
};
static_assert(sizeof(play_with_lists) == 346);

template <class Record> static Record &make_record(u32 &place) {
    memset(pointer<u8>(place), 0, sizeof(Record));
    return record<Record>(std::exchange(place, place + sizeof(Record)));
}

static pcb &make_play(u32 &place) {
    auto &play = make_record<play_with_lists>(place);
    play.video = play.video_lists;
    play.audio = play.audio_lists;
    play.data = play.data_lists;
    return play;
}

static pointer<pcl> make_buffer(u32 &place, i32 signal, i32 sectors) {
    pcl &list = make_record<pcl>(place);
    list.signal = signal;
    list.size = sectors;
    list.buffer = std::exchange(place, place + sectors * disc_form_2_size);
    return &list;
}

void hang_buffers(u32 memory_a, u32 memory_b) {
    pcb &play = bumper_params->play ? *bumper_params->play : make_play(memory_a);
    play.signal = play_signal;
    play.records++;
    play.channels |= film_channels | 1 << rest_channel;
    play.heard_channels = 1 << film_channel;
    bumper_pcb = &play;

    bumper_table_pcl = make_buffer(memory_a, table_signal, 1);
    bumper_ring_pcl = bumper_ring_current = make_buffer(memory_a, ring_signal, ring_sectors);
    bumper_ring_pcl->next = make_buffer(memory_a, ring_signal, ring_sectors);
    bumper_ring_pcl->next->next = bumper_ring_pcl;
    bumper_picture_pcl = make_buffer(memory_b, still_signal, edition().still_sectors);
    bumper_frames_pcl = make_buffer(memory_b, figure_signal, edition().figure_sectors);
    bumper_picture_pcl->next = bumper_frames_pcl;

    play.data[film_channel] = bumper_table_pcl;
    play.video[film_channel] = bumper_ring_pcl;
    play.video[still_channel] = bumper_picture_pcl;
}

void go_to_rest(i32 stream) {
    const i32 sector = bumper_params->pal ? bumper_params->pal_rest : bumper_params->ntsc_rest;
    if (file_position(stream) / i32{disc_sector_size} < sector)
        seek_path(stream, sector * disc_sector_size, from_start);
    bumper_play_ended = 0;
    bumper_pcb->signal = play_signal;
    if (bumper_pcb->records > 1) bumper_pcb->records--;
    bumper_pcb->channels &= ~film_channels;
    bumper_pcb->heard_channels = 0;
}

// ---- signals

static void show_first_picture() {
    write_line_entry(bumper_video_path, bumper_params->line_table_a, 0, 0, line_start(bumper_ring_pcl->buffer));
    set_weight_a(full_weight);
    bumper_running = 1;
}

// The stream of a damaged disc can end at any time. What is on the screen then fades as if a button had been pressed.
static void end_play(bool complete) {
    if (complete) {
        write_line_entry(bumper_video_path, bumper_params->line_table_b, bumper_split_line, 0, no_operation);
        if (!bumper_skip_requested) bumper_state = fade_out_act;
    } else {
        bumper_skip_requested = 1;
    }
    if (!bumper_running) bumper_done = 1;
    bumper_play_ended = 1;
}

static void follow_play(pcb &play) {
    constexpr i32 disc_error = 0x60A; // takes the signal's place
    if (play.submode & trigger_sector) show_first_picture();
    const bool complete = play.submode & end_of_record && play.records == 0;
    if (complete || play.status & play_ended) end_play(complete);
    if (play.status & play_failed) {
        if (play.signal == disc_error) play.signal = play_signal;
        bumper_done = 1;
    }
}

static void on_signal(i32 signal) {
    const i32 video = bumper_video_path;
    const program_c_params &tables = *bumper_params;
    constexpr pointer<i16> answers{bumper + 0x1044};
    if (signal < play_signal || signal > figure_signal) return;
    switch (jump_target(answers, signal - play_signal)) {
    case bumper + 0xEFE: return follow_play(*bumper_pcb);
    case bumper + 0xFC8: // the film's tables have come
        write_field_table(video, tables.field_table_a, 20, bumper_fct_count, pointer<u32>(bumper_table_pcl->buffer));
        return;
    case bumper + 0xED6: // a buffer of the film is full; it can be filled again
        bumper_ring_pcl->size = ring_sectors;
        bumper_ring_pcl->control = 0;
        bumper_ring_pcl->byte_count = 0;
        bumper_ring_pcl = bumper_ring_pcl->next;
        return;
    case bumper + 0xFF4: // the still picture has come
        write_line_entry(video, tables.line_table_b, 0, 0, line_start(bumper_picture_pcl->buffer));
        bumper_picture_ready = 1;
        return;
    case bumper + 0xFEC: bumper_frames_ready = 1; // the figure has come
    }
}
GUEST_LEAF(on_signal, bumper_signal);
