// make_test_disc PROGRAM IMAGE: writes a disc image that runs a guest program of this folder.
#include <cstdio>
#include <string>

#include "tests/disc/areas/area.h"
#include "tests/disc/demo_pictures.h"
#include "tests/disc/flight/flight.h"
#include "tests/disc/start_animation.h"
#include "tests/disc/test_sounds.h"

int main(int count, char **arguments) {
    if (count != 3) return std::fprintf(stderr, "make_test_disc PROGRAM IMAGE\n"), 1;
    const std::string program = arguments[1];
    test_disc disc(program);
    if (program == "sounds" || program == "walk") add_sounds(disc);
    if (program == "demo") add_demo_pictures(disc), add_music(disc);
    if (program == "game_launcher") add_start_animation(disc);
    if (program == "main_game" || program == "whole_game") add_areas(disc);
    if (program == "whole_game") add_flight(disc);
    disc.write(arguments[2]);
}
