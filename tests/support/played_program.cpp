#include "tests/support/played_program.h"

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <iterator>

#ifdef _WIN32
#include <process.h>
#else
#include <sys/wait.h>
#endif

static std::string content(const std::string &path, std::ios::openmode mode) {
    std::ifstream file(path, mode);
    return {std::istreambuf_iterator<char>(file), {}};
}

static std::string console_lines(const std::string &log) {
    std::string lines;
    const std::string mark = "[console] ";
    for (std::size_t at = log.find(mark); at != log.npos; at = log.find(mark, at)) {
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
    played.log = content(folder + "/saves/recomp.log", std::ios::in);
    played.memory = content(folder + "/saves/ramdump.bin", std::ios::binary);
    played.console = console_lines(played.log);
    return played;
}
