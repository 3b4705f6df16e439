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

std::string to_utf8(std::wstring_view text) {
    const int length = static_cast<int>(text.size());
    std::string narrow(WideCharToMultiByte(CP_UTF8, 0, text.data(), length, nullptr, 0, nullptr, nullptr), 0);
    WideCharToMultiByte(CP_UTF8, 0, text.data(), length, narrow.data(), static_cast<int>(narrow.size()), nullptr,
                        nullptr);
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

std::optional<std::string> host_read_file(const std::string &path, std::size_t longest) {
    const i64 size = host_file_size(path);
    std::FILE *file = size < 0 ? nullptr : host_open_file(path, "rb");
    if (!file) return {};
    std::string content(std::min<u64>(size, longest), 0);
    content.resize(std::fread(content.data(), 1, content.size(), file));
    std::fclose(file);
    return content;
}

static void append_utf8(std::string &text, u32 character) {
    int more = character < 0x80 ? 0 : character < 0x800 ? 1 : character < 0x10000 ? 2 : 3; // bytes behind the first
    constexpr u8 marks[] = {0, 0xC0, 0xE0, 0xF0};
    text += static_cast<char>(marks[more] | character >> 6 * more);
    while (more--) text += static_cast<char>(0x80 | (character >> 6 * more & 0x3F));
}

static std::string utf8_from_utf16(const std::string &units, bool big_endian) {
    std::string text;
    u32 high_half = 0; // of a character that takes two units
    for (std::size_t i = 0; i + 1 < units.size(); i += 2) {
        const u8 first = units[i], second = units[i + 1];
        const u32 unit = big_endian ? first << 8 | second : second << 8 | first;
        if (unit >> 10 == 0x36) high_half = unit;
        else append_utf8(text, unit >> 10 == 0x37 ? 0x10000 + ((high_half & 0x3FF) << 10 | (unit & 0x3FF)) : unit);
    }
    return text;
}

// A mark at the beginning tells how a text is written. Without one it is UTF-8, or in the code page of the player's
// Windows.
static std::string as_utf8(const std::string &text) {
    if (text.starts_with("\xFF\xFE")) return utf8_from_utf16(text.substr(2), false);
    if (text.starts_with("\xFE\xFF")) return utf8_from_utf16(text.substr(2), true);
    if (text.starts_with("\xEF\xBB\xBF")) return text.substr(3);
#ifdef _WIN32
    return to_utf8(to_wide(text));
#else
    return text;
#endif
}

std::string host_read_text(const std::string &path) {
    constexpr std::size_t longest_text = 1 << 16; // of ours; but the name may be that of a disc image
    std::string text = as_utf8(host_read_file(path, longest_text).value_or(""));
    std::erase(text, '\r');
    return text;
}

bool host_write_file(const std::string &path, const std::function<void(std::FILE *)> &write) {
    const std::string unfinished = path + unfinished_file;
    std::FILE *file = host_open_file(unfinished, "wb");
    if (!file) return false;
    write(file);
    const bool written = !std::ferror(file) && std::fflush(file) == 0 && commit(file);
    if (std::fclose(file) == 0 && written && host_replace_file(unfinished, path)) return true;
    host_remove_file(unfinished);
    return false;
}

bool host_write_file(const std::string &path, std::string_view content) {
    return host_write_file(path, [&](std::FILE *file) { std::fwrite(content.data(), 1, content.size(), file); });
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
