// Calls the video driver the way a guest does: a function, and the registers from D3 on.
#pragma once
#include <algorithm>
#include <initializer_list>

#include "runtime/drivers/video_state.h"
#include "runtime/machine/devices.h"

inline int video_call(u32 code, u32 function, std::initializer_list<u32> arguments = {}) {
    cpu.d[2] = function;
    std::copy(arguments.begin(), arguments.end(), cpu.d + 3);
    return video_setstat(code);
}
