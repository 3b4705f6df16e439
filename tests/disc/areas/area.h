// An area of the game's world, with its locations, who lives there and what lies about.
#pragma once
#include <string>
#include <vector>

#include "tests/disc/areas/cells.h"
#include "tests/disc/areas/person.h"
#include "tests/disc/areas/things.h"
#include "tests/disc/test_disc.h"

enum surroundings_kind { open_air, indoors, underground, under_water };

// Each has a location of its own, where the game expects it.
enum game_of_chance { no_game, reels, squares };

// What is done with the ball ends the game.
enum ending_action { ball_is_sold = 49, ball_is_back = 60 };

// Two people teach the parts of a skill, and the hermit likes to see it.
enum skill_action { learnt_silence = 33, learnt_counting, counting_drops };

// What is said at a location, and what it brings about. Topics are written {herbs}: the player can ask about them, and
// note them to ask others. They are listed in location.cpp.
struct happening {
    const char *about = nullptr; // the topic that leads to it
    std::string text;
    int given = 0;                // a kind of thing
    std::vector<int> wanted = {}; // kinds, one of which has to be offered
    int points = 0;               // below 0: the price
    int effects = 0;              // of event_effects
    int action = 0;
    int key = 0; // the game's own, of event_key: what leads to it in a fight
};

struct inhabitant {
    look looks;
    int energy = 100, damage = 10;
    int from = 0, to = 39; // the columns between which it walks
    int wakes = 0;         // and fights: 1 at once, 2 when the player comes near
    bool stays = false;
    bool remains = false; // beaten, it sits there; else it vanishes
};

struct found_thing {
    int number; // of all things in the world
    enum kind kind;
};

// Signs of cells are in cells.h. & is where the inhabitant stands, and a to f are things, in their order below. Things
// without a sign are what the inhabitant can give.
struct location {
    int number = 0;
    const char *name = "", *hint = ""; // below the play field, the hint in up to two lines
    surroundings_kind surroundings = open_air;
    struct {
        int up = -1, down = -1, left = -1, right = -1;
        int a = -1, b = -1, c = -1; // doors
    } ways = {};
    const char *cells = ""; // 20 lines of 40, behind an empty one
    std::vector<found_thing> things = {};
    std::vector<inhabitant> inhabitants = {}; // none or one
    std::vector<happening> happenings = {};
    struct {
        int column = 0, row = 0; // of the lowest of its six cells
        char sign = 0;           // of what it is made; 0: there is none
    } barrier = {};
    game_of_chance game = no_game;
};

struct area {
    int number;
    const char *file, *name;
    scenery colours;
    std::vector<location> locations;
};

extern const area valley, lake;
void add_area(test_disc &disc, const area &area);
void add_areas(test_disc &disc); // both, with all that is to be heard
