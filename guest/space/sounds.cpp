// Five short sounds, loaded at the start, and music while the player works the panel: tracks that play straight from the disc, in
// any order.

#include "guest/library/devices.h"
#include "guest/space/plays.h"

constexpr i32 effect_count = 5, group_size = 128;

struct effect_tables : in_guest_memory {
    array<::u16, effect_count> group_counts;
    array<::u32, effect_count> attenuations;
    soundmap_status_block status;
    u8 are_off;
};
constexpr global<effect_tables, 0x199A> effects;

static i32 groups_before(i32 sound) {
    i32 groups = 0;
    for (i32 n = 0; n < sound; n++) groups += effects->group_counts[n];
    return groups;
}

static void set_up_effects() {
    soundmap_descriptor &sounds = *shared->descriptor;
    sounds.always_1 = 1;
    sounds.buffer = sound_bank;
    sounds.groups = static_cast<u16>(groups_before(effect_count));
    sounds.buffer_size = sounds.groups * group_size;
    effects->are_off = 0;
    effects->status.status = soundmap_done;
    effects->status.signal = 0;
}

GUEST_FUNCTION(load_sounds)
BEGIN:
    lay_out_play(channel_bit(2), 0);
    empty_list(memory->list, sound_bank, 60);
    memory->audio[2] = &memory->list;
    await(start_play(disc_path, sound_offset));
    await(finish_load());
    if (load_has_failed()) await(give_up());
    await(set_attenuation(audio_path, normal_sound));
    set_up_effects();
END

GUEST_FUNCTION(play_effect, i32 sound)
BEGIN:
    if (effects->are_off || sound < 0 || sound >= effect_count) return;
    shared->descriptor->first = static_cast<u16>(groups_before(sound));
    shared->descriptor->last = static_cast<u16>(groups_before(sound + 1) - 1);
    shared->descriptor->start = sound_bank + groups_before(sound) * group_size;
    await(set_attenuation(audio_path, effects->attenuations[sound]));
    await(play_soundmap(audio_path, shared->soundmap, &effects->status));
END

GUEST_FUNCTION(wait_for_effect)
BEGIN:
    while (!effects->are_off && !(effects->status.status & soundmap_over)) await(sleep_ticks(1));
END

// ---- music

struct music_track : in_guest_memory {
    i32 first_sector, channel;
};
constexpr i32 track_count = 80, choice_count = 17;
constexpr global<array<music_track, track_count + 1>, 0x1D4E> tracks; // from 1 on
constexpr global<array<i32, choice_count>, 0x20B6> track_choices;
constexpr global<i32, 0xB2> music_path;
constexpr global<u8, 0x2100> track_was_started;
constexpr global<u8, 0x2102> music_is_open;
constexpr text music_name{space + 0x6582};

constexpr function<void(i32 track)> play_track{space + 0x658E};
constexpr function<void()> stop_track{space + 0x6558};

GUEST_FUNCTION(start_music)
BEGIN:
    music_plays = 1;
    await(play_track(track_choices[random_below(choice_count)]));
END

GUEST_FUNCTION(play_track, i32 track)
BEGIN:
    if (track < 1 || track > track_count) return;
    await(set_attenuation(audio_path, silence));
    await(stop_track());
    await(set_attenuation(audio_path, normal_sound));
    if (!music_is_open) {
        await(music_path = open_file(music_name));
        if (music_path == -1) return;
        music_is_open = 1;
    }
    lay_out_play(channel_bit(tracks[track].channel), channel_bit(tracks[track].channel));
    memory->play.signal = music_signal;
    track_was_started = 1;
    await(start_play(music_path, tracks[track].first_sector * disc_sector_size));
END

GUEST_FUNCTION(stop_track)
BEGIN:
    if (!track_was_started) return;
    track_was_started = 0;
    await(stop_play(music_path));
END

// The two ways that carry sound become quieter by 16 steps in each frame.
GUEST_FUNCTION(fade_music_out)
    i32 attenuation;
BEGIN:
    music_plays = 0;
    for (attenuation = 1; attenuation < 256; attenuation++) {
        await(set_attenuation(audio_path, normal_sound | attenuation << 24 | attenuation << 8));
        if (attenuation % 16 == 0) await(wait_frames(1));
    }
    await(stop_track());
    await(wait_frames(5));
    await(set_attenuation(audio_path, normal_sound));
END
