// This host has no dialogs: the program runs headless on it.
#include "frontend/platform/platform.h"

#include <chrono>
#include <filesystem>
#include <thread>

std::vector<std::string> platform_arguments(int count, char **arguments) {
    return {arguments + (count > 0), arguments + count};
}

std::string platform_program_path() {
    std::error_code error;
    return std::filesystem::read_symlink("/proc/self/exe", error).string();
}

void platform_catch_crashes() {}

double platform_seconds() {
    using clock = std::chrono::steady_clock;
    static const clock::time_point start = clock::now();
    return std::chrono::duration<double>(clock::now() - start).count();
}

void platform_sleep(double seconds) { std::this_thread::sleep_for(std::chrono::duration<double>(seconds)); }
void platform_precise_sleep() {}

void platform_message(const char *, const char *, platform_icon) {}
bool platform_ask(const char *, const char *) { return false; }
std::string platform_choose_disc(const char *) { return {}; }
