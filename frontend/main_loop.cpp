#include "frontend/main_loop.h"

#include <cstdlib>

#include "frontend/hotkeys.h"
#include "frontend/input.h"
#include "runtime/machine/dispatch.h"
#include "runtime/machine/host.h"
#include "runtime/machine/log.h"

void host_end_field() { field_stop_flag = main_loop_active; }

void host_run_field() {
    field_stop_flag = false;
    disp_run_loop(field_stop_flag);
}

void host_main_loop() {
    main_loop_active = true;
    for (;;) {
        host_hotkeys();
        host_run_field();
        host_present_frame(frame_buffer, video_cursor_overlay);
        host_poll_input();
    }
}

void host_present_frame(const u32 *picture, const cursor_overlay &) {
    host_present(picture, frame_width, frame_height);
}

void host_present(const u32 *, int, int) {
    host_field_count++;
    if (!frames_limit || host_field_count < static_cast<u64>(frames_limit)) return;
    log_message(1, "reached %d fields, exiting", frames_limit);
    std::exit(0);
}
