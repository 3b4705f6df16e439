// The player on the flight's panel, while the whole game runs.
#pragma once
#include "guest/space/panel.h"
#include "guest/space/plays.h"
#include "runtime/machine/os9.h"

inline bool flies() { return os9_child_data_ptr(space) != 0; }
inline bool is_asked() { return flies() && music_plays; }
template <int its> bool chooses() { return flies() && command == its; }
