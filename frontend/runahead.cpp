#include "frontend/runahead.h"

#include <algorithm>
#include <cstdlib>

#include "frontend/main_loop.h"
#include "frontend/save_state.h"
#include "frontend/settings.h"
#include "hd/block_search.h"
#include "hd/sprite_layer.h"
#include "runtime/machine/host.h"
#include "runtime/machine/log.h"
#include "runtime/machine/os9.h"

constexpr int farthest_lookahead = 16, lookahead_fields_a_turn = 6;

// The machine after its last real field, and where an unfinished look-ahead goes on.
static save_stream runahead_snapshot, lookahead_snapshot;

// The picture that is shown as long as the game holds it, and the one that will follow.
static u32 key_picture_a[frame_width * frame_height], key_picture_b[frame_width * frame_height];
static sprite_layer sprite_layer_a, sprite_layer_b;

// What is known of them. Fields are counted as real ones: with run-ahead, the shown one is ahead of the machine.
constexpr i64 none = -1;
enum interpolation_method { not_analysed, by_sprite_layer, by_block_search };
struct hold_state {
    i64 key_field_a = none;     // the first field that shows A
    i64 key_field_b = none;     // the first field that will show B
    i64 static_until = none;    // B does not come before
    i64 lookahead_field = none; // of the machine in lookahead_snapshot
    pointer_input lookahead_input{};
    interpolation_method method = not_analysed;
};
static hold_state hold;

void hd_reset_key_frames() { hold = {}; }

// ---- fields that are rolled back

static void run_ahead(int fields) {
    for (int i = 1; i <= fields; i++) {
        skip_render = i < fields;
        host_run_field();
    }
    skip_render = false;
}

static void roll_back() {
    runahead_shadow = false;
    if (const int error = save_restore_mem(runahead_snapshot))
        log_fatal("run-ahead: snapshot restore failed (error %d at %u of %u)", error,
                  static_cast<u32>(runahead_snapshot.position), static_cast<u32>(runahead_snapshot.data.size()));
}

// ---- key pictures

static bool shows(const u32 *picture) { return std::equal(std::begin(frame_buffer), std::end(frame_buffer), picture); }

static void take_key_picture(u32 *picture, sprite_layer &layer) {
    std::copy(std::begin(frame_buffer), std::end(frame_buffer), picture);
    if (hd_settings.interpolation) hd_sprite_extract(layer, picture, sprite_layer_a);
}

static void hold_picture(i64 field) {
    if (hold.key_field_a != none && shows(key_picture_a)) return;
    take_key_picture(key_picture_a, sprite_layer_a);
    hold = {.key_field_a = field, .lookahead_input = hold.lookahead_input};
}

// Looks for the next picture, some fields in every turn.
static void look_ahead(i64 shown_field) {
    const bool input_changed = host_pointer_input != hold.lookahead_input;
    if (!input_changed && (hold.key_field_b > shown_field || hold.static_until > shown_field)) return;

    const bool goes_on = !input_changed && hold.key_field_b == none && hold.lookahead_field > shown_field;
    i64 field = goes_on ? hold.lookahead_field : shown_field;
    hold = {.key_field_a = hold.key_field_a, .lookahead_input = host_pointer_input};
    if (goes_on && save_restore_mem(lookahead_snapshot)) return; // begins again in the next turn

    for (int i = 0; i < lookahead_fields_a_turn && field - shown_field < farthest_lookahead; i++) {
        host_run_field();
        field++;
        if (shows(key_picture_a)) continue;
        take_key_picture(key_picture_b, sprite_layer_b);
        hold.key_field_b = field;
        return;
    }
    if (field - shown_field >= farthest_lookahead) hold.static_until = field;
    else if (save_snapshot_mem(lookahead_snapshot) == 0) hold.lookahead_field = field;
}

// ---- in-between pictures

static void analyse_pair() {
    hold.method = hd_sprite_match(sprite_layer_a, sprite_layer_b) ? by_sprite_layer : by_block_search;
    if (hold.method == by_block_search) hd_block_motion(key_picture_a, key_picture_b);
    if (!std::getenv("VX_INTERP_LOG")) return;

    const int layers = sprite_layer_a.valid + sprite_layer_b.valid;
    constexpr const char *searches[] = {"block search", "block search (one layer)", "block search (layers differ)"};
    log_message(1, "interpolate fields %lld..%lld: %s (%s)", static_cast<long long>(hold.key_field_a),
                static_cast<long long>(hold.key_field_b),
                hold.method == by_sprite_layer ? "sprite layer" : searches[layers], sprite_reason);
}

static const u32 *picture_at(i64 field) {
    const i64 since_a = field - hold.key_field_a, from_a_to_b = hold.key_field_b - hold.key_field_a;
    if (!hd_settings.interpolation || hold.key_field_b == none || since_a == 0) return key_picture_a;

    if (hold.method == not_analysed) analyse_pair();
    const float moment = static_cast<float>(since_a) / static_cast<float>(from_a_to_b);
    if (hold.method == by_sprite_layer)
        hd_sprite_render(present_buffer, key_picture_a, sprite_layer_a, sprite_layer_b, moment);
    else hd_block_render(present_buffer, key_picture_a, key_picture_b, moment);
    return present_buffer;
}

// ---- the turn

int hd_runahead_field() {
    if (!os9_have_process()) return 0;
    const int ahead = hd_settings.runahead;

    skip_render = ahead > 0;
    host_run_field();
    skip_render = false;
    hd_real_fields++;
    if (save_snapshot_mem(runahead_snapshot)) {
        host_present_frame(frame_buffer, video_cursor_overlay);
        return 1;
    }

    runahead_shadow = true;
    run_ahead(ahead);
    const cursor_overlay cursor = video_cursor_overlay;
    const i64 shown_field = hd_real_fields + ahead;
    hold_picture(shown_field);
    if (hd_settings.interpolation) look_ahead(shown_field);
    roll_back();

    host_present_frame(picture_at(shown_field), cursor);
    return 1;
}
