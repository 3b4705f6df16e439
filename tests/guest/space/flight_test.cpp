// Somebody flies on our disc.
#include <gtest/gtest.h>

#include "runtime/drivers/video.h"
#include "tests/disc/flight/pictures.h"
#include "tests/support/flight.h"
#include "tests/support/fresh_machine.h"

enum { valley, town, lake };

constexpr global<i32, 0x1992> scrolled_lines; // of the credits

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
    reach_panel();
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
    play({
        {"The third command",         to_right,  chooses<more>                   },
        {"has others",                button,    chooses<save>                   },
        {"One below",                 downwards, chooses<watch>                  },
        {"begins the demonstration",  button,    [] { return shows_itself != 0; }},
        {"It travels by itself",      nothing,   [] { return area == town; }     },
        {"The player takes over",     button,    [] { return shows_itself == 0; }},
        {"where he would have begun", nothing,   is_asked                        },
    });
    EXPECT_EQ(area, valley);
    EXPECT_LT(distance_to(valley), 20);
}

TEST(Flight, EndsWithTheCredits) {
    begin();
    play({
        {"The third command",        to_right,  chooses<more>                                  },
        {"has others",               button,    chooses<save>                                  },
        {"One below",                downwards, chooses<watch>                                 },
        {"and beside it",            to_right,  chooses<begin_anew>                            },
        {"asks whether it is meant", button,    [] { return chosen_answer == 0; }              },
        {"It is",                    to_right,  [] { return chosen_answer == 1; }              },
        {"That ends the game",       button,    [] { return shared->handover_state == finish; }},
        {"The credits scroll",       nothing,   [] { return scrolled_lines > 99; }             },
    });
    const auto press_on = [] { play_until("A press ends them, and the program", button, [] { return false; }); };
    EXPECT_EXIT(press_on(), testing::ExitedWithCode(0), "");
}
