// This host has no dialogs: the program runs headless on it.
#include "frontend/platform/platform.h"

#include <csignal>
#include <unistd.h>

#include <chrono>
#include <filesystem>
#include <thread>

#include "runtime/machine/log.h"

std::vector<std::string> platform_arguments(int count, char **arguments) {
    return {arguments + (count > 0), arguments + count};
}

std::string platform_program_path() {
    std::error_code error;
    return std::filesystem::read_symlink("/proc/self/exe", error).string();
}

void platform_catch_crashes() {
    struct sigaction report = {};
    report.sa_flags = SA_SIGINFO;
    report.sa_sigaction = [](int signal, siginfo_t *info, void *) {
        alarm(10); // the report waits for ever when the crashed code holds a lock that it needs
        log_crash(signal, nullptr, info->si_addr);
    };
    for (const int signal : {SIGSEGV, SIGBUS, SIGFPE, SIGILL, SIGABRT}) {
        struct sigaction present;
        sigaction(signal, nullptr, &present);
        if (present.sa_handler == SIG_DFL) sigaction(signal, &report, nullptr); // a sanitizer's own says more
    }
}

double platform_seconds() {
    using clock = std::chrono::steady_clock;
    static const clock::time_point start = clock::now();
    return std::chrono::duration<double>(clock::now() - start).count();
}

void platform_sleep(double seconds) { std::this_thread::sleep_for(std::chrono::duration<double>(seconds)); }

void platform_message(const char *, const char *, platform_icon) {}
bool platform_ask(const char *, const char *) { return false; }
std::string platform_choose_disc(const char *) { return {}; }
