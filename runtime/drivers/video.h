// The video driver: display programs, the two image planes, the picture they make, the pointer and the graphics cursor.
#pragma once
#include "runtime/machine/cpu.h"

struct save_stream;

constexpr int frame_width = 768, frame_height = 240;
inline u32 frame_buffer[frame_width * frame_height]; // 0x00RRGGBB, the top row first

void video_init();
void video_state_io(save_stream &stream);
void video_dump_state(); // video_state.txt in the data folder

// Where plane A's data of each line of the last field began, and how it is coded: with run lengths or without in the high
// nibble, the image coding in the low one.
struct video_line_table {
    u32 address[frame_height];
    u8 coding[frame_height];
};
inline video_line_table video_line_info;
bool video_line_is_clut8(int y); // each byte is a pixel's place in the colour table
u32 video_clut_rgb(int index);

// The graphics cursor of the last field, ready to be drawn.
struct cursor_overlay {
    i32 visible;
    i32 x, y; // y in half-lines
    i32 pixel_width, line_step;
    i32 rows;
    u32 colour;
    u16 pattern[32]; // bit 15 is the leftmost pixel
};
inline cursor_overlay video_cursor_overlay;
void video_draw_cursor(u32 *frame, const cursor_overlay &cursor);
