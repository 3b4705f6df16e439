// The player on the flight's panel, while the whole game runs.
#pragma once
#include "guest/space/panel.h"
#include "guest/space/plays.h"
#include "runtime/machine/os9.h"

enum { go_on, travel, more, save, begin_anew, load_saved, watch = 8 };

inline bool flies() { return os9_child_data_ptr(space) != 0; }
inline bool is_asked() { return flies() && music_plays; }
template <int n> bool chooses() { return flies() && command == n; }
