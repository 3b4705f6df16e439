// The calls of the CD-i drivers: display tables, graphics cursor, pointer, sound and real-time play. Like all system
// calls they return -1 when they fail, else 0 or what is said. The names in capitals are the platform's.
#pragma once
#include <span>

#include "guest/abi/modules.h"
#include "guest/library/instructions.h"
#include "guest/library/system_calls.h"
#include "runtime/drivers/codes.h"
#include "runtime/drivers/records.h"

// Two 16-bit numbers in one register.
constexpr u32 both(i32 high, i32 low) { return static_cast<u32>(high) << 16 | (low & 0xFFFF); }

// A driver finds the path in D0, the arguments behind it in D3 and so on, and a guest address in A0.
template <template <class> class Call, class Signature> struct status_call;
template <template <class> class Call, class... Arguments>
struct status_call<Call, i32(i32, Arguments...)> : Call<i32(i32, Arguments...)> {
    constexpr status_call(u32 code, u32 function, os9_register result = nowhere)
        : Call<i32(i32, Arguments...)>{
              {I_SetStt, {D0}, result, code, function}
    } {
        int next = D3, i = 1;
        ((this->places[i++] = guest::guest_address<Arguments> ? A0 : os9_register(next++)), ...);
    }
};
template <class Signature> using device_call = status_call<system_call, Signature>;
template <class Signature> using sound_call = status_call<waiting_call, Signature>; // a signal may come at once

// clang-format off

// ---- display. A field table is run at the start of every field, a line table line by line. They hold instructions.
// Planes are 0 for A and 1 for B. What creates a table returns its id.

constexpr device_call<i32(i32 path, i32 plane, i32 entries, i32 resolution)>    create_field_table{SS_DC, DC_CrFCT, D0};
constexpr device_call<i32(i32 path, i32 table)>                                 delete_field_table{SS_DC, DC_DlFCT};
constexpr device_call<i32(i32 path, i32 table, i32 first, i32 count, pointer<u32> to)>
                                                                                read_field_table{SS_DC, DC_RdFCT};
constexpr device_call<i32(i32 path, i32 table, i32 first, i32 count, pointer<u32> from)>
                                                                                write_field_table{SS_DC, DC_WrFCT};
constexpr device_call<i32(i32 path, i32 table, i32 entry, u32 instruction)>     write_field_entry{SS_DC, DC_WrFI};

i32 write_field_program(i32 path, i32 table, i32 first, std::span<const u32> instructions); // of ours
i32 write_row_program(i32 path, i32 table, i32 row, i32 first_column, std::span<const u32> instructions);

// Two display lines share a row, unless the table has full resolution.
constexpr device_call<i32(i32 path, i32 plane, i32 lines, i32 full_resolution)> create_line_table{SS_DC, DC_CrLCT, D0};
constexpr device_call<i32(i32 path, i32 table)>                                 delete_line_table{SS_DC, DC_DlLCT};
constexpr device_call<i32(i32 path, i32 table, i32 line, i32 column, u32 instruction)>
                                                                                write_line_entry{SS_DC, DC_WrLI};
constexpr device_call<i32(i32 path, i32 table, i32 line, i32 column, i32 lines, i32 columns)>
                                                                                clear_lines{SS_DC, DC_Nop};
constexpr device_call<i32(i32 path, i32 table, i32 row, i32 column, i32 rows, i32 columns, pointer<u32> to)>
                                                                                read_rows{SS_DC, DC_RdLRow, D0};
constexpr device_call<i32(i32 path, i32 table, i32 row, i32 column, i32 rows, i32 columns, pointer<u32> from)>
                                                                                write_rows{SS_DC, DC_WrLRow};

// A table goes on at a line of another one.
constexpr device_call<i32(i32 path, i32 field_table, i32 table, i32 line)>      link_field_table{SS_DC, DC_FLnk};
constexpr device_call<i32(i32 path, i32 table, i32 line, i32 next_table, i32 next_line)>
                                                                                link_line{SS_DC, DC_LLnk};

constexpr device_call<i32(i32 path, i32 field_table_a, i32 field_table_b)>      show_display{SS_DC, DC_Exec};
constexpr device_call<i32(i32 path, i32 signal, i32 count)>                     ask_for_line_signal{SS_DC, DC_SSig};
constexpr device_call<i32(i32 path)>                                            cancel_line_signal{SS_DC, DC_Relea};

constexpr device_call<i32(i32 path, i32 on)>                                    set_interlace{SS_DC, DC_Intl};
constexpr device_call<i32(i32 path, i32 on)>                                    set_compatibility{SS_DC, DC_SetCmp};

// What creates a map returns its address. It begins with the map's id.
i32 create_drawing_map(i32 path, i32 plane, i32 kind, i32 width, i32 height, i32 options);
constexpr device_call<i32(i32 path, i32 id)>                                    delete_drawing_map{SS_DM, DM_Delet};

// ---- graphics cursor and pointer, in a picture of 768 x 480

constexpr device_call<i32(i32 path)>                                            show_cursor{SS_GC, GC_Show};
constexpr device_call<i32(i32 path)>                                            hide_cursor{SS_GC, GC_Hide};
constexpr device_call<i32(i32 path, u32 colour)>                                colour_cursor{SS_GC, GC_Col};
constexpr device_call<i32(i32 path, u32 times)>                                 blink_cursor{SS_GC, GC_Blnk};
i32 place_cursor(i32 path, i32 x, i32 y);
i32 set_cursor_origin(i32 path, i32 x, i32 y);
i32 shape_cursor(i32 path, i32 hot_x, i32 hot_y, i32 width, i32 rows, i32 mode, pointer<u16> pattern);

i32 read_pointer(i32 path, pointer<i32> buttons, pointer<i32> x, pointer<i32> y); // button 1 is bit 0
i32 place_pointer(i32 path, i32 x, i32 y);
constexpr device_call<i32(i32 path, i32 mode)>                                  set_pointer_mode{SS_PT, PT_Mode};

// ---- sound and real-time play, which begins at the path's position

// Four attenuations in decibels: left to left, left to right, right to right, right to left.
constexpr sound_call<i32(i32 path, u32 levels)>                                 set_attenuation{SC_Atten, 0};

// Creating a soundmap returns its id and leaves the address of its sound groups at `buffer`.
constexpr function<i32(i32 path, i32 coding, i32 groups, pointer<u32> buffer)>  create_soundmap{library + 0x700};
pointer<soundmap_descriptor> find_soundmap(i32 path, i32 id); // null when there is none
constexpr sound_call<i32(i32 path, i32 id, pointer<soundmap_status_block> status)>
                                                                                play_soundmap{SS_SM, SM_Out};

constexpr sound_call<i32(i32 path, pointer<pcb> play)>                          play_file{SS_Play, 0};
constexpr sound_call<i32(i32 path)>                                             stop_play{SS_Abort, 0};
