// Somebody flies on our disc.
#include <gtest/gtest.h>

#include "runtime/drivers/video.h"
#include "tests/disc/flight/pictures.h"
#include "tests/support/flight.h"
#include "tests/support/fresh_machine.h"
#include "tests/support/journey.h"

enum { valley, town, lake };

template <int n> static bool chooses_area() { return flies() && destination == n; }

// How far the picture is from one of an area, where nothing else is shown
static int distance_to(int area) {
    constexpr int first_row = 70, last_row = 140;
    skip_render = false;
    run_field(nothing);
    skip_render = true;
    const picture wanted = landscape(flight_places[area], 1, flight_places[area].caption);
    i64 sum = 0;
    for (int i = first_row * frame_width; i < last_row * frame_width; i++)
        for (const int colour : {0, 1, 2})
            sum +=
                std::abs(component(frame_buffer[i], colour) - component(wanted[static_cast<std::size_t>(i)], colour));
    return static_cast<int>(sum / ((last_row - first_row) * frame_width));
}

static void begin() {
    fresh_machine_with_game();
    main_loop_active = skip_render = true;
    play(skip_the_opening());
}

TEST(Flight, LeadsToAnotherArea) {
    begin();
    EXPECT_LT(distance_to(valley), 20);
    play({
        {"The second command",                     to_right, chooses<travel>                       },
        {"lists the other areas",                  button,   chooses_area<town>                    },
        {"The second is the lake",                 to_right, chooses_area<lake>                    },
        {"On the way somebody is met",             button,   [] { return encounter > 0; }          },
        {"The end of his film begins the landing", nothing,  [] { return area == lake; }           },
        {"The lake has a film of its own",         nothing,  [] { return scene_group == arrivals; }},
        {"Then the panel opens again",             nothing,  is_asked                              },
    });
    EXPECT_LT(distance_to(lake), 20);
    EXPECT_EQ(shared->record.area_number, lake);
    play({
        {"The first command leads into the area", button, [] { return os9_child_data_ptr(tribes) != 0; }}
    });
}

TEST(Flight, ShowsItselfUntilTheButtonIsPressed) {
    begin();
    play(watch_the_demonstration());
    EXPECT_EQ(area, valley);
    EXPECT_LT(distance_to(valley), 20);
}

TEST(Flight, EndsWithTheCredits) {
    begin();
    play(see_the_credits());
    const auto press_on = [] { play_until("A press ends them, and the program", button, [] { return false; }); };
    EXPECT_EXIT(press_on(), testing::ExitedWithCode(0), "");
}
