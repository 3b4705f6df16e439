/*
 * Runs a play with its own function in place of one_field, which notes the input and a picture
 * hash field by field. Afterwards the sound file is closed and the machine saved in slot 10, both
 * before the folder is read, so that the files are complete.
 */
#include "tests/support/recorded_run.h"

#include <string_view>

#include "frontend/capture.h"
#include "frontend/save_state.h"
#include "runtime/machine/files.h"
#include "runtime/machine/log.h"
#include "tests/support/fresh_machine.h"
#include "tests/support/hand.h"
#include "tests/support/whole_file.h"

recorded_run record(const std::function<void()> &play, const std::function<void()> &run_it) {
    recorded_run run;
    log_open();
    host_wav_open(saves_dir + "/sound.wav");
    one_field = [&] {
        run.hand.push_back(host_pointer_input);
        run_it();
        // An undrawn field still counts in hand, so pictures may be the shorter list.
        if (skip_render) return;
        const std::string_view picture(reinterpret_cast<const char *>(frame_buffer), sizeof frame_buffer);
        run.pictures.push_back(std::hash<std::string_view>()(picture));
    };
    play();
    one_field = host_run_field;
    host_wav_close();
    EXPECT_EQ(save_write_slot(10), 0);
    for (const std::string &name : host_list_files(saves_dir))
        if (name != "disc.bin") run.files[name] = read_file<std::string>(saves_dir + "/" + name);
    return run;
}

void expect_same_end(const recorded_run &run, const recorded_run &other) {
    EXPECT_EQ(run.files.size(), other.files.size());
    for (const auto &[name, content] : run.files) EXPECT_TRUE(other.files.at(name) == content) << name;
}

void walk_about(int fields) {
    // At i = 70 the first value is 70 / 20 % 3 - 1 = -1 and the third 70 / 50 % 2 = 1.
    for (int i = 0; i < fields; i++) run_field({i / 20 % 3 - 1, 0, i / 50 % 2, 0});
}
