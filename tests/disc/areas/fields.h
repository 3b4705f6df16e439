// The play fields of an area: a grid of tiles for each location, and the tiles, 8 x 8 pixels each. From the number of a
// tile the game knows what one can do there. Those from 128 on are only to look at.
#pragma once
#include "tests/disc/areas/area.h"
#include "tests/disc/areas/images.h"

struct play_fields {
    numbers colours;
    bytes tiles;
    std::vector<bytes> grids;
};
play_fields fields_of(const area &area);
