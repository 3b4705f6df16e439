// A field of video: 60 times a second the display programs run, and 240 lines are decoded and mixed.
#include "runtime/drivers/video.h"

#include <algorithm>
#include <span>

#include "runtime/drivers/video_state.h"
#include "runtime/machine/devices.h"
#include "runtime/machine/host.h"
#include "runtime/machine/os9.h"

// Puts tables, registers and picture into the starting state. The line signal's count of -1 means
// that none is asked for, and the pointer starts in the middle: 384 of 768 across, 240 of 480
// half-lines down.
void video_init() {
    for (fct &table : video_fct) table = {};
    for (lct &table : video_lct) table = {};
    video = {};
    for (plane_regs &plane : video.regs.planes) plane.weight = 63;
    video.line_signal = {.code = 0, .count = -1, .pid = 1, .reserved = 0};
    video.pointer = {.x = 384, .y = 240, .signal = 0, .pid = 1, .button1 = 0, .button2 = 0};
    std::ranges::fill(frame_buffer, 0);
    video_line_info = {};
    video_cursor_overlay = {};
}

// ---- display programs

struct line_program {
    i32 lct, row; // for the next line
};

// Runs the plane's field table once and returns the line table it links to. Without a table it
// returns id 0, which the create calls do not hand out.
static line_program run_field_program(int plane) {
    video.regs.planes[plane].reloaded = 0;
    const fct *table = table_in_use(video_fct, video.exec_fct[plane]);
    if (!table) return {0, 0};
    for (i32 i = 0; i < table->length; i++) video_exec_instr(plane, table->entries[i]);
    return {table->linked_lct, table->linked_row};
}

// A link takes effect with the next line, so that tables linked in a circle only repeat.
static void run_line_program(int plane, line_program &program) {
    const lct *table = table_in_use(video_lct, program.lct);
    if (!table) return;
    // A row beyond the table runs nothing but is still counted, so the registers keep what earlier
    // lines set.
    line_program next = {program.lct, program.row + 1};
    if (program.row >= 0 && program.row < table->rows) {
        const u32 *row = &table->entries[program.row * lct_columns];
        for (u32 word : std::span(row, lct_columns)) {
            // The link holds the table in bits 12 to 23 and the row in bits 0 to 11: low bits
            // 0x005003 mean table 5, row 3. The rest of this row still runs.
            if (is_dc_link(word)) next = {static_cast<i32>(word >> 12 & 0xFFF), static_cast<i32>(word & 0xFFF)};
            else video_exec_instr(plane, word);
        }
    }
    program = next;
}

// ---- signals

// The guest asked to be told of a line: one whose program has a signal instruction.
static void send_line_signal() {
    // The count says how many signal instructions to let pass: with 2, the third one sends the
    // signal. That leaves -1, so it is sent once for each request.
    auto &signal = video.line_signal;
    for (i32 i = 0; i < video.regs.signal_count && signal.count >= 0; i++)
        if (signal.count-- == 0) os9_queue_signal(signal.pid, signal.code);
}

// ---- the field

static void draw_line(int y, bool displaying) {
    // A skipped picture leaves the frame buffer as it was, but the planes still step over the
    // line.
    if (skip_render) {
        if (displaying)
            for (int plane : {0, 1}) video_skip_line(plane);
    } else if (displaying) {
        for (int plane : {0, 1}) video_decode_line(plane);
        video_mix_line(y);
    } else {
        std::fill_n(frame_buffer + y * frame_width, frame_width, 0);
    }
}

// Takes apart the byte that video_field packs: image coding in the low nibble, run-length bits in
// the high one.
bool video_line_is_clut8(int y) {
    const u32 coding = video_line_info.coding[y];
    return (coding & 15) == coding_clut8 && coding >> 4 != run_length;
}

// Runs both field programs before any line, and both planes' line programs before the line is
// drawn, so a line shows the registers its own row has set.
void video_field() {
    pointer_field();

    video.regs.signal_count = 0;
    line_program programs[2];
    for (int plane : {0, 1}) programs[plane] = run_field_program(plane);
    const bool displaying = video.exec_fct[0] > 0 || video.exec_fct[1] > 0;
    for (int y = 0; y < frame_height; y++) {
        for (int plane : {0, 1}) run_line_program(plane, programs[plane]);
        // Noted before draw_line works on the planes, so that the address is where the line
        // begins.
        const plane_regs &a = video.regs.planes[0];
        video_line_info.address[y] = a.line_address;
        video_line_info.coding[y] = (a.display & run_length_mask) << 4 | plane_coding(video.regs, 0);
        draw_line(y, displaying);
    }

    // Only now, after all lines, is the field's number of signal instructions complete.
    send_line_signal();
    video.field_counter++;
    os9_signal_line_event();
    video_cursor_field();
}
