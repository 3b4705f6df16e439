/*
 * Answers the program's questions to the system by plain Win32 calls and converts text on the way:
 * UTF-8 outside, UTF-16 towards Windows. The functions stand alone, but for the two message boxes,
 * which share show_box. Time and sleep keep static state that their first call sets up, and the
 * crash handlers stay in place for the whole process once installed.
 */
#include "frontend/platform/platform.h"

#include <windows.h>

#include <commdlg.h>
#include <mmsystem.h>
#include <shellapi.h>

#include <csignal>

#include "runtime/machine/log.h"
#include "runtime/machine/text.h"

std::vector<std::string> platform_arguments(int, char **) {
    int count = 0;
    // The arguments passed to main need not be in UTF-8, so the line is split anew from its wide
    // form; the loop starts at 1 to skip the program's name.
    wchar_t **wide = CommandLineToArgvW(GetCommandLineW(), &count);
    std::vector<std::string> arguments;
    for (int i = 1; i < count; i++) arguments.push_back(to_utf8(wide[i]));
    LocalFree(wide);
    return arguments;
}

std::string platform_program_path() {
    wchar_t path[512];
    const DWORD length = GetModuleFileNameW(nullptr, path, 512);
    // A path that does not fit is cut off and reported as 512, so that counts as failure too.
    return length && length < 512 ? to_utf8(path) : std::string();
}

static LONG WINAPI host_exception_filter(EXCEPTION_POINTERS *crash) {
    const EXCEPTION_RECORD &record = *crash->ExceptionRecord;
    // For an access violation the second value is the address that was touched; records with fewer
    // values give null.
    const ULONG_PTR address = record.NumberParameters >= 2 ? record.ExceptionInformation[1] : 0;
    log_crash(record.ExceptionCode, record.ExceptionAddress, reinterpret_cast<void *>(address));
}

void platform_catch_crashes() {
    SetUnhandledExceptionFilter(host_exception_filter);
    std::signal(SIGABRT, [](int code) { log_crash(code, nullptr, nullptr); }); // an exception that nobody caught
}

double platform_seconds() {
    static LARGE_INTEGER start, rate;
    LARGE_INTEGER now;
    QueryPerformanceCounter(&now);
    if (!rate.QuadPart) QueryPerformanceFrequency(&rate), start = now;
    return static_cast<double>(now.QuadPart - start.QuadPart) / static_cast<double>(rate.QuadPart);
}

void platform_sleep(double seconds) {
    [[maybe_unused]] static const MMRESULT precise = timeBeginPeriod(1); // else it may take 16 ms longer
    Sleep(static_cast<DWORD>(seconds * 1000));
}

// The game's window may cover the whole screen.
static int show_box(const char *title, const char *text, UINT style) {
    return MessageBoxW(nullptr, to_wide(text).c_str(), to_wide(title).c_str(), style | MB_TOPMOST | MB_SETFOREGROUND);
}

void platform_message(const char *title, const char *text, platform_icon icon) {
    const UINT icons[] = {MB_ICONERROR, MB_ICONWARNING, MB_ICONINFORMATION};
    show_box(title, text, MB_OK | icons[icon]);
}

// Enter says no: it may have been meant for the game.
bool platform_ask(const char *title, const char *question) {
    return show_box(title, question, MB_YESNO | MB_DEFBUTTON2 | MB_ICONINFORMATION) == IDYES;
}

std::string platform_choose_disc(const char *title) {
    const std::wstring wide_title = to_wide(title);
    wchar_t path[MAX_PATH] = L"";
    OPENFILENAMEW dialog = {};
    dialog.lStructSize = sizeof dialog;
    dialog.lpstrTitle = wide_title.c_str();
    dialog.lpstrFilter = L"CD-i disc image (*.cue, *.bin)\0*.cue;*.bin\0All files\0*.*\0";
    dialog.lpstrFile = path;
    dialog.nMaxFile = MAX_PATH;
    // Without OFN_NOCHANGEDIR the dialog could leave the program in another folder, and relative
    // paths would miss.
    dialog.Flags = OFN_FILEMUSTEXIST | OFN_PATHMUSTEXIST | OFN_HIDEREADONLY | OFN_NOCHANGEDIR;
    return GetOpenFileNameW(&dialog) ? to_utf8(path) : std::string();
}
