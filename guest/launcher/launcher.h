// cdi_launcher, the program that starts all others: its functions and variables, by their place in the module.
#pragma once
#include "guest/abi/modules.h"
#include "guest/launcher/shared.h"

// clang-format off

constexpr global<text, 0x3E>                        launcher_audio_name;
constexpr global<text, 0x42>                        launcher_pointer_name;
constexpr global<text, 0x46>                        launcher_video_name;
constexpr global<soundmap_descriptor, 0x4A>         launcher_new_soundmap;      // before the games changed it
constexpr global<pointer<u32>, 0x7A>                launcher_soundmap_buffer;   // where its buffer's address goes
constexpr global<i32, 0x86>                         launcher_extra_table_b;
constexpr global<i32, 0x8A>                         launcher_extra_table_a;
constexpr global<i32, 0x8E>                         launcher_line_table_b;
constexpr global<i32, 0x92>                         launcher_field_table_b;
constexpr global<i32, 0x96>                         launcher_line_table_a;
constexpr global<i32, 0x9A>                         launcher_field_table_a;
constexpr global<i32, 0x9E>                         launcher_soundmap;
constexpr global<u32, 0xA2>                         shared_block_module;
constexpr global<pointer<shared_game_block>, 0xA6>  shared_block;
constexpr global<i32, 0xAA>                         launcher_height;
constexpr global<i32, 0xAE>                         launcher_width;
constexpr global<u8, 0xB2>                          launcher_pointer_kind;
constexpr global<i8, 0xB4>                          launcher_pal;
constexpr global<i32, 0xB6>                         launcher_audio_path;
constexpr global<i32, 0xBA>                         launcher_pointer_path;
constexpr global<i32, 0xBE>                         launcher_video_path;
constexpr global<pointer<u16>, 0xC2>                launcher_drawing_map;       // begins with its id
constexpr global<pointer<text>, 0x562>              launcher_environment;
constexpr global<u32, 0x56A>                        launcher_more_memory_a;
constexpr global<u32, 0x56E>                        launcher_more_memory_b;
constexpr global<i32, 0x572>                        launcher_memory_b;
constexpr global<i32, 0x576>                        launcher_memory_a;
constexpr global<pointer<soundmap_descriptor>, 0x57A> launcher_descriptor;
constexpr global<array<text, 2>, 0x57E>             launcher_main_game;         // a program's name and arguments
constexpr global<array<text, 2>, 0x586>             launcher_space;
constexpr global<array<u32, 10>, 0x58E>             launcher_display_a;         // instructions
constexpr global<array<u32, 5>, 0x5B6>              launcher_display_b;
constexpr global<text, 0x5CA>                       shared_block_name;
constexpr global<array<text, 2>, 0x5CE>             launcher_animation;
constexpr global<text, 0x5D6>                       animation_params_name;
constexpr global<text, 0x5DA>                       saved_game_name;            // a digit in each tells the slot
constexpr global<text, 0x5DE>                       saved_game_kind;
constexpr global<text, 0x5E2>                       saved_game_title;
constexpr global<array<char, 20>, 0x5E6>            state_file_name;
constexpr global<array<text, 2>, 0x5FA>             launcher_nvram_manager;

constexpr u32 memory_b_size = 297688, memory_a_size = 361428;   // in bytes

// ---- what waits, or runs other programs

constexpr function<void(i32 signal)>                launcher_signal{launcher + 0x2F4};
constexpr function<void()>                          show_displays{launcher + 0x40A};
constexpr function<void()>                          request_shared_memory{launcher + 0x470};
constexpr function<void()>                          launcher_main{launcher + 0x8A2};
constexpr function<i32(pointer<text> arguments)>    run_program{launcher + 0x9CA};
constexpr function<void(i32 path, i32 field_table_a, i32 field_table_b, i32 line_table_a, i32 line_table_b,
                        pointer<pcb> play, i32 memory_a, i32 memory_b)>
                                                    run_animation{launcher + 0xD94};
constexpr function<i32(u32 size, text kind, i32 field_table, i32 line_table)>
                                                    make_room_for_save{launcher + 0x1144};
constexpr function<void()>                          save_to_nvram{launcher + 0x16EA};
constexpr function<void()>                          save_to_file{launcher + 0x18CC};

// The module's C library hands a program its arguments in the form that its start-up code expects, and makes the process
// with the routine that it is given for the purpose.
constexpr u32 fork_process = launcher + 0x4DDA;
constexpr function<i32(u32 fork, text name, pointer<text> arguments, pointer<text> environment, u32 memory,
                       i32 priority, i32 paths)>    start_process{launcher + 0x31FC};
inline auto start_program(pointer<text> arguments, i32 paths) { // its process, or -1
    return start_process(fork_process, arguments[0], arguments, launcher_environment, 0, 0, paths);
}

// ---- what is done at once

void open_video(pointer<text> name);
void open_pointer(pointer<text> name);
void open_audio(pointer<text> name);
void create_displays();
void request_memory_a(); // with the drawing map that goes with it
void return_memory_a();
void find_shared_block();
void fill_shared_block();
void load_from_nvram();
void load_from_file();
void clean_up();

void unload_all(text module); // however many links there are to it
i32 find_module(text name);   // loads it if need be; -1 when there is none
