// The picture behind the play field: a frame with the location's name, and in it, seen while it speaks, the inhabitant.
#pragma once
#include "tests/disc/areas/area.h"

picture backdrop(const area &area, const location &location);
