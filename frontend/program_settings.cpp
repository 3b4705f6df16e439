#include "frontend/program_settings.h"

#include <sstream>

#include "frontend/program.h"
#include "runtime/machine/files.h"
#include "runtime/machine/text.h"

static std::string settings_file() { return exe_dir + "/vantorix.ini"; }

static bool has_key(const std::string &line, const std::string &key) {
    return line.size() > key.size() && line[key.size()] == '=' &&
           equal_ignoring_case(line.substr(0, key.size()).c_str(), key.c_str());
}

std::optional<std::string> host_ini_get(const std::string &key) {
    std::optional<std::string> value;
    std::istringstream lines(host_read_text(settings_file()));
    for (std::string line; std::getline(lines, line);)
        if (has_key(line, key)) value = line.substr(key.size() + 1);
    return value;
}

void host_ini_set(const std::string &key, const std::string &value) {
    std::string text;
    std::istringstream lines(host_read_text(settings_file()));
    for (std::string line; std::getline(lines, line);)
        if (!has_key(line, key)) text += line + "\n";
    text += key + "=" + value + "\n";
    host_write_file(settings_file(), text);
}
