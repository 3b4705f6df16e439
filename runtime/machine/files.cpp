#include "runtime/machine/files.h"

#include <chrono>
#include <filesystem>
#include <system_error>

#ifdef _WIN32
#include <io.h>
#else
#include <unistd.h>
#endif

namespace fs = std::filesystem;

static fs::path host_path(const std::string &path) {
    return fs::path(reinterpret_cast<const char8_t *>(path.data()),
                    reinterpret_cast<const char8_t *>(path.data() + path.size()));
}

std::FILE *host_open_file(const std::string &path, const char *mode) {
#ifdef _WIN32
    const std::wstring wide_mode(mode, mode + std::char_traits<char>::length(mode));
    return _wfopen(host_path(path).c_str(), wide_mode.c_str());
#else
    return std::fopen(path.c_str(), mode);
#endif
}

bool host_remove_file(const std::string &path) {
    std::error_code error;
    return fs::remove(host_path(path), error);
}

bool host_replace_file(const std::string &from, const std::string &to) {
    std::error_code error;
    fs::rename(host_path(from), host_path(to), error);
    return !error;
}

bool host_file_time(const std::string &path, std::time_t &modified) {
    using namespace std::chrono;
    std::error_code error;
    const auto time = fs::last_write_time(host_path(path), error);
    if (error) return false;
    modified = system_clock::to_time_t(time_point_cast<system_clock::duration>(file_clock::to_sys(time)));
    return true;
}

void host_create_folder(const std::string &path) {
    std::error_code error;
    fs::create_directories(host_path(path), error);
}

std::vector<std::string> host_list_files(const std::string &folder) {
    std::vector<std::string> names;
    std::error_code error;
    for (fs::directory_iterator file(host_path(folder), error), end; !error && file != end; file.increment(error)) {
        if (!file->is_regular_file(error)) continue;
        const std::u8string name = file->path().filename().u8string();
        names.emplace_back(name.begin(), name.end());
    }
    return names;
}

bool host_flush_to_disk(std::FILE *file) {
    if (std::fflush(file)) return false;
#ifdef _WIN32
    return _commit(_fileno(file)) == 0;
#else
    return fsync(fileno(file)) == 0;
#endif
}

bool equal_ignoring_case(const char *a, const char *b) {
    const auto lower = [](char c) { return c >= 'A' && c <= 'Z' ? static_cast<char>(c + 32) : c; };
    while (*a && lower(*a) == lower(*b)) a++, b++;
    return lower(*a) == lower(*b);
}
