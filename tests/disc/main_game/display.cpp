#include "tests/disc/main_game/module.h"

// Instructions of the display controller
constexpr i64 nothing = 0x10000000, first_colours = 0xC3000000, third_colours = 0xC3000002;
constexpr i64 colour(u32 number, u32 rgb) { return i64{0x80 + number} << 24 | rgb; }
constexpr i64 sixteen_colours = 0xC000151B, all_colours = 0xC0001511; // in plane A
constexpr i64 narrow_pixels = 0x78000500, pixels = 0x78000400;

static const main_game_share display([](game_module &game) {
    // Either fade is slow and quick in turn. As somebody begins to speak the play field fades out slowly, and so the text has to
    // come in quickly: in a slow fade the speaker gives way, as he does at the end.
    game.data.longs(0x4B92, {1});

    // The rows above the play field and above the panel, when there are texts below them, and when there are pictures
    constexpr u32 ink = 0xE8DCB8, highlight = 0xEBA030, background = 0x303030;
    game.data.longs(0x4B9A, {first_colours, colour(0, background), colour(1, ink), colour(2, highlight),
                             sixteen_colours, narrow_pixels});
    game.data.longs(0x4BB2, {nothing, nothing, nothing, nothing, all_colours, pixels});

    game.data.longs(0x4D7E, {first_colours, colour(0, background), nothing, nothing, all_colours, pixels});

    // Paper, ink and highlight of lists
    for (const u32 place : {0x4C1E, 0x419A})
        game.data.longs(place, {third_colours, colour(0, background), colour(1, ink), colour(2, highlight)});

    game.data.bytes(0x4233, {1}); // colours cycle
});
