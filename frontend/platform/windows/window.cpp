#include "frontend/platform/window.h"

#include <utility>

#include "frontend/input.h"
#include "frontend/platform/windows/game_window.h"
#include "runtime/machine/text.h"

constexpr wchar_t window_class[] = L"Spindrel";

static LRESULT CALLBACK host_wnd_proc(HWND window, UINT message, WPARAM wparam, LPARAM lparam) {
    switch (message) {
    case WM_KEYDOWN:
    case WM_SYSKEYDOWN: host_key_down(static_cast<int>(wparam), HIWORD(lparam) & KF_REPEAT); return 0;
    case WM_KEYUP:
    case WM_SYSKEYUP: host_key_up(static_cast<int>(wparam)); return 0;
    case WM_SYSCHAR: return 0; // the game's keys neither beep nor open a menu
    case WM_KILLFOCUS: host_focus_lost(); return 0;
    case WM_CLOSE: quit_flag = true; return 0;
    case WM_ERASEBKGND: return 1; // the next picture covers it
    case WM_SETCURSOR:
        if (LOWORD(lparam) != HTCLIENT) break;
        SetCursor(nullptr);
        return 1;
    }
    return DefWindowProcW(window, message, wparam, lparam);
}

int platform_screen_height() {
    SetProcessDPIAware(); // sizes are in the screen's own pixels from now on
    return GetSystemMetrics(SM_CYSCREEN);
}

static HWND create_window(const wchar_t *title, DWORD style, int width, int height) {
    return CreateWindowW(window_class, title, style, CW_USEDEFAULT, CW_USEDEFAULT, width, height, nullptr, nullptr,
                         GetModuleHandleW(nullptr), nullptr);
}

bool platform_open_window(const char *title, window_size size) {
    WNDCLASSW description = {};
    description.lpfnWndProc = host_wnd_proc;
    description.hInstance = GetModuleHandleW(nullptr);
    description.hCursor = LoadCursorW(nullptr, reinterpret_cast<const wchar_t *>(IDC_ARROW));
    description.hbrBackground = static_cast<HBRUSH>(GetStockObject(BLACK_BRUSH));
    description.lpszClassName = window_class;
    RegisterClassW(&description);

    RECT frame = {0, 0, size.width, size.height};
    AdjustWindowRect(&frame, WS_OVERLAPPEDWINDOW, false);
    game_window = create_window(to_wide(title).c_str(), WS_OVERLAPPEDWINDOW | WS_VISIBLE, frame.right - frame.left,
                                frame.bottom - frame.top);
    return game_window;
}

HWND replace_game_window() {
    WINDOWPLACEMENT place = {};
    place.length = sizeof place;
    GetWindowPlacement(game_window, &place);
    place.showCmd = SW_HIDE;
    RECT now;
    GetWindowRect(game_window, &now);

    const HWND old = std::exchange(game_window, create_window(L"", 0, 0, 0));
    const LONG_PTR style = GetWindowLongPtrW(old, GWL_STYLE) & ~LONG_PTR{WS_VISIBLE};
    SetWindowLongPtrW(game_window, GWL_STYLE, style); // a new one always has a title bar
    SetWindowPlacement(game_window, &place);
    SetWindowPos(game_window, old, now.left, now.top, now.right - now.left, now.bottom - now.top,
                 SWP_NOACTIVATE | SWP_SHOWWINDOW | SWP_FRAMECHANGED);
    return old;
}

window_size platform_window_size() {
    RECT inside = {};
    if (!IsIconic(game_window)) GetClientRect(game_window, &inside);
    return {inside.right, inside.bottom};
}

void platform_set_title(const char *title) { SetWindowTextW(game_window, to_wide(title).c_str()); }

void platform_set_fullscreen(bool fullscreen) {
    static WINDOWPLACEMENT before = {};
    const LONG_PTR style = GetWindowLongPtrW(game_window, GWL_STYLE);
    if (!fullscreen) {
        SetWindowLongPtrW(game_window, GWL_STYLE, style | WS_OVERLAPPEDWINDOW);
        SetWindowPlacement(game_window, &before);
        SetWindowPos(game_window, nullptr, 0, 0, 0, 0, SWP_NOMOVE | SWP_NOSIZE | SWP_NOZORDER | SWP_FRAMECHANGED);
        return;
    }
    before.length = sizeof before;
    MONITORINFO monitor = {};
    monitor.cbSize = sizeof monitor;
    if (!GetWindowPlacement(game_window, &before) ||
        !GetMonitorInfoW(MonitorFromWindow(game_window, MONITOR_DEFAULTTOPRIMARY), &monitor))
        return;
    const RECT &screen = monitor.rcMonitor;
    SetWindowLongPtrW(game_window, GWL_STYLE, style & ~WS_OVERLAPPEDWINDOW);
    SetWindowPos(game_window, HWND_TOP, screen.left, screen.top, screen.right - screen.left, screen.bottom - screen.top,
                 SWP_FRAMECHANGED);
}

void platform_pump_events() {
    for (MSG message; PeekMessageW(&message, nullptr, 0, 0, PM_REMOVE);) {
        TranslateMessage(&message);
        DispatchMessageW(&message);
    }
}
