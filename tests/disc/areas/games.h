// What the games of chance show. They open the play field, and let the picture behind it be seen.
#pragma once
#include <vector>

#include "tests/disc/areas/area.h"

void draw_behind_game(drawing &view, game_of_chance game);
void draw_board(drawing &landscape, game_of_chance game, u32 wood); // dark as the game leaves it

// The reels turn in this picture. Each symbol is coded so that it can stand anywhere on the board.
struct reel_place {
    int x, y;
};
constexpr reel_place reels_in_picture[] = {
    {138, 69 },
    {42,  21 },
    {234, 117}
};
std::vector<u8> symbols_of_reels();
