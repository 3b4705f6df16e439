// What the files of this folder share about the game's window.
#pragma once
#include <windows.h>

inline HWND game_window;    // null without one
HWND replace_game_window(); // by a new one right beneath it; returns the old one
