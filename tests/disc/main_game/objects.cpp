#include "tests/disc/areas/things.h"
#include "tests/disc/main_game/module.h"

// Which function each kind has for its use
constexpr struct {
    enum kind kind;
    u32 use;
} uses[] = {
    {lucky_coin,     0x2050},
    {knife,          0x1D7C},
    {apple,          0x1FA8},
    {whistle,        0x1E9C},
    {loaf,           0x1DFA},
    {plank,          0x1D12},
    {herbs,          0x1F88},
    {little_key,     0x1E30},
    {darts,          0x1E46},
    {odd_drink,      0x1F08},
    {rope_ladder,    0x1D36},
    {mushroom,       0x1D9A},
    {balloon_ticket, 0x1EDE},
    {iron_bar,       0x1E70},
    {blowpipe,       0x1D68},
    {pearl,          0x2240},
};
constexpr u32 nothing_happens = 0x1EB2;

static const main_game_share objects([](game_module &game) {
    constexpr u32 room = 58;
    numbers kinds(room, 255), places(room, nothing_happens);
    for (u32 i = 7; const auto &[kind, use] : uses) {
        kinds[i] = kind, places[i] = use;
        i = (i + 11) % room;
    }
    game.data.bytes(0x4112, kinds);
    game.code.jump_table(0x1C9E, places);

    game.code.text(0x1BF0, "That has no use.");
    game.code.text(0x1C0E, "You have fifty darts.");
    game.code.text(0x224E, "The game is over there.");
    game.code.text(0x22F0, "Nothing happens.");
    game.code.text(0x3FDE, "You have nothing there.");
    game.code.text(0x406E, "nothing");

    // What it does to the player
    game.code.text(0x29D4, "You should have asked somebody before.");
    game.code.text(0x2A36, "It tastes of old socks.");
    game.code.text(0x2AB4, "Your stomach turns around.");
    game.code.text(0x2B22, "That was good.");
    game.code.text(0x2FCE, "Everything turns, and you feel weak.");
    game.code.text(0x3046, "It burns on your tongue.");
    game.code.text(0x30BA, "You see two of everything.");
    game.code.text(0x312E, "You wake up an hour later.");
    game.code.text(0x318E, "You could pull out trees!");
    game.code.text(0x31EE, "Sweet and juicy.");
    game.code.text(0x3242, "You feel better.");
    game.code.text(0x32A0, "It makes you hum a tune.");
    game.code.text(0x3330, "It was empty.");
    game.code.text(0x34D8, "Something bites you.");
    game.code.text(0x3540, "It goes off in your hand.");
    game.code.text(0x35B4, "Now your fingers are blue.");
    game.code.text(0x361C, "It falls to dust.");
    game.code.text(0x366C, "Ouch! It was hot.");
    game.code.text(0x3A34, "You are full of energy.");
    game.code.text(0x2F1A, "That was too much.");
    game.code.text(0x3D80, "Good bye!");

    // What it does around him
    game.code.text(0x2CAE, "The little door is open.");
    game.code.text(0x2D64, "It gives way.");
    game.code.text(0x2B7E, "The rock is too hard.");
    game.code.text(0x2B9A, "It is lost.");
    game.code.text(0x2EAA, "Where are your hands?");
    game.code.text(0x3D10, "These are worth something");
    game.code.text(0x3D2A, "All worthless.");
});
