// cdi_bumperanim, the animation that greets the player: its functions and variables, by their place in the module.
//
// It begins as a film on plane A. The film gives way to a still picture on plane B, in which a figure moves: first to the
// picture's upper part, then to the lines below. All fades out when the stream from the disc ends, or when the player
// presses a button.
#pragma once
#include "guest/abi/modules.h"
#include "guest/launcher/shared.h"

// clang-format off

enum bumper_act { film_act = 1, cross_fade_act, lower_part_act, figure_act, fade_out_act };

struct bumper_rectangle : in_guest_memory { i32 x, y, width, height; };

constexpr global<i32, 0x1E>                         bumper_video_path;
constexpr global<pointer<program_c_params>, 0x22>   bumper_params;          // they begin with the display tables
constexpr global<bumper_rectangle, 0x26>            bumper_anim_rect;       // where the figure is, in plane B
constexpr global<pointer<pcb>, 0x36>                bumper_pcb;
constexpr global<pointer<pcl>, 0x3A>                bumper_table_pcl;
constexpr global<pointer<pcl>, 0x3E>                bumper_ring_pcl;        // the next one that fills
constexpr global<pointer<pcl>, 0x42>                bumper_ring_current;    // whose pictures are shown
constexpr global<pointer<pcl>, 0x46>                bumper_picture_pcl;
constexpr global<pointer<pcl>, 0x4A>                bumper_frames_pcl;
constexpr global<i32, 0x4E>                         bumper_fct_count;       // instructions that come with the film
constexpr global<text, 0x4F2>                       bumper_param_name;
constexpr global<i32, 0x4F6>                        bumper_done;
constexpr global<i32, 0x4FA>                        bumper_running;         // from the film's first picture on
constexpr global<i32, 0x4FE>                        bumper_frames_ready;
constexpr global<i32, 0x502>                        bumper_picture_ready;
constexpr global<i32, 0x506>                        bumper_state;           // the act
constexpr global<i32, 0x50A>                        bumper_skip_requested;
constexpr global<i32, 0x512>                        bumper_play_ended;
constexpr global<i32, 0x516>                        bumper_split_line;      // where the lower part begins
constexpr global<i32, 0x51A>                        bumper_blit_phase;
constexpr global<i32, 0x51E>                        bumper_skip_pending;    // 1 until the early end has begun
constexpr global<i32, 0x522>                        bumper_fade_a_done;     // 1 unless it fades plane A
constexpr global<i32, 0x526>                        bumper_fade_b_done;
constexpr global<i32, 0x52A>                        bumper_anim_on;         // the figure moves meanwhile
constexpr global<i32, 0x52E>                        bumper_split_level;     // weights on their way to 0
constexpr global<i32, 0x532>                        bumper_level_a;
constexpr global<i32, 0x536>                        bumper_level_b;

constexpr function<void(i32 count, pointer<text> arguments)>                    bumper_main{bumper + 0x298};
constexpr function<i32(i32 video, pointer<program_c_params> params)>            play_animation{bumper + 0x452};
constexpr function<void(i32 signal)>                                            bumper_signal{bumper + 0xEB6};

// ---- what depends on the television

struct bumper_edition {
    text stream;
    i32 split_line;
    i32 x, y, width, height;                        // of the figure
    i32 instructions, pictures;                     // of the film
    i32 still_sectors, figure_sectors;
};
constexpr bumper_edition ntsc_edition{text(bumper + 0x10E1), 380,  98, 25, 104, 67, 122, 118, 40, 45};
constexpr bumper_edition pal_edition{text(bumper + 0x10D2), 452, 100, 31, 100, 77, 123,  98, 47, 50};

inline const bumper_edition &edition() { return bumper_params->pal ? pal_edition : ntsc_edition; }

// ---- what happens thirty times a second

struct bumper_progress : in_guest_memory {
    i32 picture;                                    // the film's next one
    i32 step;                                       // of a fade
    i32 figure_frame;
};

bool prepare_display();
void choose_edition();
void leave_display();
void set_weight_a(i32 weight);
void show_next(bumper_progress &now);
void fade_early(bumper_progress &now);

// ---- the stream from the disc

void hang_buffers(u32 memory_a, u32 memory_b);
void go_to_rest(i32 stream);                        // of a film that was cut short
