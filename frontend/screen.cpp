#include "frontend/screen.h"

#include <cstdlib>

#include "frontend/edition.h"
#include "frontend/platform/platform.h"
#include "frontend/platform/window.h"
#include "frontend/settings.h"
#include "runtime/machine/host.h"
#include "runtime/machine/log.h"

static bool direct3d_active;

void host_window_init() {
    if (headless) return;
    host_settings_read();

    const int suitable_height = platform_screen_height() * 3 / 4;
    window_size size = {suitable_height * 16 / 9, suitable_height};
    if (asked_width > 0) size = {asked_width, asked_height > 0 ? asked_height : 720};
    if (!platform_open_window(program_title, size)) return;

    direct3d_active = !gdi_only && platform_start_direct3d();
    const bool fullscreen = asked_fullscreen.value_or(host_settings.fullscreen);
    host_settings.fullscreen = false;
    if (fullscreen) host_toggle_fullscreen();
    host_update_title();
}

void host_toggle_fullscreen() {
    host_settings.fullscreen = !host_settings.fullscreen;
    platform_set_fullscreen(host_settings.fullscreen);
    host_settings_write();
}

std::string host_title(bool direct3d) {
    const std::string name = std::string(program_title) + (hd_edition ? " HD" : "");
    if (!direct3d) return name + "  (GDI)";
    return name + "  [" + host_aspect_name(host_settings.aspect) + ", " + host_filter_name(host_settings.filter) +
           "]  F2 save, F3 slot, F4 load, F5 invincible, " +
           (hd_edition ? "F6 interpolation, F7 run-ahead, F8 upscaler, " : "") +
           "F9 aspect, F10 filter, F11 fullscreen";
}

void host_update_title() { platform_set_title(host_title(direct3d_active).c_str()); }

pixel_rectangle host_seen_part(int width, int height) {
    if (!direct3d_active) return {0, 0, width, height};
    return host_seen_part(host_layout(platform_window_size(), host_settings.aspect), width, height);
}

// Without a graphics card the processor draws what Direct3D is told to, and may need so long that the game is slow and its
// sound full of gaps. Each half second is judged as a whole. A single one does not count: the machine may have stood still.
bool host_direct3d_is_too_slow(double begun, double done) {
    constexpr double spell = 0.5, longest_turn = 1.0 / 57, longest_drawing = 0.5 / 60;
    constexpr int patience = 3; // spells: the player hears no more than two bad seconds
    static double spell_begun, drawing;
    static int pictures, slow_spells;
    pictures++;
    drawing += done - begun;
    const double passed = done - spell_begun;
    if (passed < spell) return false;

    const bool to_blame = passed > pictures * longest_turn && drawing > pictures * longest_drawing;
    slow_spells = to_blame ? slow_spells + 1 : 0;
    spell_begun = done, drawing = 0, pictures = 0;
    return slow_spells >= patience;
}

void host_show(const u32 *picture, int width, int height) {
    const window_size window = platform_window_size();
    if (!window.width || !window.height) return;
    if (!direct3d_active) return platform_show_by_gdi(picture, width, height, host_fit(window));

    static const bool keep_direct3d = std::getenv("VX_KEEP_DIRECT3D"); // however slow it is
    const double begun = platform_seconds();
    const picture_layout layout = host_layout(window, host_settings.aspect);
    const bool shown = platform_show_by_direct3d(picture, width, height, layout, host_settings.filter);
    if (shown && (!host_direct3d_is_too_slow(begun, platform_seconds()) || keep_direct3d)) return;

    log_message(1, shown ? "Direct3D is too slow here; using GDI" : "GPU present failed; falling back to GDI");
    platform_change_to_gdi(picture, width, height, host_fit(window));
    direct3d_active = false;
    host_update_title();
}
