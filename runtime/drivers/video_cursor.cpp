// The graphics cursor: a pattern of one colour over the finished picture.
#include <algorithm>

#include "runtime/drivers/video.h"
#include "runtime/drivers/video_state.h"
#include "runtime/machine/host.h"
#include "runtime/machine/log.h"

// Setstat calls take their arguments from the guest's registers and only change the cursor state
// in video.cursor. Each call of video_cursor_field turns that state into an overlay with final
// position, scale, colour and blink phase. video_draw_cursor reads nothing but the overlay, so a
// change shows only once the next field has rebuilt it.
constexpr int pattern_rows = std::size(gc_state{}.pattern);

// Position, hotspot and origin come as two words in one register.
static i32 high_word(u32 pair) { return static_cast<i16>(pair >> 16); }
// The cast to i16 keeps the sign: 0xFFFF gives -1.
static i32 low_word(u32 pair) { return static_cast<i16>(pair); }

static void set_pattern(gc_state &cursor) {
    cursor.hotspot_x = high_word(cpu.d[3]), cursor.hotspot_y = low_word(cpu.d[3]);
    cursor.mode = cpu.d[5] & 0xFFFF;
    cursor.width = high_word(cpu.d[4]);
    // Only the upper end is limited here; a negative count copies nothing and becomes 0 in
    // video_cursor_field.
    cursor.rows = std::min(low_word(cpu.d[4]), pattern_rows);
    // Rounded up to whole words: a width of 17 gives 2, so rows lie 4 bytes apart.
    const i32 words_per_row = (cursor.width + 15) / 16; // of which the first is kept
    for (i32 i = 0; i < cursor.rows; i++)
        cursor.pattern[i] = words_per_row ? load<u16>(cpu.a[0] + words_per_row * i * 2) : 0;
}

int video_cursor_setstat() {
    const u32 function = cpu.d[2] & 0xFFFF, d3 = cpu.d[3];
    gc_state &cursor = video.cursor;
    if (log_level >= 2) log_message(2, "GC fn %x d3=%08x", function, d3);
    switch (function) {
    case GC_Pos: cursor.x = high_word(d3), cursor.y = low_word(d3); break;
    case GC_Show: cursor.shown = 1; break;
    case GC_Hide: cursor.shown = 0; break;
    case GC_Ptn: set_pattern(cursor); break;
    case GC_Col: cursor.colour = d3; break;
    case GC_Org: cursor.origin_x = high_word(d3), cursor.origin_y = low_word(d3); break;
    case GC_Blnk: cursor.blink = d3 & 0xFFFF; break;
    }
    return 0;
}

// Blink times count in units of 12 fields: first it is on, then off.
static bool is_lit(u32 blink) {
    const u32 off = blink & 0x7F, on = blink >> 8 & 0x7F;
    // With off and on both 0 this also keeps the modulo below from dividing by zero. On 2, off 1
    // is lit for 24 fields of 36.
    const bool steady = off == 0 || blink & 0x8000;
    return steady || video.field_counter % ((on + off) * 12) < on * 12;
}

static u32 cursor_colour(u32 word) {
    // Bit 31 picks the intensity for all three components: 0x80800080 becomes 0xFF00FF, and
    // 0x00800080 becomes 0x7F007F.
    const u32 intensity = word >> 31 ? 0xFF : 0x7F;
    return (word >> 23 & 1) * intensity << 16 | (word >> 15 & 1) * intensity << 8 | (word >> 7 & 1) * intensity;
}

void video_cursor_field() {
    const gc_state &cursor = video.cursor;
    cursor_overlay &overlay = video_cursor_overlay;
    overlay.visible = cursor.shown && is_lit(cursor.blink);
    overlay.x = cursor.x - cursor.hotspot_x + cursor.origin_x;
    overlay.y = cursor.y - cursor.hotspot_y + cursor.origin_y;
    overlay.pixel_width = cursor.mode == 0 ? 2 : 1;
    overlay.line_step = cursor.mode == 2 ? 1 : 2;
    overlay.rows = std::clamp(cursor.rows, 0, pattern_rows);
    overlay.colour = cursor_colour(cursor.colour);
    std::ranges::copy(cursor.pattern, overlay.pattern);
    // The overlay is filled in even when nothing is drawn here.
    if (!defer_cursor && !skip_render) video_draw_cursor(frame_buffer, overlay);
}

void video_draw_cursor(u32 *frame, const cursor_overlay &cursor) {
    if (!cursor.visible) return;
    for (i32 i = 0; i < cursor.rows; i++) {
        const i32 line = (i * cursor.line_step + cursor.y) / 2;
        if (line < 0 || line >= frame_height) continue;
        for (i32 x = 0; x < 16 * cursor.pixel_width; x++) {
            const i32 at = cursor.x + x;
            // The leftmost pixel is bit 15; at double width, x = 4 and 5 both test bit 13.
            const bool set = cursor.pattern[i] << x / cursor.pixel_width & 0x8000;
            if (set && at >= 0 && at < frame_width) frame[line * frame_width + at] = cursor.colour;
        }
    }
}
