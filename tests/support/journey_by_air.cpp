/*
 * Builds the lists of stages that are played from the flight's side, where commands are chosen on
 * a panel. Each stage pairs a hand with a condition on the guest's variables, and the hand is held
 * or pushed until the condition is true. Small templates make the conditions, and joined() strings
 * the lists together. A list relies on the choice that the one before it leaves selected, so their
 * order matters.
 */
#include "tests/support/flight.h"
#include "tests/support/journey.h"

// Compared as plain numbers with the guest's area and destination, so the order counts.
enum { valley, town, lake };

constexpr global<i32, 0x1992> scrolled_lines; // of the credits

static bool has_landed() { return os9_child_data_ptr(tribes) != 0; }
template <int n> static bool answers() { return flies() && chosen_answer == n; }
static bool credits_scroll() { return flies() && scrolled_lines > 99; }
template <int n> static bool chooses_area() { return flies() && destination == n; }
template <int n> static bool is_over() { return flies() && area == n; }
template <int what> static bool comes_from() { return flies() && came_from == what; }

// clang-format off
stages open_the_game() {
    return {
        {"The animation ends by itself",          nothing,  flies},
        {"and so does the introduction",          nothing,  is_asked},
        {"The first command leads to the valley", button,   has_landed},
    };
}

// The panel has room for three commands. The third leads to the others.
static stages more() {
    // Ends with saving selected, which is where the stages that follow more() start to move from.
    return {
        {"The panel opens",                       nothing,  is_asked},
        {"The third command",                     to_right, chooses<more_commands>},
        {"has others, saving first",              button,   chooses<save_command>},
    };
}

stages save_and_load() {
    const stages save{
        {"There are three slots",                 button,   answers<1>},
        {"The game is saved in the first",        button,   comes_from<save_game>},
    };
    const stages load{
        {"Beside saving is loading",              to_right, chooses<load_command>},
        {"From the first slot, too",              button,   answers<1>},
        {"The game is loaded",                    button,   comes_from<load_game>},
    };
    // The panel has to be opened anew after saving, hence more() twice; the way to loading begins
    // at the save command.
    return joined({more(), save, more(), load});
}

// The list opens on first_in_list, and the hand goes right until `there` is chosen. For the lake
// it goes from 1 to 2. For the way back both are the valley, so that stage is over before its hand
// is used, and only the rest of 8 fields passes.
template <int first_in_list, int there> static stages travel() {
    return {
        {"The panel opens",                       nothing,  is_asked},
        {"The second command",                    to_right, chooses<travel_command>},
        {"lists the other areas",                 button,   chooses_area<first_in_list>},
        {"The wanted one is near",                to_right, chooses_area<there>},
        {"The way there takes a while",           button,   is_over<there>},
        {"Then the panel opens again",            nothing,  is_asked},
        {"The first command leads to the area",   button,   has_landed},
    };
}
stages fly_to_the_lake() { return travel<town, lake>(); }
stages fly_back() { return travel<valley, valley>(); }

stages watch_the_last_film() {
    return {
        {"The last film leads to the credits",     nothing,  credits_scroll},
    };
}

stages skip_the_opening() {
    // Stops at the open panel, still in flight. The button for the first command is left to
    // whoever goes on from here, as lose_a_life() does.
    return {
        {"The player cuts the opening short",     button,   [] { return flies() && shared && player_is_there(); }},
        {"The panel opens, with music",           nothing,  is_asked},
    };
}

stages watch_the_demonstration() {
    // The hand must rest while the demonstration travels, since a button is what ends it.
    return joined({more(), {
        {"Below saving",                          downwards, chooses<demonstration_command>},
        {"begins the demonstration",              button,    [] { return shows_itself != 0; }},
        {"It travels by itself",                  nothing,   is_over<town>},
        {"The player takes over",                 button,    [] { return shows_itself == 0; }},
        {"where he would have begun",             nothing,   is_asked},
    }});
}

stages save_without_room() {
    // Goes the same way as saving does, but expects the failure as the outcome. The NVRAM has to
    // be full beforehand, as no stage here fills it.
    return joined({more(), {
        {"There are three slots",                 button,   answers<1>},
        {"The NVRAM has room for none",           button,   comes_from<save_failed>},
        {"The panel opens again",                 nothing,  is_asked},
    }});
}

stages see_the_credits() {
    // The question comes up with answer 0 selected, so the hand has to move to answer 1 before the
    // button can end the game.
    return joined({more(), {
        {"Below saving is the demonstration",     downwards, chooses<demonstration_command>},
        {"and beside it",                         to_right,  chooses<quit_command>},
        {"asks whether it is meant",              button,    answers<0>},
        {"It is",                                 to_right,  answers<1>},
        {"That ends the game",                    button,    [] { return shared->handover_state == finish; }},
        {"The credits scroll",                    nothing,   credits_scroll},
    }});
}
// clang-format on

stages whole_journey() {
    return joined({open_the_game(), cross_the_valley(), save_and_load(), fly_to_the_lake(), dive_for_the_ball(),
                   fly_back(), bring_the_ball_back(), watch_the_last_film()});
}
