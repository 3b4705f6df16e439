// What the demo shows: pictures for the disc, in every image coding of either plane.
//
// A file is a count of display instructions, the instructions that the picture needs in its plane's field control table
// (colours, where a line's DYUV starts, run lengths or 768 pixels), and the lines' data.
#pragma once
#include "tests/disc/test_disc.h"

void add_demo_pictures(test_disc &disc);
