#include "runtime/machine/files.h"

#include <algorithm>
#include <chrono>
#include <filesystem>
#include <system_error>

#ifdef _WIN32
#include <windows.h>

#include <io.h>
#else
#include <unistd.h>
#endif

namespace fs = std::filesystem;

#ifdef _WIN32

std::wstring to_wide(const std::string &text) {
    // A name that is no UTF-8 comes from a file that someone wrote in the code page of his Windows.
    const int length = static_cast<int>(text.size());
    int size = MultiByteToWideChar(CP_UTF8, MB_ERR_INVALID_CHARS, text.data(), length, nullptr, 0);
    const UINT code_page = size ? CP_UTF8 : CP_ACP;
    if (!size) size = MultiByteToWideChar(code_page, 0, text.data(), length, nullptr, 0);
    std::wstring wide(size, 0);
    MultiByteToWideChar(code_page, 0, text.data(), length, wide.data(), size);
    return wide;
}

std::string to_utf8(const wchar_t *text) {
    const int length = static_cast<int>(std::char_traits<wchar_t>::length(text));
    std::string narrow(WideCharToMultiByte(CP_UTF8, 0, text, length, nullptr, 0, nullptr, nullptr), 0);
    WideCharToMultiByte(CP_UTF8, 0, text, length, narrow.data(), static_cast<int>(narrow.size()), nullptr, nullptr);
    return narrow;
}

static fs::path host_path(const std::string &path) { return to_wide(path); }
static std::string host_name(const fs::path &path) { return to_utf8(path.filename().c_str()); }

std::FILE *host_open_file(const std::string &path, const char *mode) {
    return _wfopen(to_wide(path).c_str(), to_wide(mode).c_str());
}
bool host_seek(std::FILE *file, i64 position) { return _fseeki64(file, position, SEEK_SET) == 0; }
static bool commit(std::FILE *file) { return _commit(_fileno(file)) == 0; }

#else

static fs::path host_path(const std::string &path) { return path; }
static std::string host_name(const fs::path &path) { return path.filename(); }

std::FILE *host_open_file(const std::string &path, const char *mode) { return std::fopen(path.c_str(), mode); }
bool host_seek(std::FILE *file, i64 position) { return fseeko(file, position, SEEK_SET) == 0; }
static bool commit(std::FILE *file) { return fsync(fileno(file)) == 0; }

#endif

bool host_flush_to_disk(std::FILE *file) { return std::fflush(file) == 0 && commit(file); }

bool host_remove_file(const std::string &path) {
    std::error_code error;
    fs::remove(host_path(path), error);
    return !error;
}

bool host_replace_file(const std::string &from, const std::string &to) {
    std::error_code error;
    fs::rename(host_path(from), host_path(to), error);
    return !error;
}

i64 host_file_size(const std::string &path) {
    std::error_code error;
    const auto size = fs::file_size(host_path(path), error);
    return error ? -1 : static_cast<i64>(size);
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
    for (fs::directory_iterator file(host_path(folder), error), end; !error && file != end; file.increment(error))
        if (file->is_regular_file(error)) names.push_back(host_name(file->path()));
    std::sort(names.begin(), names.end());
    return names;
}

std::string host_read_text(const std::string &path) {
    std::FILE *file = host_open_file(path, "rb");
    if (!file) return {};
    std::string text(1 << 16, 0); // no text of ours is longer, but the name may be that of a disc image
    text.resize(std::fread(text.data(), 1, text.size(), file));
    std::fclose(file);
    std::erase(text, '\r');
    return text;
}

bool host_write_file(const std::string &path, const std::function<void(std::FILE *)> &write) {
    const std::string unfinished = path + ".new";
    std::FILE *file = host_open_file(unfinished, "wb");
    if (!file) return false;
    write(file);
    const bool written = !std::ferror(file) && host_flush_to_disk(file);
    if (std::fclose(file) == 0 && written && host_replace_file(unfinished, path)) return true;
    host_remove_file(unfinished);
    return false;
}

static char lower(char c) { return c >= 'A' && c <= 'Z' ? static_cast<char>(c + 32) : c; }

bool equal_ignoring_case(const char *a, const char *b) {
    while (*a && lower(*a) == lower(*b)) a++, b++;
    return lower(*a) == lower(*b);
}

bool ends_ignoring_case(const std::string &text, const char *ending) {
    const std::size_t length = std::strlen(ending);
    return text.size() > length && equal_ignoring_case(&text[text.size() - length], ending);
}

std::string lower_case(std::string text) {
    for (char &c : text) c = lower(c);
    return text;
}
