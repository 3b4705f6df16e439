#include "frontend/settings.h"

#include <cstdio>
#include <cstdlib>
#include <optional>
#include <sstream>
#include <string_view>

#include "runtime/machine/files.h"
#include "runtime/machine/log.h"

const char *host_aspect_name(int mode) {
    static const char *const names[] = {"4:3 + blurred sides", "4:3", "stretch to fill", "zoom to fill width"};
    return names[mode & 3];
}

const char *host_filter_name(int filter) {
    static const char *const names[] = {"sharp", "smooth", "CRT", "nearest"};
    return names[filter & 3];
}

const char *hd_upscaler_name(int mode) {
    static const char *const names[] = {"off (original pixels)", "Cartoon HD", "Cartoon HD+"};
    return names[mode];
}

// Lines of a key, an equals sign and a number; all others mean nothing.
static void read_lines(const std::string &file, void (*set)(std::string_view key, int value)) {
    std::istringstream lines(host_read_text(saves_dir + "/" + file));
    for (std::string line; std::getline(lines, line);) {
        char key[16];
        int value;
        if (std::sscanf(line.c_str(), "%15[a-z]=%d", key, &value) == 2) set(key, value);
    }
}

void host_settings_read() {
    const display_settings asked = host_settings;
    read_lines("settings.ini", [](std::string_view key, int value) {
        if (key == "aspect") host_settings.aspect = value & 3;
        if (key == "filter") host_settings.filter = value & 3;
        if (key == "fullscreen") host_settings.fullscreen = value != 0;
    });
    if (asked.aspect) host_settings.aspect = asked.aspect;
    if (asked.filter) host_settings.filter = asked.filter;
}

void host_settings_write() {
    host_write_file(saves_dir + "/settings.ini", [](std::FILE *file) {
        std::fprintf(file, "aspect=%d\nfilter=%d\nfullscreen=%d\n", host_settings.aspect, host_settings.filter,
                     host_settings.fullscreen);
    });
}

void hd_settings_read() {
    read_lines("hd_settings.ini", [](std::string_view key, int value) {
        if (key == "runahead" && value >= 0 && value <= 4) hd_settings.runahead = value;
        if (key == "interpolation") hd_settings.interpolation = value != 0;
        if (key == "upscaler" && value >= 0 && value <= 2) hd_settings.upscaler = value;
        if (key == "slot" && value >= 1 && value <= 10) hd_settings.slot = value;
    });
}

void hd_settings_write() {
    host_write_file(saves_dir + "/hd_settings.ini", [](std::FILE *file) {
        std::fprintf(file, "runahead=%d\ninterpolation=%d\nupscaler=%d\nslot=%d\n", hd_settings.runahead,
                     hd_settings.interpolation, hd_settings.upscaler, hd_settings.slot);
    });
}

// ---- the command line

static struct {
    std::optional<int> runahead, upscaler;
    std::optional<bool> interpolation;
} options;

bool hd_parse_option(const char *option, const char *value) {
    const std::string_view name = option, word = value;
    if (name == "--runahead") options.runahead = std::atoi(value);
    else if (name == "--interpolation") options.interpolation = word != "off";
    else if (name == "--upscale") options.upscaler = word == "hd" ? 1 : word == "off" ? 0 : 2;
    else return false;
    return true;
}

void hd_apply_options() {
    constexpr int farthest_runahead = 8;
    const int runahead = options.runahead.value_or(hd_settings.runahead);
    if (runahead >= 0 && runahead <= farthest_runahead) hd_settings.runahead = runahead;
    hd_settings.interpolation = options.interpolation.value_or(hd_settings.interpolation);
    hd_settings.upscaler = options.upscaler.value_or(hd_settings.upscaler);
}
