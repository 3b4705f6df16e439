// The cells that a location is made of, 8 x 8 pixels each. What one can do in a cell, and upon it, follows from its
// code. In pictures of locations each sort has a sign:
//
//     =  ground             H  ladder, three columns wide     ^  lift up       ,  grass in front of people
//     _  wooden floor       |  ivy                            v  lift down     *  flowers in front
//     +  stone floor        S  steps, climbed row by row      :  lift          !  post in front
//     #  earth  %  rock     -  logs to crawl on, in two rows  /  \  slides     ~  waves
//     @  bricks             x  ring, where a rope ladder holds
//     .  water that keeps a swimmer's feet away, beside a rock and in the five rows below it
//
//     A  B  C  doors, three columns wide     o  window    T  tree    w  wall: these are part of the landscape behind
//
// Steps end with a row of a ladder: who holds "up" would leap off their top.
#pragma once
#include "tests/disc/areas/drawing.h"

struct scenery {
    u32 grass, earth, stone, bricks, wood;
};

constexpr int cell_size = 8, grid_columns = 40, grid_rows = 20;
constexpr u32 wave_colours[] = {0x3878C8, 0x5898E0, 0x90C8F8, 0x5090D8}; // they wander

int cell_code(char sign, int column, int row, int column_in_run);
drawing cell(int code, const scenery &colours);
bool is_in_front(int code), is_water(int code);
