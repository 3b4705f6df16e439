/*
 * Copies the program into the given folder, runs it there to its end and gathers its exit status,
 * its log and its memory dump from the saves folder below. The console text is then cut out of the
 * log.
 */
#include "tests/support/played_program.h"

#include <cstdlib>
#include <filesystem>

#include "tests/support/whole_file.h"

#ifdef _WIN32
#include <process.h>
#else
#include <sys/wait.h>
#endif

static std::string console_lines(const std::string &log) {
    std::string lines;
    const std::string mark = "[console] ";
    for (std::size_t at = log.find(mark); at != log.npos; at = log.find(mark, at)) {
        // Each line is taken with its line end. Where the last one has none, npos + 1 wraps to 0
        // and the count becomes huge, so substr takes the rest.
        at += mark.size();
        lines += log.substr(at, log.find('\n', at) + 1 - at);
    }
    return lines;
}

played_program play(const std::string &folder, const std::string &options) {
    std::filesystem::create_directories(folder);
    const std::string program = folder + "/vantorix", arguments = "--headless " + options;
    std::filesystem::copy_file(VANTORIX_PROGRAM, program, std::filesystem::copy_options::overwrite_existing);
    played_program played;
#ifdef _WIN32
    played.status = static_cast<int>(_spawnl(_P_WAIT, program.c_str(), "vantorix", arguments.c_str(), nullptr));
#else
    played.status = WEXITSTATUS(std::system((program + " " + arguments + " 2>/dev/null").c_str()));
#endif
    played.log = read_file<std::string>(folder + "/saves/recomp.log");
    std::erase(played.log, '\r');
    played.memory = read_file<std::string>(folder + "/saves/ramdump.bin");
    played.console = console_lines(played.log);
    return played;
}
