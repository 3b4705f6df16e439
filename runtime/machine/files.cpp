/*
 * Gives both hosts the same file calls, with names in UTF-8. What differs, which is names,
 * opening, seeking and committing, is settled in the two branches at the top; the rest is shared
 * and built on it. Errors of the file system arrive as codes instead of exceptions and become
 * false, -1 or an empty result, except that host_create_folder drops them. Whole files are written
 * under a second name and renamed only when they are complete.
 */
#include "runtime/machine/files.h"

#include <algorithm>
#include <chrono>
#include <filesystem>
#include <system_error>

#include "runtime/machine/text.h"

#ifdef _WIN32
#include <windows.h>

#include <io.h>
#else
#include <unistd.h>
#endif

namespace fs = std::filesystem;

#ifdef _WIN32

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
    // A file that was not there is no error for fs::remove, so that counts as success too.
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
    // The file clock may count from another epoch than the system clock, so the time is converted
    // before it is cut to the system clock's resolution.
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
    // An error about one entry leaves out just that entry, since increment sets the code anew. An
    // error of increment itself ends the list with the names found so far.
    for (fs::directory_iterator file(host_path(folder), error), end; !error && file != end; file.increment(error))
        if (file->is_regular_file(error)) names.push_back(host_name(file->path()));
    // A directory is read in no particular order.
    std::sort(names.begin(), names.end());
    return names;
}

std::optional<std::string> host_read_file(const std::string &path, std::size_t longest) {
    const i64 size = host_file_size(path);
    std::FILE *file = size < 0 ? nullptr : host_open_file(path, "rb");
    if (!file) return {};
    std::string content(std::min<u64>(size, longest), 0);
    // The file can have become shorter since its size was asked, so the string shrinks to what was
    // really read.
    content.resize(std::fread(content.data(), 1, content.size(), file));
    std::fclose(file);
    return content;
}

std::string host_read_text(const std::string &path) {
    constexpr std::size_t longest_text = 1 << 16; // of ours; but the name may be that of a disc image
    return text_as_utf8(host_read_file(path, longest_text).value_or(""));
}

bool host_write_file(const std::string &path, const std::function<void(std::FILE *)> &write) {
    const std::string unfinished = path + unfinished_file;
    std::FILE *file = host_open_file(unfinished, "wb");
    if (!file) return false;
    write(file);
    // The callback returns nothing, so ferror has to tell whether its writes failed. Then fflush
    // empties the library's buffer, and only after that can commit bring all of it to the disk.
    const bool written = !std::ferror(file) && std::fflush(file) == 0 && commit(file);
    // Closing comes first, so that it happens even when the writing failed, and because Windows
    // does not normally rename a file that is open like this.
    if (std::fclose(file) == 0 && written && host_replace_file(unfinished, path)) return true;
    host_remove_file(unfinished);
    return false;
}

bool host_write_file(const std::string &path, std::string_view content) {
    return host_write_file(path, [&](std::FILE *file) { std::fwrite(content.data(), 1, content.size(), file); });
}
