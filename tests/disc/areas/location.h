// A location as the game loads it.
#pragma once
#include "tests/disc/areas/area.h"
#include "tests/disc/areas/images.h"

struct cell_place {
    int column, row;
};
cell_place find_sign(const location &location, char sign);

template <class Record> bytes bytes_in(const Record &record) {
    const u8 *begin = reinterpret_cast<const u8 *>(&record);
    return {begin, begin + sizeof record};
}

// Together always so many sectors, with the picture behind
constexpr u32 location_sectors = 1 + 3 + 5 + 45;
bytes inhabitant_of(const location &location), events_of(const location &location);

bytes names_of_topics();
