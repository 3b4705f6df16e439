// What the files of this folder share about the game's window.
#pragma once
#include <windows.h>

inline HWND game_window;    // null without one
void replace_game_window(); // by a new one in the same place
