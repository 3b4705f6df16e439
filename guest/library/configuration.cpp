/*
 * Looks up devices in the player's configuration file, which is opened and read line by line for
 * each question. A line is cut into type, name and parameters, and the first that fits is used.
 * The answer is copied into guest memory, which the caller gives back with free_text.
 */
#include "guest/library/configuration.h"

#include <charconv>
#include <string>

#include "guest/library/strings.h"
#include "guest/library/system_calls.h"

// A line for each device, `3:/vid:PL#2:LI="525":TV:`, with its type, its name and its parameters.
constexpr char configuration_file[] = "/nvr/csd";

struct device {
    i32 type = -1;
    std::string name, parameters;
};

static device read_device(std::string_view line) {
    // A missing colon gives npos, and adding 1 makes it 0. In `3:/vid:PL` name is 2 and parameters
    // 7, so the name takes 4 characters.
    const auto name = line.find(':') + 1, parameters = line.find(':', name) + 1;
    if (!name || !parameters) return {};
    device found{.name = std::string(line.substr(name, parameters - 1 - name)),
                 .parameters = std::string(line.substr(parameters))};
    // Stops at the colon; without a number the type stays -1.
    std::from_chars(line.data(), line.data() + line.size(), found.type);
    return found;
}

// The first device for which this holds.
template <class Condition> static device find_device(const Condition &is_wanted) {
    guest_local<array<char, 256>> line;
    store_bytes(address_of(&line.value), configuration_file, sizeof configuration_file);
    const i32 path = open_path(line.value, read_only);
    device found;
    while (path != -1) {
        const i32 length = read_line(path, bytes_of(line.value), sizeof line.value);
        if (length <= 0) break;
        const device next = read_device({line.value.items, static_cast<std::size_t>(length - 1)});
        if (!is_wanted(next)) continue;
        found = next;
        break;
    }
    if (path != -1) close_path(path);
    return found;
}

static text text_of_its_own(const std::string &content) {
    const u32 size = static_cast<u32>(content.size()) + 1;
    // An empty answer becomes null, so a missing device and one without parameters look alike.
    const i32 address = content.empty() ? -1 : request_memory(size);
    if (address == -1) return nullptr;
    store_bytes(address, content.c_str(), size);
    return text(static_cast<u32>(address));
}

text device_name(i32 type, i32 number) {
    // Only devices of the right type count down, so number 2 finds the second of them.
    return text_of_its_own(find_device([&](const device &d) { return d.type == type && --number == 0; }).name);
}

text device_parameters(text name) {
    if (!name) return nullptr;
    std::string wanted(strlen(name), 0);
    load_bytes(wanted.data(), name.address, static_cast<u32>(wanted.size()));
    return text_of_its_own(find_device([&](const device &d) { return d.name == wanted; }).parameters);
}

void free_text(text of_the_callers) {
    // The size is measured again from the text, so the caller may not change its length.
    if (of_the_callers) return_memory(strlen(of_the_callers) + 1, of_the_callers.address);
}
