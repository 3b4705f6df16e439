/*
 * Writes both groups of settings to their files in the saves folder, reads them back and hands in
 * options, to find which source wins and which values are refused. The settings are globals that
 * outlive a test, so each test sets them itself before it looks at them.
 */
#include "frontend/settings.h"

#include <gtest/gtest.h>

#include <fstream>

#include "runtime/machine/files.h"
#include "runtime/machine/log.h"
#include "tests/support/fresh_machine.h"

static void write_text(const std::string &name, const std::string &text) { std::ofstream(saves_dir + name) << text; }

TEST(Settings, OfTheDisplayLastAndYieldToTheCommandLine) {
    fresh_machine();
    host_settings = {2, 1, true};
    host_settings_write();
    EXPECT_EQ(host_read_text(saves_dir + "/settings.ini"), "aspect=2\nfilter=1\nfullscreen=1\n");

    host_settings = {.filter = 3}; // 0 is not told from nothing
    host_settings_read();
    EXPECT_EQ(host_settings.aspect, 2);
    EXPECT_EQ(host_settings.filter, 3);
    EXPECT_TRUE(host_settings.fullscreen);

    host_settings = {};
    // Numbers out of range are wrapped, not dropped: -1 becomes 3 and 6 becomes 2, as in counting
    // round four values. Filter=1 is the last of the filter lines and changes nothing, so the case
    // of a key matters.
    write_text("/settings.ini", "aspect=-1\r\n filter=1\nfullscreen=2\nfilter=six\nfilter=6\nFilter=1\nsize=7");
    host_settings_read();
    EXPECT_EQ(host_settings.aspect, 3);
    EXPECT_EQ(host_settings.filter, 2);
    EXPECT_TRUE(host_settings.fullscreen);
    host_settings = {};
}

TEST(Settings, OfTheGameLastAndIgnoreWhatCannotBe) {
    fresh_machine();
    hd_settings = {0, false, 1, 10};
    hd_settings_write();
    EXPECT_EQ(host_read_text(saves_dir + "/hd_settings.ini"), "runahead=0\ninterpolation=0\nupscaler=1\nslot=10\n");
    hd_settings = {};
    hd_settings_read();
    EXPECT_EQ(hd_settings.runahead, 0);
    EXPECT_FALSE(hd_settings.interpolation);
    EXPECT_EQ(hd_settings.upscaler, 1);
    EXPECT_EQ(hd_settings.slot, 10);

    // Here numbers out of range are dropped and what was there stays: runahead keeps 4 rather than
    // 5, upscaler 1, and slot 10 after both 0 and 11. Only interpolation takes its 7, as on.
    write_text("/hd_settings.ini", "runahead=4\nrunahead=5\nupscaler=3\nslot=0\nslot=11\ninterpolation=7\n");
    hd_settings_read();
    EXPECT_EQ(hd_settings.runahead, 4);
    EXPECT_TRUE(hd_settings.interpolation);
    EXPECT_EQ(hd_settings.upscaler, 1);
    EXPECT_EQ(hd_settings.slot, 10);

    hd_settings = {};
    host_remove_file(saves_dir + "/hd_settings.ini");
    hd_settings_read();
    EXPECT_EQ(hd_settings.runahead, 2);
}

TEST(Settings, OfTheGameYieldToTheCommandLine) {
    hd_settings = {};
    hd_apply_options();
    EXPECT_EQ(hd_settings.runahead, 2);
    for (const auto &[option, value] : {
             // More than the settings file may ask for, where 5 is already refused.
             std::pair{"--runahead",      "8"  },
             {"--interpolation", "off"},
             {"--upscale",       "hd" }
    })
        EXPECT_TRUE(hd_parse_option(option, value));
    EXPECT_FALSE(hd_parse_option("--filter", "1"));
    hd_apply_options();
    EXPECT_EQ(hd_settings.runahead, 8);
    EXPECT_FALSE(hd_settings.interpolation);
    EXPECT_EQ(hd_settings.upscaler, 1);

    hd_parse_option("--runahead", "9"); // more than there is
    hd_parse_option("--interpolation", "sprites");
    hd_parse_option("--upscale", "most");
    // The defaults must survive below, so nothing of the earlier 8, off and hd may be left either.
    hd_settings = {};
    hd_apply_options();
    EXPECT_EQ(hd_settings.runahead, 2);
    EXPECT_TRUE(hd_settings.interpolation);
    EXPECT_EQ(hd_settings.upscaler, 2);
}
