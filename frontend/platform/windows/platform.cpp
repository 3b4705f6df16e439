#include "frontend/platform/platform.h"

#include <windows.h>

#include <mmsystem.h>
#include <shellapi.h>

#include "runtime/machine/files.h"

std::vector<std::string> platform_arguments(int, char **) {
    int count = 0;
    wchar_t **wide = CommandLineToArgvW(GetCommandLineW(), &count);
    std::vector<std::string> arguments;
    for (int i = 1; i < count; i++) arguments.push_back(to_utf8(wide[i]));
    LocalFree(wide);
    return arguments;
}

std::string platform_program_path() {
    wchar_t path[512];
    const DWORD length = GetModuleFileNameW(nullptr, path, 512);
    return length && length < 512 ? to_utf8(path) : std::string();
}

void platform_catch_crashes() {}

double platform_seconds() {
    static LARGE_INTEGER start, rate;
    LARGE_INTEGER now;
    QueryPerformanceCounter(&now);
    if (!rate.QuadPart) QueryPerformanceFrequency(&rate), start = now;
    return static_cast<double>(now.QuadPart - start.QuadPart) / static_cast<double>(rate.QuadPart);
}

void platform_sleep(double seconds) { Sleep(static_cast<DWORD>(seconds * 1000)); }
void platform_precise_sleep() { timeBeginPeriod(1); }

void platform_message(const char *title, const char *text, platform_icon icon) {
    const UINT style[] = {MB_ICONERROR, MB_ICONWARNING, MB_ICONINFORMATION};
    MessageBoxW(nullptr, to_wide(text).c_str(), to_wide(title).c_str(), MB_OK | style[icon]);
}
bool platform_ask(const char *, const char *) { return false; }
std::string platform_choose_disc(const char *) { return {}; }
