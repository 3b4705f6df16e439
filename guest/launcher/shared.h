// What the launcher shares with the programs that it starts: data modules, which each finds by name.
#pragma once
#include "guest/abi/function.h"
#include "runtime/drivers/records.h"

// clang-format off

// The game, as it is saved. The launcher carries it; its fields are the games' own.
struct game_record : in_guest_memory {
    u8 new_game_flag;                               // +0
    u8 area_number;                                 // +1
    array<::u8, 696> rest;                          // +2
};
static_assert(sizeof(game_record) == 698);

// Why a program has ended, and so what comes next.
enum handover : ::i8 {
    restart = 1,
    save_failed = 10,
    load_failed = 11,
    finish = 12,
    last_request = 21,                              // of those that the launcher's table answers
};

struct shared_game_block : in_guest_memory {
    i32 field_table_a, line_table_a, extra_table_a; // +0x00  the extra lines of a PAL picture; else 0
    u8 plane_a, unused;                             // +0x0C
    i32 field_table_b, line_table_b, extra_table_b; // +0x0E
    u8 plane_b, unused_too;                         // +0x1A
    text video_name, pointer_name, audio_name;      // +0x1C  of the devices
    u32 memory_81, memory_80;                       // +0x28  for pictures, each in two parts
    u32 more_memory_80, more_memory_81;             // +0x30
    i32 soundmap;                                   // +0x38
    pointer<soundmap_descriptor> descriptor;        // +0x3C
    u8 pal;                                         // +0x40
    u8 pointer_kind;                                // +0x41
    i8 handover_state;                              // +0x42
    u8 save_slot_byte;                              // +0x43  area: bits 0 to 2; slot: bits 3 to 5; the rest is cdi_space's
    game_record record;                             // +0x44
};
static_assert(sizeof(shared_game_block) == 0x2FE);

// The memory that the animation at the start needs for its pictures. It asks for what it is not given.
constexpr u32 animation_size_80 = 105024, animation_size_81 = 225488;

// For the animation at the start.
struct program_c_params : in_guest_memory {
    i32 field_table_a, field_table_b;               // +0
    i32 line_table_a, line_table_b;                 // +8
    i32 lines;                                      // +16
    i32 pal;                                        // +20
    pointer<pcb> play;                              // +24  one for it to join; null: it plays on its own
    i32 pal_rest, ntsc_rest;                        // +28  the sector where the film goes on when it was cut short, or 0
    i32 memory_80, memory_81;                       // +36  0: it asks for its own
    array<char, 12> video_name;                     // +44
    i32 result;                                     // +56
};
static_assert(sizeof(program_c_params) == 60);

// For the manager of saved games, and back.
struct nvram_manager_params : in_guest_memory {
    i32 video_path;                                 // +0
    i32 unused;                                     // +4
    array<char, 34> game;                           // +8    what it calls the game whose save needs room
    u32 drawing_map;                                // +42
    i32 field_table, first_colour;                  // +46   where it puts its colours
    array<char, 33> next_program, next_module;      // +54
    i32 next_module_memory;                         // +120
    array<char, 34> program;                        // +124  the manager itself
    i32 program_memory;                             // +158
    array<char, 34> resources;                      // +162  a module that it loads
    i32 resources_memory;                           // +196
    u32 work_area;                                  // +200
    i32 result;                                     // +204
    u32 bytes;                                      // +208  needed; afterwards: free
    u16 mode;                                       // +212
    u16 options;                                    // +214
    i32 unused_too[2];                              // +216
};
static_assert(sizeof(nvram_manager_params) == 224);
enum { end_behind_screens = 1, keep_module_out = 2 };                           // mode
enum { pal_option = 1 };                                                        // options
