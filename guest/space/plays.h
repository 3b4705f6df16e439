// What the flight loads and plays from the disc, and its sounds.
#pragma once
#include "guest/library/hand.h"
#include "guest/space/picture.h"
#include "runtime/machine/disc.h"

// clang-format off

// ---- the flight's own memory, behind the pictures

constexpr i32 ring_size = 10, sectors_of_list = 7, picture_sectors = 45;
constexpr u32 font_size = 4096;
struct flight_memory : guest_numbers<flight_memory> {
    pcb play;
    array<pointer<pcl>, 32> video, data;
    array<pointer<pcl>, 16> audio;
    pcl list;                                       // for one load
    array<pcl, 2> pair;                             // for pictures one after the other
    array<pcl, ring_size> ring;                     // for the changes of a film
    array<::u8, font_size> font;
    u32 stack;                                      // of run_flight, to which the end of a demonstration leads
    players_hand hand;
    array<::u8, 2> weights;                         // of the planes, while the picture is bright
    u8 has_strip;
};
constexpr global<pointer<flight_memory>, 0x1380> memory;
constexpr u32 list_buffer_size = sectors_of_list * disc_form_2_size;
inline u32 list_buffer(i32 n) { return memory.variable().address + sizeof(flight_memory) + n * list_buffer_size; }
static_assert(sizeof(flight_memory) + ring_size / 2 * list_buffer_size <= 109396);  // the rest use picture_a
constexpr global<u32, 0x1518>           sound_bank;

// ---- files. What does not open or start is tried again for five seconds.

constexpr global<i32, 0x1364>           disc_path;                  // the flight's own file
constexpr global<i32, 0x12E0>           audio_path;
constexpr function<i32(text name)>      open_file{space + 0x777C};

// Where it has what.
enum disc_offset : u32 {
    first_picture = 0x800, title_picture = 0x17000, travel_pictures = 0x2A3800, encounter_pictures = 0x6F2000,
    area_pictures = 0x85A000, font_offset = 0x8F7800, opening_picture = 0x8F9000, opening_film = 0x90D000,
    sound_offset = 0xAA5000, last_picture = 0xAC3000, failure_picture = 0x1C07000
};
inline u32 picture_at(u32 first, i32 n) { return first + n * picture_size; }
inline u32 travel_picture(i32 of_area, i32 n) { return picture_at(travel_pictures, of_area * 7 + n); }
inline u32 area_picture() { return picture_at(area_pictures, area); }

// ---- a play, one at a time

constexpr global<i16, 0x12EA>           play_has_signalled;
constexpr global<i16, 0x12EC>           play_is_over;
constexpr global<i32, 0x2128>           play_has_failed;
constexpr global<i16, 0x12E4>           triggers;                   // marks in a film
constexpr global<i32, 0x2160>           frames_of_play;
constexpr i32 patience = 300;                                       // frames
enum { play_signal = 400, frame_signal = 600, music_signal = 768 };

inline u32 channel_bit(i32 channel) { return static_cast<u32>(u64{1} << (channel & 63)); }
void lay_out_play(u32 channels, u32 heard_channels, i32 records = 1);
void empty_list(pcl &list);
void empty_list(pcl &list, u32 buffer, i32 sectors);
constexpr function<i32(i32 path, u32 offset)> start_play{space + 0x77F4};

// ---- pictures, which come while something else goes on

constexpr function<void(u32 offset)>    load_picture{space + 0x3FE8};
constexpr function<void()>              finish_load{space + 0x408C};
constexpr function<void(u32 offset, u32 to, i32 sectors)> load_data{space + 0x5E1E};     // whole, or the flight ends
bool load_has_failed();
constexpr function<void()>              give_up{space + 0x61F2};    // because of the disc

// ---- films

constexpr function<void(i32 plane_first, u32 offset)> play_movie{space + 0x4632};
constexpr function<void(u32 offset)>    show_ending{space + 0x1018};
constexpr global<i32, 0x1368>           movie_path;
constexpr function<void()>              play_opening{space + 0x43EA};
constexpr function<void()>              begin_scene_film{space + 0x3DEC}, play_scene_film{space + 0x4262};
constexpr global<i32, 0x136C>           scene_path;
constexpr function<void(i32 path)>      watch_for_stop{inside(play_scene_film, 2)};
constexpr global<i32, 0x216C>           was_stopped;                // with a button
inline bool film_is_over() { return play_is_over || play_has_failed || was_stopped; }

// ---- sounds and music

enum effect { travel_sound = 1, accept_sound, refuse_sound, frame_sound };
constexpr function<void()>              load_sounds{space + 0x5F8A};
constexpr function<void(i32 sound)>     play_effect{space + 0x611A};
constexpr function<void()>              wait_for_effect{space + 0x619C};
constexpr function<void()>              start_music{space + 0x6482}, fade_music_out{space + 0x64A6};
constexpr global<u8, 0x20FA>            music_plays;
constexpr u32 normal_sound = 0x00FF00FF, silence = 0xFFFFFFFF;
