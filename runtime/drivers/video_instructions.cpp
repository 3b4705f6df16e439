// The display controller's instructions: the high byte says what to do, the other three with which value.
#include "runtime/drivers/video_state.h"

enum opcode : u8 {
    start_line = 0x40,  // to 0x4F: the line address
    signal = 0x60,      // to 0x6F
    set_display = 0x78, // to 0x7F
    set_colour = 0x80,  // to 0xBF: one colour of the bank

    // Each of these belongs to one plane, and does nothing in the other's program.
    set_coding = 0xC0,
    set_transparency = 0xC1,
    set_plane_order = 0xC2,
    set_bank = 0xC3, // this one belongs to both
    set_key_a = 0xC4,
    set_key_b = 0xC6,
    set_key_mask_a = 0xC7,
    set_key_mask_b = 0xC9,
    set_dyuv_start_a = 0xCA,
    set_dyuv_start_b = 0xCB,
    set_region = 0xD0, // to 0xD7
    set_backdrop = 0xD8,
    set_mosaic_a = 0xD9,
    set_mosaic_b = 0xDA,
    set_weight_a = 0xDB,
    set_weight_b = 0xDC,
};

static bool belongs_to_plane_b(u32 op) {
    return op == set_key_b || op == set_key_mask_b || op == set_dyuv_start_b || op == set_mosaic_b ||
           op == set_weight_b;
}

void video_exec_instr(int plane, u32 word) {
    video_regs &regs = video.regs;
    plane_regs &own = regs.planes[plane];
    const u32 op = word >> 24, value = word & 0xFFFFFF;

    if (op < set_coding) {
        if (op >= set_colour) regs.clut[(own.clut_bank & 3) * 64 + op - set_colour] = value;
        else if (op >= set_display) own.display = value;
        else if (op >> 4 == signal >> 4) regs.signal_count++;
        else if (op >> 4 == start_line >> 4) own.line_address = value, own.reloaded = 1;
        return;
    }
    if (op != set_bank && belongs_to_plane_b(op) != (plane == 1)) return;
    switch (op) {
    case set_coding: regs.icm = value; break;
    case set_transparency: regs.tcr = value; break;
    case set_plane_order: regs.plane_order = value; break;
    case set_bank: own.clut_bank = value & 3; break;
    case set_key_a:
    case set_key_b: own.key = value; break;
    case set_key_mask_a:
    case set_key_mask_b: own.key_mask = value; break;
    case set_dyuv_start_a:
    case set_dyuv_start_b: own.dyuv_start = value; break;
    case set_backdrop: regs.backdrop = value & 15; break;
    case set_mosaic_a:
    case set_mosaic_b: own.mosaic_factor = value & 0xFF, own.mosaic_on = value >> 23; break;
    case set_weight_a:
    case set_weight_b: own.weight = value & 0x3F; break;
    default:
        if (op >> 3 == set_region >> 3) regs.regions[op & 7] = value;
    }
}
