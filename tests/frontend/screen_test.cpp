#include "frontend/screen.h"

#include <gtest/gtest.h>

#include "frontend/settings.h"

TEST(Screen, TheTitleTellsWhatTheKeysChange) {
    host_settings = {.aspect = zoom_to_fill, .filter = 2};
    EXPECT_EQ(host_title(true), "Vantorix HD  [zoom to fill width, CRT]  F2 save, F3 slot, F4 load, F5 invincible, "
                                "F6 interpolation, F7 run-ahead, F8 upscaler, F9 aspect, F10 filter, F11 fullscreen");
    EXPECT_EQ(host_title(false), "Vantorix HD  (GDI)");
    host_settings = {};
}
