#include "tests/disc/game.h"

#include "tests/disc/areas/area.h"
#include "tests/disc/bumper/start_animation.h"
#include "tests/disc/flight/flight.h"

const test_disc &game_programs() {
    static const test_disc disc = [] {
        test_disc made;
        for (const char *name : {"cdi_launcher", "cdi_bumperanim", "program_c_params", "cdi_nvrui", "nvrui_pictures"})
            made.add_file(name, guest_program(name));
        made.add_file("cdi_space", flight_module());
        made.add_file("cdi_tribes", main_game_module());
        return made;
    }();
    return disc;
}

test_disc game_disc() {
    test_disc disc = game_programs();
    add_start_animation(disc);
    add_flight(disc);
    add_areas(disc);
    return disc;
}
