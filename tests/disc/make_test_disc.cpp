// make_test_disc PROGRAM IMAGE: writes a disc image with a program of tests/disc/programs, or with the `whole_game`.
#include <cstdio>
#include <string>

#include "tests/disc/game.h"
#include "tests/disc/programs/demo_pictures.h"
#include "tests/disc/test_sounds.h"

int main(int count, char **arguments) {
    if (count != 3) return std::fprintf(stderr, "make_test_disc PROGRAM IMAGE\n"), 1;
    const std::string program = arguments[1];
    test_disc disc = program == "whole_game" ? game_disc() : test_disc(program);
    if (program == "sounds") add_sounds(disc);
    if (program == "demo") add_demo_pictures(disc), add_music(disc);
    disc.write(arguments[2]);
}
