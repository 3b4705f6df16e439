#include "tests/disc/main_game/module.h"

static const main_game_share player([](game_module &game) {
    // Before doors
    game.code.text(0xB91A, "The smoke burns your eyes.");
    game.code.text(0xB935, "The door is locked.");
    game.code.text(0xB949, "Cold air streams out here.");
    game.code.text(0xB964, "Your coat is warm.");
    game.code.text(0xB97C, "You freeze.");

    // A jump goes up, up, on, down, down.
    game.code.jump_table(0xC804, {0xC80E, 0xC80E, 0xC81A, 0xC822, 0xC822});
    game.code.jump_table(0xC858, {0xC862, 0xC862, 0xC86E, 0xC876, 0xC876});

    // A leap goes through all ten parts, and who falls tumbles backwards.
    game.code.jump_table(0xD920, {0xD934, 0xD956, 0xD970, 0xD998, 0xD9A6, 0xD9C2, 0xD9EA, 0xDA16, 0xDA3E, 0xDA5A});
    game.code.jump_table(0xDC76, {0xDC8A, 0xDCAC, 0xDCC6, 0xDCE0, 0xDCEE, 0xDD0A, 0xDD32, 0xDD5A, 0xDD82, 0xDD9E});
    game.code.words(0xBE8C, {32, 24, 16, 8});
    game.code.words(0xBED0, {32, 24, 16, 8});

    // The sound of each image from 31 to 65: fists swing high, low and in the middle, and so does the blade.
    constexpr u32 whoosh = 0xD7AC, deep_whoosh = 0xD7B2, short_whoosh = 0xD7B8, swish = 0xD7BE, silence = 0xD7C4;
    numbers sounds(35, silence);
    for (const int first : {31, 37})
        sounds[first - 31] = whoosh, sounds[first - 30] = deep_whoosh, sounds[first - 29] = short_whoosh;
    for (int image = 60; image <= 65; image++) sounds[image - 31] = swish;
    game.code.jump_table(0xD766, sounds);

    // What the keys do for who drifts, from 71 on
    numbers drift(137, 0xE1AA);
    const auto key = [&](int code, u32 place) { drift[code - 71] = place; };
    constexpr u32 rise = 0xE062, sink = 0xE0F8, to_left = 0xE148, to_right = 0xE186;
    key(71, rise), key(72, rise), key(73, rise), key(75, to_left), key(77, to_right);
    key(79, sink), key(80, sink), key(81, sink), key(107, 0xE4F6), key(207, 0xDEAE);
    for (u32 code = 115; const u32 push : {0xE120, 0xE15E, 0xE0A8, 0xE0D0, 0xE00E}) key(code++, push);
    for (u32 code = 131; const u32 push : {0xE07C, 0xE036, 0xDFE2}) key(code++, push);
    game.code.jump_table(0xDED0, drift);

    constexpr u32 upright = 5;
    game.data.longs(0x4C06, {upright, upright}); // it drifts neither up or down nor to a side
    game.data.longs(0x4C18, {63});               // the brightness
});
