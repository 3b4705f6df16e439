/*
 * Builds the lists of stages that are played in the main game, and plays its beginning for tests
 * that start there. Conditions look at the guest's own variables: the location and position, the
 * screen, the menu's caption, and what is carried. Short lists for taking a thing, using one and
 * leaving are fitted between the walks. They contain no walking, so the stage before them must end
 * at the right spot.
 */
#include "guest/main_game/objects/objects.h"
#include "guest/main_game/player/player.h"
#include "guest/main_game/display/display.h"
#include "guest/main_game/screens/screens.h"
#include "guest/main_game/story/story.h"
#include "guest/main_game/world/world.h"
#include "runtime/machine/os9.h"
#include "tests/disc/areas/things.h"
#include "tests/support/fresh_machine.h"
#include "tests/support/journey.h"

// Each area counts its locations from 0, so meadow and shore are the same number, and in<>()
// cannot tell the valley from the lake.
enum { meadow, village, house, cliff, cave, tower = 20, hall = 28 };
enum { shore, pier, lighthouse, lantern_room, water = 25, fair = 54, inn = 59 };

// The main game's process must have its data and the shared block must be set before anything in
// it is looked at.
static bool walks() { return os9_child_data_ptr(tribes) != 0 && shared; }
template <int location> static bool in() { return walks() && place->location == location; }
// Does not ask whether the main game runs, so it belongs in stages behind the landing. Both
// coordinates must match exactly after some field.
template <int x, int y> static bool at() { return place->x == x && place->y == y; }
template <int n> static bool chooses() { return panel == captions && caption == n; }
// One carried object of the kind is enough, even if others of it lie elsewhere.
template <kind n> static bool has() {
    for (i32 i = 0; i < object_count; i++)
        if (object_at(i).kind == n && object_at(i).state == carried) return true;
    return false;
}
template <int event> static bool speaks() { return screen == conversation && current_event == event; }
// The screen alone does not do, as a window can still be open over the play field.
static bool plays_on() { return screen == play_field && window_is_closed; }

// Simply the opposite of walks(), so it is also true while the main game is still starting.
static bool flies() { return !walks(); }

// In the list of things the player chooses what to do, and then with which.
enum deed { using_it, looking_at_it, laying_it_down, offering_it };
constexpr global<i32, 0x66> selected_line;
constexpr global<array<i32, 18>, 0x6A> things_in_list;
constexpr global<u8, 0x46A> chosen_deed;
constexpr global<i32, 0x470> selected_deed;
// The list holds numbers of objects, so the selected line leads to an object first and then to its
// kind.
template <kind n> static bool selects() { return object_at(things_in_list[selected_line]).kind == n; }

// clang-format off
template <kind n> static stages take() {
    // The button is pushed on after the thing is carried, until the message about it has gone.
    return {
        {"The menu begins with talking",       button,       chooses<0>},
        {"Picking up comes three words later", to_right,     chooses<3>},
        {"It is picked up",                    button,       has<n>},
        {"and mentioned",                      button,       plays_on},
    };
}

template <int deed, kind n> static stages choose() {
    // Deeds stand in two columns, so deed % 2 is the column. For offering_it, 3, the hand goes
    // right until 1 is selected, then down until 3. For using_it, 0, both conditions hold at once
    // and neither hand is used. The last stage only selects the thing; the button that confirms it
    // is the caller's next stage.
    return {
        {"The menu begins with talking",       button,       chooses<0>},
        {"Things come two words later",        to_right,     chooses<2>},
        {"Their list opens",                   button,       [] { return screen == inventory; }},
        {"One chooses what to do",             to_right,     [] { return selected_deed >= deed % 2; }},
        {"in two rows",                        downwards,    [] { return selected_deed >= deed; }},
        {"and then with what",                 button,       [] { return chosen_deed != 0; }},
        {"It is in the list",                  downwards,    selects<n>},
    };
}

static stages leave() {
    // The menu has rows of five words: down leads from 0 to 5, and right from there to 9.
    return {
        {"The menu",                           button,       chooses<0>},
        {"has a second row",                   downwards,    chooses<5>},
        {"Its last word",                      to_right,     chooses<9>},
        {"leads back to the flight",           button,       flies},
    };
}

stages cross_the_valley() {
    // Ends in the hall at x = 14, right before the rubble. bring_the_ball_back() relies on that,
    // for it uses the iron bar there without a step.
    const stages to_the_tower{
        {"The next location is beside it",     to_right,     in<village>},
        {"Its inhabitant is near",             to_right,     at<2, 15>},
        {"To talk to him is the first choice", button,       chooses<0>},
        {"His first word is the ball",         button,       speaks<0>},
        {"which he has seen",                  button,       speaks<6>},
        {"Farewell",                           other_button, chooses<0>},
        {"and back to the game",               other_button, plays_on},
        {"Behind the house",                   to_right,     in<tower>},
        {"is the tower",                       to_right,     at<26, 15>},
        {"Its door is open",                   button,       in<hall>},
        {"but rubble bars the way",            to_right,     at<14, 15>},
    };
    // No walk comes before the apple, so it must be within reach where the player lands.
    return joined({take<apple>(), to_the_tower, leave()});
}

stages dive_for_the_ball() {
    // Ends under water beside the ball, where take<golden_ball>() can begin at once.
    const stages into_the_lake{
        {"Beside the shore",                   to_right,     in<pier>},
        {"somebody fishes",                    to_right,     at<5, 12>},
        {"To talk to him is the first choice", button,       chooses<0>},
        {"The fish look at the ball",          button,       speaks<0>},
        {"in the lake",                        to_right,     [] { return answer == 2; }},
        {"down the ladder",                    button,       speaks<1>},
        {"Farewell",                           other_button, chooses<0>},
        {"and back to the game",               other_button, plays_on},
        {"The ladder",                         to_right,     at<24, 12>},
        {"leads into the water",               downwards,    in<water>},
        {"One sinks to the ground",            downwards,    [] { return place->y == 18; }},
        {"The ball lies by the rock",          to_left,      [] { return place->x == 13; }},
    };
    // He may drift on while the hand rests, so the first condition is a bound and not an exact
    // place. Behind the ladders the height is asked for as well as the location, so that the next
    // walk begins on the floor.
    const stages to_the_lantern{
        {"Below the hole",                     to_right,     [] { return place->x >= 22; }},
        {"a push against the drift stops it",  to_left,      [] { return drifts_sideways == no_way; }},
        {"The ladder leads back to the pier",  upwards,      [] { return in<pier>() && place->y == 12; }},
        {"Back to the shore",                  to_left,      in<shore>},
        {"The lighthouse",                     to_left,      at<7, 12>},
        {"is open",                            button,       in<lighthouse>},
        {"Its ladder",                         to_right,     at<33, 12>},
        {"leads up to the lantern",            upwards,      [] { return in<lantern_room>() && place->y == 15; }},
        {"Before its wall lies iron",          to_right,     at<37, 15>},
    };
    // Both things have to be carried before leaving: the bar clears the rubble later, and the ball
    // goes to the keeper.
    return joined({into_the_lake, take<golden_ball>(), to_the_lantern, take<iron_bar>(), leave()});
}

stages bring_the_ball_back() {
    // Waits for the landing to be complete; the flight's last stage asks only for the main game's
    // data.
    const stages arrival{
        {"He stands where he left",            nothing,      in<hall>},
    };
    const stages to_the_keeper{
        {"The rubble gives way",               button,       [] { return !barrier; }},
        {"and the game goes on",               other_button, plays_on},
        {"The keeper is near",                 to_right,     at<29, 15>},
    };
    const stages farewell{
        {"He takes the ball",                  button,       [] { return happened(48) != 0; }},
        {"Then the last film begins",          button,       flies},
    };
    // The rubble must go first, since the keeper stands behind it. The button that opens each
    // farewell or to_the_keeper list confirms the thing selected by choose().
    return joined({arrival, choose<using_it, iron_bar>(), to_the_keeper, choose<offering_it, golden_ball>(), farewell});
}

stages fall_into_the_cave() {
    // Ends while the player is still dazed, so a stage that follows has to wait until he can walk
    // again.
    return {
        {"Beside the meadow is the cliff",     to_left,      in<cliff>},
        {"A ladder",                           to_left,      at<36, 15>},
        {"leads up",                           upwards,      at<36, 9>},
        {"to a slide",                         to_left,      at<24, 15>},
        {"At the wall grows ivy",              to_left,      at<11, 15>},
        {"It leads down into a cave",          downwards,    [] { return in<cave>() && place->y == 7; }},
        {"Who lets go too early",              to_left,      [] { return place->x == 10; }},
        {"falls, and has to rest",             nothing,      [] { return player->dazed != 0; }},
    };
}

stages lose_a_life() {
    // Expects the open panel that skip_the_opening() ends with.
    const stages landing{
        {"To the valley",                      button,       walks},
    };
    // The crouch must outlast the hand's rest of 8 fields, since the next stage pushes only to the
    // right.
    const stages to_the_hermit{
        {"The rock hangs low",                 to_right,     at<19, 15>},
        {"Crouching",                          downwards,    [] { return player->crouches != 0; }},
        {"one gets on",                        to_right,     at<25, 15>},
        {"To talk to the hermit",              button,       chooses<0>},
        {"disturbs his counting",              button,       speaks<0>},
        {"Asked about it",                     button,       speaks<1>},
        {"he becomes angry",                   button,       plays_on},
        {"and strikes again and again",        to_right,     flies},
    };
    return joined({landing, fall_into_the_cave(), to_the_hermit});
}
// clang-format on

void begin_in_the_valley() {
    fresh_machine_with_game();
    main_loop_active = skip_render = true;
    play(skip_the_opening());
    // The position is asked for too, as it is still 0 when the main game has only just begun to
    // run.
    play_until("The first command leads to the valley", button, [] { return walks() && place->x != 0; });
    for (int field = 0; field < 150; field++) run_field(nothing); // the picture comes, and the valley's name goes
}

void meet_the_gardener() {
    // The village is part of the condition because x = 14 could be met in the meadow already.
    play_until("The player passes him", to_right, [] { return in<village>() && place->x == 14; });
}
