// What lies behind the cells of a location: 320 x 160 pixels, with few different squares of 8 x 8, since the tiles of all
// an area's locations have to find room together.
#pragma once
#include <functional>

#include "tests/disc/areas/area.h"

drawing landscape(const area &area, const location &location);
void for_each_cell(const location &location, const std::function<void(int column, int row, int code)> &visit);
