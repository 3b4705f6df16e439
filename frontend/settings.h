// The settings that the player changes with hotkeys. They last: settings.ini and hd_settings.ini in the data folder.
#pragma once

enum aspect_mode { blurred_sides, plain_sides, stretch_to_fill, zoom_to_fill };

// How the picture stands in the window.
struct display_settings {
    int aspect = blurred_sides; // host_aspect_name
    int filter = 0;             // host_filter_name
    bool fullscreen = false;
};
inline display_settings host_settings;

struct game_settings {
    int runahead = 2; // fields
    bool interpolation = true;
    int upscaler = 2; // 0 off, 1 Cartoon HD, 2 Cartoon HD+
    int slot = 1;     // quick-save slot, 1 to 10
};
inline game_settings hd_settings;

const char *host_aspect_name(int mode);
const char *host_filter_name(int filter);
const char *hd_upscaler_name(int mode);

void host_settings_read(); // what the command line said stays in force
void host_settings_write();
void hd_settings_read();
void hd_settings_write();

// --runahead, --interpolation and --upscale; both editions take them.
bool hd_parse_option(const char *option, const char *value);
void hd_apply_options(); // over the settings of the file
