#include "tests/disc/areas/games.h"
#include "tests/disc/main_game/module.h"

static const main_game_share screens([](game_module &game) {
    const auto texts = [&](u32 at, std::initializer_list<const char *> lines) {
        numbers places;
        for (const char *line : lines) places.push_back(game.add_text(line));
        game.point_to_code(at, places);
    };

    // The menu: two rows of five captions, and what each leads to
    texts(0x4D98, {"talk", "topics", "things", "pick up", "advice", "ask", "pay", "skills", "status", "leave"});
    game.data.longs(0x4DC0, {5, 13, 21, 29, 37, 5, 13, 21, 29, 37});
    game.data.longs(0x4DE8, {8, 8, 8, 8, 8, 26, 26, 26, 26, 26});
    game.code.jump_table(0x16350,
                         {0x16364, 0x1636C, 0x16374, 0x1637C, 0x16384, 0x1638C, 0x16394, 0x1639C, 0x163A4, 0x163AC});
    game.code.text(0x16156, "You cannot leave here.");

    // Advice, which is also spoken
    texts(0x50E4, {"walk: arrows", "climb: up, down", "jump: up + side", "talk: Z nearby", "use: Z, things",
                   "fight: X + arrow"});
    game.data.longs(0x50FC, {5, 18, 31, 5, 18, 31});
    game.data.longs(0x5114, {8, 8, 8, 26, 26, 26});
    game.code.jump_table(0x19DD0, {0x19DDC, 0x19DEE, 0x19DE2, 0x19DFA, 0x19DF4, 0x19DE8});

    // Topics that the player has heard of
    texts(0x4D00, {"ask about it", "note it", "forget it"});
    game.data.longs(0x4D0C, {5, 18, 31});
    game.data.longs(0x4D18, {8, 8, 8});
    game.code.text(0x14136, "You have noted nothing yet.");
    game.code.text(0x148F2, "There is no orange word to note.");
    game.code.text(0x14A8C, "You know of %s.");
    game.code.text(0x14AA1, "You cannot keep more in mind. Forget something first.");
    game.code.text(0x14AE4, "You note %s.");
    game.code.text(0x14C64, "You forget %s.");

    // Points that one offers
    game.code.text(0x14FEE, "%d");
    game.code.text(0x14FF1, " ");
    game.code.text(0x15096, "You want to pay %d and have %d.");
    game.code.text(0x151BE, "You have one point.");
    game.code.text(0x151D3, "You have %d points.");
    game.code.text(0x151EA, "I pay");

    // There could be eight skills, each made up of four things that one has learnt. The hermit likes this one.
    texts(0x4F4A, {"Counting drops", "without a word"});
    game.data.longs(0x4F8A, {learnt_counting, learnt_counting, learnt_silence, learnt_silence});
    constexpr i64 hand = 79, fish = shell + 1;
    game.data.longs(0x500A, {hand, hand, fish, fish});
    game.data.longs(0x508A, {counting_drops});
    game.code.text(0x18EA0, "You have not learnt anything.");
    game.code.text(0x1923E, "You cannot do that yet.");

    // Three reels of a game of chance, and what they show
    numbers x, y;
    for (const reel_place &reel : reels_in_picture) x.push_back(reel.x), y.push_back(reel.y);
    game.data.longs(0x4E86, x);
    game.data.longs(0x4E92, y);
    numbers symbols;
    for (i64 i = 0; i < 21; i++) symbols.push_back((3 * i + i / 7) % 8);
    game.data.longs(0x4EA6, symbols);

    // Shots
    game.code.text(0x1343C, "You have no more darts.");
    game.code.text(0x13D92, "You have nothing to shoot with.");
    game.code.text(0x13DBD, "Not here.");

    // What the record that outlives a run says of objects, by their area and state
    game.code.jump_table(0x19494, {0x194A2, 0x194BA, 0x194DA, 0x194FA, 0x1951A, 0x1953A, 0x1955A});
    game.code.jump_table(0x19798, {0x197BA, 0x197CA, 0x197DC, 0x197EE, 0x19800, 0x19812, 0x19824, 0x19836, 0x19848,
                                   0x1985C, 0x19870, 0x19884, 0x19898, 0x198AC, 0x198C0, 0x198CE, 0x198DC});
});
