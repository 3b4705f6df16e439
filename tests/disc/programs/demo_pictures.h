// What the demo shows: pictures for the disc, in every image coding of either plane.
//
// A file is a coded_picture: the count of its display instructions, the instructions themselves, and the data.
#pragma once
#include "tests/disc/test_disc.h"

void add_demo_pictures(test_disc &disc);
