// make_test_disc PROGRAM IMAGE: writes a disc image that runs a guest program of this folder, or `whole_game`: what a newcomer
// plays who has no disc yet.
#include <cstdio>
#include <string>

#include "tests/disc/areas/area.h"
#include "tests/disc/programs/demo_pictures.h"
#include "tests/disc/flight/flight.h"
#include "tests/disc/bumper/start_animation.h"
#include "tests/disc/test_sounds.h"

static test_disc game_disc() {
    test_disc disc;
    disc.add_file("cdi_launcher", guest_program("game_launcher"));
    for (const char *other : {"cdi_bumperanim", "program_c_params", "cdi_nvrui", "nvrui_pictures"})
        disc.add_file(other, guest_program(other));
    disc.add_file("cdi_space", flight_module());
    disc.add_file("cdi_tribes", main_game_module());
    add_start_animation(disc);
    add_flight(disc);
    add_areas(disc);
    return disc;
}

int main(int count, char **arguments) {
    if (count != 3) return std::fprintf(stderr, "make_test_disc PROGRAM IMAGE\n"), 1;
    const std::string program = arguments[1];
    test_disc disc = program == "whole_game" ? game_disc() : test_disc(program);
    if (program == "sounds" || program == "walk") add_sounds(disc);
    if (program == "demo") add_demo_pictures(disc), add_music(disc);
    if (program == "game_launcher") add_start_animation(disc);
    if (program == "main_game") add_areas(disc);
    disc.write(arguments[2]);
}
