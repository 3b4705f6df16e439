// The picture behind a location: what is far away, and a frame with the location's name.
#pragma once
#include "tests/disc/areas/area.h"

picture backdrop(const area &area, const location &location);
picture title_picture(const area &area);
