// Paths: the small numbers by which programs know their open files and devices.
#include <algorithm>

#include "runtime/machine/devices.h"
#include "runtime/machine/host.h"
#include "runtime/machine/os9_tables.h"

constexpr int console_paths = 3; // always open

static os9_path *open_path(u32 number) {
    number &= 0xFFFF;
    return number < std::size(kernel.paths) && kernel.paths[number].device ? &kernel.paths[number] : nullptr;
}

static os9_path *free_path() {
    const auto free = std::find_if(kernel.paths + console_paths, std::end(kernel.paths), [](auto &p) { return !p.device; });
    return free == std::end(kernel.paths) ? nullptr : free;
}

void os9_close_path(os9_path &path) {
    if (&path < kernel.paths + console_paths) return;
    const os9_path closed = std::exchange(path, {});
    const auto shares_file = [&](auto &other) { return other.device == os9_disc_file && other.slot == closed.slot; };
    if (shares_file(closed) && std::ranges::none_of(kernel.paths, shares_file)) cdfm_close(closed.slot);
}

// ---- opening

// The first prefix that fits decides.
static constexpr struct {
    std::string_view prefix;
    os9_device_type device;
} devices[] = {
    {"/nvr",     os9_nvram      },
    {"/vid",     os9_video      },
    {"/dev/vid", os9_video      },
    {"/ptr",     os9_pointer    },
    {"/cdikeys", os9_pointer    },
    {"/pt",      os9_pointer    },
    {"/ap",      os9_audio      },
    {"/audio",   os9_audio      },
    {"/adpcm",   os9_audio      },
    {"/nil",     os9_null_device},
    {"/term",    os9_null_device},
    {"/t1",      os9_null_device},
    {"/kb",      os9_keyboard   },
    {"/cd",      os9_disc_file  },
};

static int open_device(os9_path &path, const std::string &name, u8 mode, bool create) {
    const std::string lower = lower_case(name);
    const auto device = std::ranges::find_if(devices, [&](auto &d) { return lower.starts_with(d.prefix); });
    if (device == std::end(devices) && lower.starts_with('/')) {
        log_message(1, "I$Open of unknown device '%s'", name.c_str());
        return os9_path_not_found;
    }
    ...
}
