// The pointer: an absolute position that the player's hand moves, with two buttons. It is a device of its own, and the
// video path answers its calls too.
#include <algorithm>

#include "runtime/drivers/video.h"
#include "runtime/drivers/video_state.h"
#include "runtime/machine/devices.h"
#include "runtime/machine/host.h"
#include "runtime/machine/log.h"
#include "runtime/machine/os9.h"

static u32 word(u32 value) { return value & 0xFFFF; }

int ptr_getstat(u32 code) {
    const u32 function = word(cpu.d[2]);
    if (code != SS_PT || function != PT_Coord) {
        log_message(1, "PTR getstat %x fn %x", code, function);
        return os9_unknown_service;
    }
    const auto &pointer = video.pointer;
    cpu.d[0] = 0x8000 | (host_pointer_input.button2 != 0) << 1 | (host_pointer_input.button1 != 0);
    cpu.d[1] = word(pointer.x) << 16 | word(pointer.y);
    return 0;
}

int ptr_setstat(u32 code) {
    const u32 function = word(cpu.d[2]), d3 = cpu.d[3];
    auto &pointer = video.pointer;
    switch (code == SS_PT ? function : ~0u) {
    case PT_SSig: pointer.signal = word(d3), pointer.pid = os9_current_pid(); return 0;
    case PT_Relea: pointer.signal = 0; return 0;
    case PT_Pos: pointer.x = static_cast<i16>(d3 >> 16), pointer.y = static_cast<i16>(d3); return 0;
    case PT_Mode: return 0;
    }
    log_message(1, "PTR setstat %x fn %x", code, function);
    return os9_unknown_service;
}

// The guest hears of every movement, even against the edge of the screen, and of every change of a button.
void pointer_field() {
    const auto [dx, dy, button1, button2] = host_pointer_input;
    auto &pointer = video.pointer;
    pointer.x = std::clamp(pointer.x + dx, 0, frame_width - 1);
    pointer.y = std::clamp(pointer.y + dy, 0, 2 * frame_height - 1);
    if (pointer.signal && (dx || dy || button1 != pointer.button1 || button2 != pointer.button2))
        os9_queue_signal(pointer.pid, pointer.signal);
    pointer.button1 = button1, pointer.button2 = button2;
}
