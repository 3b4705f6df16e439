/*
 * Each turn carries out the hotkeys, runs the guest for a field, presents the picture and polls
 * the input for the next turn. The guest stops because host_end_field raises the flag that
 * disp_run_loop is given. The picture is copied, gets cursor, upscaling and message, and reaches
 * host_present, which counts it and waits for the end of the turn. That count also drives picture
 * files, the frame limit and the input script.
 */
#include "frontend/main_loop.h"

#include <cstdlib>
#include <cstring>

#include "frontend/capture.h"
#include "frontend/edition.h"
#include "frontend/hotkeys.h"
#include "frontend/input.h"
#include "frontend/osd.h"
#include "frontend/platform/platform.h"
#include "frontend/runahead.h"
#include "frontend/screen.h"
#include "frontend/settings.h"
#include "hd/upscaler.h"
#include "runtime/machine/dispatch.h"
#include "runtime/machine/host.h"
#include "runtime/machine/log.h"

// Before the main loop is active the flag stays false, and the guest runs on past the ends of
// fields.
void host_end_field() { field_stop_flag = main_loop_active; }

void host_run_field() {
    // The field before has left the flag set.
    field_stop_flag = false;
    disp_run_loop(field_stop_flag);
}

static void run_ordinary_turn() {
    skip_render = false;
    host_run_field();
    if constexpr (hd_edition) {
        hd_real_fields++;
        hd_reset_key_frames();
    }
    host_present_frame(frame_buffer, video_cursor_overlay);
}

void host_main_loop() {
    hd_settings_read();
    if constexpr (hd_edition) {
        hd_apply_options();
        // The cursor is drawn later, by host_present_frame on its own copy.
        defer_cursor = true;
        hd_upscale_init();
        log_message(1, "HD edition: upscaler %s, run-ahead %d, sprite interpolation %s",
                    hd_upscaler_name(hd_settings.upscaler), hd_settings.runahead,
                    hd_settings.interpolation ? "on" : "off");
    }
    if (invincible_flag) log_message(1, "invincibility on");

    main_loop_active = true;
    for (;;) {
        host_hotkeys();
        const bool looks_ahead = hd_edition && (hd_settings.runahead > 0 || hd_settings.interpolation);
        // When hd_runahead_field returns false, the ordinary turn takes its place.
        if (!looks_ahead || !hd_runahead_field()) run_ordinary_turn();
        host_poll_input();
    }
}

void host_present_frame(const u32 *picture, const cursor_overlay &cursor) {
    // The picture may have been built in present_buffer itself, and memcpy must not copy a buffer
    // onto itself.
    if (picture != present_buffer) std::memcpy(present_buffer, picture, sizeof present_buffer);
    hd_picture shown = {present_buffer, frame_width, frame_height};
    if constexpr (hd_edition) {
        video_draw_cursor(present_buffer, cursor);
        shown = hd_upscale_frame(present_buffer, frame_width, frame_height, hd_settings.upscaler);
    }
    // Drawn after the upscaling, so the letters do not pass through the upscaler.
    host_osd_draw(shown.pixels, shown.width, shown.height, host_seen_part(shown.width, shown.height));
    host_present(shown.pixels, shown.width, shown.height);
}

// The environment can ask for some pictures as files, "first-last", beside those of --dump.
static bool is_to_be_dumped(u64 number) {
    struct picture_range {
        long long first = -1, last = -1;
    };
    // The environment is read once, at the first call that gets here. Without the variable, first
    // stays -1 and no number is in range.
    static const picture_range range = [] {
        picture_range asked;
        if (const char *text = std::getenv("VX_DUMP_RANGE")) std::sscanf(text, "%lld-%lld", &asked.first, &asked.last);
        return asked;
    }();
    const auto n = static_cast<long long>(number);
    // Testing dump_every first avoids a division by zero.
    return (dump_every && n % dump_every == 0) || (range.first >= 0 && range.first <= n && n <= range.last);
}

double host_pace(double now) {
    constexpr double longest_stall_to_catch_up = 0.25;
    static double turn_end = -1; // long ago
    if (now - turn_end > longest_stall_to_catch_up) turn_end = now;
    // The step is added to the last end, not to now, so short delays are made up: with an end at
    // 10.0 and now at 10.1 this gives 10.017, which has passed, and there is no wait. At 10.3 the
    // count starts afresh from now.
    return turn_end += 1.0 / 60;
}

// Sleeping is exact to a millisecond or so; the rest is spent watching the clock.
static void wait_until(double time) {
    for (double now; (now = platform_seconds()) < time;)
        if (time - now > 0.002) platform_sleep(time - now - 0.001);
}

void host_present(const u32 *picture, int width, int height) {
    // Headless runs count too, since the limit and the script go by this number.
    const u64 number = ++host_field_count;
    if (is_to_be_dumped(number)) host_dump_bmp(picture, width, height, number);

    if (frames_limit && number >= static_cast<u64>(frames_limit)) {
        video_dump_state();
        if (headless) log_ram_dump();
        log_message(1, "reached %d fields, exiting", frames_limit);
        std::exit(0);
    }
    if (headless) return;
    host_show(picture, width, height);
    if (!tab_held) wait_until(host_pace(platform_seconds()));
}
