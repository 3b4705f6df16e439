/*
 * Brings the machine into a known state for a test. start_anew resets global switches and the
 * processor, fresh_machine also empties the data folder, and boot opens a disc image and loads its
 * launcher. The functions for discs and for the game are built from these, and start_game_again
 * leaves the folder alone so that saved files remain.
 */
#include "tests/support/fresh_machine.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "frontend/program.h"
#include "runtime/drivers/video.h"
#include "runtime/machine/disc.h"
#include "runtime/machine/host.h"
#include "runtime/machine/log.h"
#include "runtime/machine/os9.h"
#include "tests/disc/test_disc.h"
#include "tests/support/test_module.h"

static void start_anew() {
    headless = true;
    runahead_shadow = skip_render = defer_cursor = false;
    host_pointer_input = {};
    cpu = {};
    expected_a5 = 0;
    invincible_flag = false;
    start_machine();
}

void fresh_machine() {
    // Tests run side by side, each in a process of its own.
    static const std::filesystem::path folder = [] {
        const auto base = std::filesystem::temp_directory_path() / "vantorix_tests";
        std::filesystem::create_directories(base);
        // create_directory returns false for a folder that exists, so two processes that try the
        // same number cannot both get it.
        for (int i = 0;; i++)
            if (const auto own = base / std::to_string(i); std::filesystem::create_directory(own)) return own;
    }();
    static const struct remover {
        const bool made_by_child = testing::internal::InDeathTestChild();
        ~remover() {
            // A death test's child inherits this object and would remove the folder that its
            // parent still uses. A child that made the folder itself does remove it.
            if (testing::internal::InDeathTestChild() != made_by_child) return; // the parent goes on
            std::error_code error;
            std::filesystem::remove_all(folder, error);
        }
    } at_exit;
    disc_open({});
    std::error_code is_open; // Windows removes no open file: the next one to write it empties it
    for (const auto &file : std::filesystem::directory_iterator(folder)) std::filesystem::remove_all(file, is_open);

    saves_dir = folder.generic_string();
    start_anew();
}

static void boot(const std::string &image) {
    if (disc_open(image)) log_fatal("the test disc cannot be opened");
    const disc_dir_entry *file = disc_lookup("cdi_launcher");
    // Without a launcher on the disc, a module made here takes its name and place.
    const std::vector<u8> launcher = file ? disc_read_file(*file) : test_module{"cdi_launcher"}.bytes();
    os9_load_main(launcher.data(), static_cast<u32>(launcher.size()));
}

void fresh_machine_with(const test_disc &disc) {
    fresh_machine();
    const std::string image = saves_dir + "/disc.bin";
    disc.write(image);
    boot(image);
}

void fresh_machine_with(const std::string &program) { fresh_machine_with(test_disc(program)); }

void fresh_machine_with_game() {
    fresh_machine();
    boot(GAME_DISC);
}

void fresh_machine_with_damaged_game(const char *file, u32 first_sector, u32 count) {
    fresh_machine_with_game();
    // The place must be looked up while the whole disc is still open.
    const u32 damaged = disc_lookup(file)->start_sector + first_sector;
    const std::string image = saves_dir + "/disc.bin";
    std::filesystem::copy_file(GAME_DISC, image);
    std::fstream content(image, std::ios::binary | std::ios::in | std::ios::out);
    // The product is formed in 64 bits, since a byte offset on a disc can be too large for 32.
    content.seekp(i64{damaged} * disc_raw_sector_size);
    content << std::string(count * disc_raw_sector_size, '\0');
    // Closing writes out what is still buffered, before boot reads the image.
    content.close();
    // The intact game has already been loaded, so the machine starts over with the damaged copy.
    start_anew();
    boot(image);
}

void start_game_again() {
    start_anew();
    boot(GAME_DISC);
}
