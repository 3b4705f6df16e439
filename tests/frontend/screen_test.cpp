/*
 * Feeds host_direct3d_is_too_slow made-up times to learn when it gives Direct3D up, and compares
 * the window title with settings put into the global host_settings.
 */
#include "frontend/screen.h"

#include <gtest/gtest.h>

#include "frontend/settings.h"

// The seconds after which Direct3D is given up, when each turn and its picture take as long; 0 if it never is.
static double direct3d_lasts(double turn, double picture) {
    // Kept between calls, so that the clock never runs backwards from one case to the next.
    static double now;
    for (int i = 0; i < 1000; i++, now += 1.0 / 60) host_direct3d_is_too_slow(now, now); // all was well
    const double start = now;
    while (now < start + 60) {
        now += turn;
        if (host_direct3d_is_too_slow(now - picture, now)) return now - start;
    }
    return 0;
}

TEST(Screen, Direct3DIsGivenUpWhenItKeepsTheGameSlow) {
    const double all_is_well = 1.0 / 60;
    EXPECT_NEAR(direct3d_lasts(0.2, 0.19), 1.5, 0.5);
    EXPECT_NEAR(direct3d_lasts(0.045, 0.022), 1.5, 0.5);
    // A turn of 17.9 ms is hardly longer than the 16.7 ms of all_is_well, but with half of it
    // spent on the picture it is enough.
    EXPECT_NEAR(direct3d_lasts(1.0 / 56, 0.009), 1.5, 0.5);
    EXPECT_EQ(direct3d_lasts(all_is_well, 0.016), 0) << "it waits for the screen";
    EXPECT_EQ(direct3d_lasts(0.1, 0.005), 0) << "the game itself is slow";
    EXPECT_EQ(direct3d_lasts(30, 30), 0) << "the machine stood still";
}

TEST(Screen, TheTitleTellsWhatTheKeysChange) {
    host_settings = {.aspect = zoom_to_fill, .filter = 2};
    EXPECT_EQ(host_title(true), "Vantorix HD  [zoom to fill width, CRT]  F2 save, F3 slot, F4 load, F5 invincible, "
                                "F6 interpolation, F7 run-ahead, F8 upscaler, F9 aspect, F10 filter, F11 fullscreen");
    EXPECT_EQ(host_title(false), "Vantorix HD  (GDI)");
    host_settings = {};
}
