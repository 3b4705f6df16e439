// The display controller's own state, and what the video driver's files ask of one another.
//
// A picture is made of two image planes, A and B. Each has a display program of 32-bit instructions: its field control
// table runs once before the first line, and from there line control tables take over, a row of eight instructions for
// each line. Instructions set the registers below, and the registers say how the bytes at a plane's line address become
// pixels and how the pixels of both planes are mixed.
//
//     video.cpp               a field, from the display programs to the signals
//     video_instructions.cpp  what each instruction does       video_calls.cpp   how the guest writes and starts them
//     video_decode.cpp        from bytes to pixels             video_mix.cpp     from both planes' pixels to the picture
//     pointer.cpp             the pointer                      video_cursor.cpp  the graphics cursor
//     video_save.cpp          saved states
#pragma once
#include <vector>

#include "runtime/drivers/codes.h"
#include "runtime/machine/cpu.h"

struct plane_regs {
    u32 line_address; // of the next line's data
    i32 reloaded;     // the line address was set in this field
    u32 display;      // display_parameters
    i32 weight;       // 0 to 63
    i32 mosaic_factor, mosaic_on;
    u32 key, key_mask; // the colour that can be transparent, and its bits that do not count
    u32 dyuv_start;    // Y bits 16-23, U 8-15, V 0-7
    u32 clut_bank;     // which 64 colours the instructions for colours load
};

struct video_regs {
    u32 clut[256]; // 0x00RRGGBB, black at 16 and white at 235
    u32 icm;       // image coding
    u32 tcr;       // transparency
    u32 plane_order;
    u32 backdrop;
    u32 regions[8];
    plane_regs planes[2];
    i32 signal_count; // signal instructions executed in this field
};

enum display_parameters : u32 {
    run_length_mask = 3,
    run_length = 2,
    clut4_width_mask = 3 << 8,
    clut4_768_pixels = 1 << 8,
};
enum image_coding : u32 {
    coding_off = 0,
    coding_clut8 = 1, // on plane B: RGB555
    coding_clut7 = 3,
    coding_clut7_either_half = 4,
    coding_dyuv = 5,
    coding_clut4 = 11,
    icm_regions_by_number = 1 << 19, // regions 0 to 3 work on flag 0, the others on flag 1
    icm_upper_half = 1 << 22,        // for coding 4
};
inline u32 plane_coding(const video_regs &regs, int plane) { return regs.icm >> 8 * plane & 15; }

// The graphics cursor as the guest set it.
struct gc_state {
    i32 shown;
    u32 mode;
    i32 x, y, hotspot_x, hotspot_y;
    i32 width, rows;
    i32 origin_x, origin_y;
    u32 colour, blink;
    u16 pattern[32];
};

// All that is of fixed size, in the order in which saved states hold it.
struct video_state {
    i32 exec_fct[2]; // whose programs run, as DC_Exec named them
    struct {
        i32 code;
        i32 count; // signal instructions to let pass; -1: off
        i32 pid;
        i32 reserved;
    } line_signal;
    video_regs regs;
    gc_state cursor;
    u32 field_counter;
    u32 drawing_maps[16]; // guest addresses; 0 is free, and the first is never used
    struct {
        i32 x, y; // y in half-lines
        i32 signal, pid;
        i32 button1, button2; // in the last field
    } pointer;
};
static_assert(sizeof(video_state) == 24 + 1156 + 112 + 4 + 64 + 24);
inline video_state video;

// ---- the tables of instructions

constexpr int lct_columns = 8;

// In a line control table: the next line goes on in another row.
constexpr u32 dc_link(i32 lct, i32 row) { return 0x2 << 28 | lct << 12 | row; }
constexpr bool is_dc_link(u32 word) { return word >> 28 == 0x2; }

struct fct_head {
    i32 in_use;
    i32 plane; // as the guest named it; a table runs for the plane that DC_Exec gives it
    i32 length;
    i32 resolution;
    i32 linked_lct, linked_row;
};
struct lct_head {
    i32 in_use, plane, rows;
    i32 full_resolution; // else the guest counts two lines for each row
};
struct fct : fct_head {
    std::vector<u32> entries; // one more than its length
};
struct lct : lct_head {
    std::vector<u32> entries; // row by row
};
inline fct video_fct[32]; // the first of either kind is never used
inline lct video_lct[64];

template <class Table, int Count> Table *table_in_use(Table (&tables)[Count], i32 id) {
    return id > 0 && id < Count && tables[id].in_use ? &tables[id] : nullptr;
}
void video_lct_write(i32 id, i32 row, i32 column, u32 word);

// ---- a field, step by step

void pointer_field();
void video_exec_instr(int plane, u32 word);
void video_skip_line(int plane); // only moves on to the next line's data
void video_decode_line(int plane);
void video_mix_line(int line);
void video_cursor_field();

struct decoded_line {
    int width; // 384: each pixel covers two of the picture; 768; or 0: the plane is off
    alignas(16) u32 pixels[768];
};
constexpr u32 transparency_bit = 1 << 24; // of a decoded pixel; the colour lies below it
inline decoded_line video_decoded[2];

int video_cursor_setstat(); // SS_GC
