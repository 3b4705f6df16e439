// The player on the flight's panel, while the whole game runs.
#pragma once
#include "guest/space/panel.h"
#include "guest/space/plays.h"
#include "runtime/machine/os9.h"
#include "tests/support/hand.h"

enum { go_on, travel, more, save, begin_anew, load_saved, watch = 8 };

inline bool flies() { return os9_child_data_ptr(space) != 0; }
inline bool is_asked() { return flies() && music_plays; }
template <int n> bool chooses() { return flies() && command == n; }

inline void play(std::initializer_list<stage> stages) {
    for (const stage &stage : stages) {
        play_until(stage.what, stage.hand, stage.is_over, 5000);
        if (testing::Test::HasFatalFailure()) return;
    }
}

inline void reach_panel() {
    play({
        {"The player cuts the opening short", button,  [] { return flies() && shared && player_is_there(); }},
        {"The panel opens, with music",       nothing, is_asked                                             },
    });
}
