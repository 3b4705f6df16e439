#include "frontend/program.h"

#include <algorithm>
#include <cstdlib>

#include "frontend/capture.h"
#include "frontend/disc_search.h"
#include "frontend/edition.h"
#include "frontend/input.h"
#include "frontend/main_loop.h"
#include "frontend/platform/platform.h"
#include "frontend/program_settings.h"
#include "frontend/screen.h"
#include "frontend/settings.h"
#include "frontend/update.h"
#include "runtime/drivers/audio.h"
#include "runtime/drivers/cdfm.h"
#include "runtime/drivers/video.h"
#include "runtime/machine/disc.h"
#include "runtime/machine/dispatch.h"
#include "runtime/machine/files.h"
#include "runtime/machine/host.h"
#include "runtime/machine/log.h"
#include "runtime/machine/os9.h"
#include "runtime/machine/text.h"

static bool no_update;

// ---- options

// Without the value that it needs, an option is taken for the disc's path; without an optional one it does nothing.
enum option_value { none, needed, optional };

// --portable changes nothing: all files are in the program's folder anyway.
static const struct {
    std::string_view name;
    option_value value;
    void (*set)(const char *value);
} options[] = {
    {"--headless",   none,     [](auto) { headless = true; }                                             },
    {"--no-update",  none,     [](auto) { no_update = true; }                                            },
    {"--portable",   none,     [](auto) {}                                                               },
    {"--trace",      none,     [](auto) { log_level = 2; }                                               },
    {"--trace3",     none,     [](auto) { log_level = 3; }                                               },
    {"--dump",       needed,   [](auto every) { dump_every = std::atoi(every); }                         },
    {"--frames",     needed,   [](auto limit) { frames_limit = std::atoi(limit); }                       },
    {"--aspect",     optional, [](auto mode) { host_settings.aspect = std::atoi(mode) & 3; }             },
    {"--filter",     optional, [](auto mode) { host_settings.filter = std::atoi(mode) & 3; }             },
    {"--fullscreen", none,     [](auto) { asked_fullscreen = true; }                                     },
    {"--windowed",   none,     [](auto) { asked_fullscreen = false; }                                    },
    {"--size",       optional, [](auto size) { std::sscanf(size, "%dx%d", &asked_width, &asked_height); }},
    {"--gdi",        none,     [](auto) { gdi_only = true; }                                             },
    {"--interp",     none,     [](auto) { interp_mode = true; }                                          },
    {"--fuzz",       needed,   [](auto seed) { fuzz_seed = std::atoi(seed); }                            },
    {"--wav",        needed,   [](auto file) { host_wav_open(file); }                                    },
    {"--script",     needed,   [](auto script) { host_parse_script(script); }                            },
    {"--invincible", none,     [](auto) { invincible_flag = true; }                                      },
};

std::string read_options(const std::vector<std::string> &arguments) {
    std::string disc;
    for (std::size_t i = 0; i < arguments.size(); i++) {
        const std::string &argument = arguments[i];
        const char *next = i + 1 < arguments.size() ? arguments[i + 1].c_str() : nullptr;
        const auto option = std::ranges::find(options, argument, [](const auto &o) { return o.name; });

        if (option != std::end(options) && option->value == none) option->set(nullptr);
        else if (option != std::end(options) && next) option->set(next), i++;
        else if (option != std::end(options) && option->value == optional) continue;
        else if (next && hd_parse_option(argument.c_str(), next)) i++;
        else disc = argument;
    }
    return disc;
}

// ---- start

void host_fatal_message(const char *text) { platform_message("Recomp fatal error", text, icon_error); }

static void find_folders() {
    const std::string path = platform_program_path();
    if (const std::size_t end = path.find_last_of("/\\"); end != std::string::npos) exe_dir = path.substr(0, end);
    saves_dir = exe_dir + "/saves";
    host_create_folder(saves_dir);
}

static void look_for_update() {
    const std::string choice = host_ini_get("update_check").value_or("1");
    if (!choice.starts_with('0')) upd_start(exe_dir, equal_ignoring_case(choice.c_str(), "auto"));
}

static void open_disc(const std::string &named) {
    std::string image = disc_find_image(named);
    if (image.empty() && named.empty() && !headless) image = disc_ask_for_image();
    if (image.empty())
        log_fatal("Could not find the Vantorix disc image.\n\nPut the .bin/.cue in a 'rom' folder next to the program, "
                  "or pass the path to the .cue or .bin as an argument.%s",
                  named.empty() ? "" : ("\n\n" + disc_refusal(named)).c_str());
    log_message(1, "disc image: %s", image.c_str());
    if (disc_open(image)) log_fatal("failed to open disc image %s", image.c_str());
}

void start_machine() {
    guest_ram_init();
    os9_init();
    host_window_init();
    video_init();
    audio_init();
    cdfm_reset();
    os9_timers_init();
}

static void load_launcher() {
    constexpr const char *name = "cdi_launcher";
    const disc_dir_entry *file = disc_lookup(name);
    const std::vector<u8> module = file ? disc_read_file(*file) : std::vector<u8>();
    if (!os9_load_main(module.data(), static_cast<u32>(module.size())))
        log_fatal("program module '%s' not found on the disc (is this the right game?)", name);
}

void main_program(const std::vector<std::string> &arguments) {
    platform_catch_crashes();
    const std::string disc = read_options(arguments);
    find_folders();
    log_open();
    log_message(1, "%s %s", program_title, program_version);
    if (!headless && !no_update) look_for_update();
    open_disc(disc);
    start_machine();
    load_launcher();
    host_main_loop();
}
