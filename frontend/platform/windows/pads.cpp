#include <windows.h>

#include <xinput.h>

#include <utility>

#include "frontend/input.h"
#include "frontend/platform/window.h"

using get_state_function = DWORD WINAPI(DWORD pad, XINPUT_STATE *state);

// Which of these libraries there is depends on the version of Windows.
static get_state_function *find_get_state() {
    for (const wchar_t *library : {L"xinput1_4.dll", L"xinput1_3.dll", L"xinput9_1_0.dll"})
        if (const HMODULE module = LoadLibraryW(library))
            if (const FARPROC function = GetProcAddress(module, "XInputGetState"))
                return reinterpret_cast<get_state_function *>(reinterpret_cast<void *>(function));
    return nullptr;
}

// Windows does not take a pad for a sign of life, and would darken the screen in the middle of the game. The packet has
// another number whenever something on the pad has moved.
static void stay_awake(DWORD packet) {
    static DWORD last_packet;
    if (std::exchange(last_packet, packet) != packet) SetThreadExecutionState(ES_DISPLAY_REQUIRED);
}

bool platform_read_pad(pad_state &pad) {
    static get_state_function *const get_state = find_get_state();
    static int polls_to_skip; // to ask for pads that are not there takes long
    if (!get_state || (polls_to_skip && polls_to_skip--)) return false;
    for (DWORD i = 0; i < XUSER_MAX_COUNT; i++) {
        XINPUT_STATE state;
        if (get_state(i, &state) != ERROR_SUCCESS) continue;
        stay_awake(state.dwPacketNumber);
        pad = {state.Gamepad.sThumbLX, state.Gamepad.sThumbLY, state.Gamepad.wButtons};
        return true;
    }
    polls_to_skip = 60;
    return false;
}
