#include "hd/sprite_layer.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cstring>
#include <functional>
#include <memory>

#include "frontend/main_loop.h"
#include "frontend/save_state.h"
#include "guest/abi/global.h"
#include "runtime/drivers/video.h"
#include "runtime/machine/os9.h"
#include "tests/disc/test_pictures.h"
#include "tests/support/fresh_machine.h"
#include "tests/support/journey.h"

constexpr u32 ground = 0x101010;

static u32 &pixel_at(picture &p, int x, int y) { return p[(14 + y) * 768 + 64 + 2 * x]; }

// A key picture whose play field has some rectangles on an even ground.
struct scene {
    std::unique_ptr<sprite_layer> layer = std::make_unique<sprite_layer>();
    picture shown = picture(768 * 240, ground);

    struct sprite {
        int x, y, width, height;
        u32 colour;
    };
    scene(std::initializer_list<sprite> sprites) {
        layer->valid = true;
        std::fill_n(layer->background_colour[0], play_field_width * play_field_height, ground);
        for (const sprite &s : sprites) {
            for (int y = s.y; y < s.y + s.height; y++) {
                for (int x = s.x; x < s.x + s.width; x++) {
                    layer->sprites[y][x] = 1;
                    std::fill_n(&pixel_at(shown, x, y), 2, s.colour);
                }
            }
        }
    }
};

static picture between(const scene &a, const scene &b, float moment) {
    picture result(768 * 240);
    hd_sprite_render(result.data(), a.shown.data(), b.shown.data(), *a.layer, moment);
    return result;
}

constexpr u32 red = 0xC00000, green = 0x00C000, blue = 0x0000C0;

TEST(SpriteLayer, DrawsFiguresOnTheirWay) {
    const scene a{
        {100, 50, 16, 32, red  },
        {200, 50, 16, 32, green}, // stands
        {250, 50, 3,  3,  blue }  // is too small to be known again
    };
    const scene b{
        {104, 50, 16, 32, red  },
        {200, 50, 16, 32, green},
        {254, 50, 3,  3,  blue },
        {20,  20, 16, 16, red  }  // has just come
    };
    ASSERT_TRUE(hd_sprite_match(*a.layer, *b.layer));
    for (const auto &[moment, moved] : {
             std::pair{0.25f, 1},
             {0.5f,  2},
             {0.75f, 3}
    }) {
        const scene expected{
            {100 + moved, 50, 16, 32, red  },
            {200,         50, 16, 32, green},
            {250,         50, 3,  3,  blue }
        };
        EXPECT_TRUE(between(a, b, moment) == expected.shown) << moment;
    }
}

// Red comes up to green, or leaves him, while blue walks elsewhere. Where the two touch they are one region.
TEST(SpriteLayer, ShowsEverybodyOnceWhereFiguresTouch) {
    for (const int height : {32, 12}) { // green may be a child, much smaller than both together
        const auto at = [&](int red_x, int blue_x) {
            return scene{
                {red_x,  50,          16, 32,     red  },
                {124,    82 - height, 16, height, green},
                {blue_x, 50,          16, 32,     blue }
            };
        };
        for (const auto &[from, to] : {
                 std::pair{100, 108},
                 {108, 100}
        }) {
            const scene a = at(from, 200), b = at(to, 204);
            ASSERT_TRUE(hd_sprite_match(*a.layer, *b.layer));
            for (const auto &[moment, moved] : {
                     std::pair{0.25f, 1},
                     {0.75f, 3}
            })
                EXPECT_TRUE(between(a, b, moment) == at(from, 200 + moved).shown)
                    << "from " << from << " at " << moment << ", green is " << height << " high";
        }
    }
}

TEST(SpriteLayer, LeavesWhatCoversTheScene) {
    scene a{
        {100, 50, 16, 32, red}
    };
    const scene b{
        {108, 50, 16, 32, red}
    };
    for (const int x : {102, 118}) { // on the figure, and on its way
        a.layer->covered[60][x] = 1;
        std::fill_n(&pixel_at(a.shown, x, 60), 2, blue);
    }
    ASSERT_TRUE(hd_sprite_match(*a.layer, *b.layer));
    picture middle = between(a, b, 0.5f);
    EXPECT_EQ(pixel_at(middle, 102, 60), blue);
    EXPECT_EQ(pixel_at(middle, 118, 60), blue);
    EXPECT_EQ(pixel_at(middle, 102, 61), ground);
    EXPECT_EQ(pixel_at(middle, 118, 61), red);
}

TEST(SpriteLayer, KnowsWhichPairsItCannotFill) {
    const scene a{
        {100, 50, 16, 32, red}
    };
    const scene far_away{
        {200, 50, 16, 32, red}
    };
    EXPECT_FALSE(hd_sprite_match(*a.layer, *a.layer)) << "nothing moves";
    EXPECT_FALSE(hd_sprite_match(*a.layer, *far_away.layer));

    // Another one appears beside a figure that stands. The figure is not taken for it.
    const scene company{
        {100, 50, 16, 32, red  },
        {106, 88, 16, 20, green}
    };
    EXPECT_FALSE(hd_sprite_match(*a.layer, *company.layer));

    scene other_place{
        {104, 50, 16, 32, red}
    };
    EXPECT_TRUE(hd_sprite_match(*a.layer, *other_place.layer));
    other_place.layer->background_index[0][0] = 1;
    EXPECT_FALSE(hd_sprite_match(*a.layer, *other_place.layer));
}

// Two halves, each too small to be known again, are one figure when at most 4 pixels lie between them.
TEST(SpriteLayer, TellsFiguresApart) {
    for (const int gap : {4, 5}) {
        const auto halves = [&](int x) {
            return scene{
                {x,           50, 2, 4, red},
                {x + 2 + gap, 50, 2, 4, red}
            };
        };
        EXPECT_EQ(hd_sprite_match(*halves(100).layer, *halves(104).layer), gap == 4) << gap;
    }
}

constexpr global<u32, 0x2822> background_buffer; // the game's own

TEST(SpriteLayer, SaysWhyAPictureHasNone) {
    const struct {
        const char *reason;
        std::function<void()> spoil;
    } cases[] = {
        {"no background buffer",       [] { background_buffer = 0x139FFF; }                                        },
        {"no background buffer",       [] { background_buffer = 0xF00000 - 51200; }                                },
        {"plane A not CLUT8",          [] { video_line_info.coding[173] = 3; }                                     },
        {"plane A not CLUT8",          [] { video_line_info.coding[14] = 0x21; }                                   },
        {"picture differs from plane", [] { std::fill_n(frame_buffer + 100 * frame_width, 9 * frame_width, 0xFF); }},
        {"too many sprite pixels",     [] { std::memset(ram_at(background_buffer), 63, 12801); }                   },
        {"not in cdi_tribes",          [] { fresh_machine(); }                                                     },
    };
    const auto layer = std::make_unique<sprite_layer>();
    begin_in_the_valley();
    skip_render = false;
    save_stream valley;
    ASSERT_EQ(save_snapshot_mem(valley), 0);
    for (const auto &[reason, spoil] : cases) {
        save_restore_mem(valley);
        host_run_field();
        ASSERT_TRUE(hd_sprite_extract(*layer, frame_buffer));
        spoil();
        EXPECT_FALSE(hd_sprite_extract(*layer, frame_buffer));
        EXPECT_FALSE(layer->valid);
        EXPECT_STREQ(sprite_reason, reason);
    }
}
