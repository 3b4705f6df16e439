#include "tests/support/recorded_run.h"

#include <string_view>

#include "frontend/capture.h"
#include "frontend/main_loop.h"
#include "runtime/machine/files.h"
#include "runtime/machine/log.h"
#include "tests/disc/test_sounds.h"
#include "tests/support/fresh_machine.h"
#include "tests/support/whole_file.h"

void start_walk() {
    test_disc disc("walk");
    add_sounds(disc);
    fresh_machine_with(disc);
    main_loop_active = true;
    for (int i = 0; i < 50; i++) host_run_field();
}

recorded_run record_fields(int count, const std::function<void()> &run_field) {
    recorded_run run;
    log_open();
    host_wav_open(saves_dir + "/sound.wav");
    for (int i = 0; i < count; i++) {
        host_pointer_input = {i / 20 % 3 - 1, 0, i / 50 % 2, 0};
        run_field();
        const std::string_view picture(reinterpret_cast<const char *>(frame_buffer), sizeof frame_buffer);
        run.pictures.push_back(std::hash<std::string_view>()(picture));
    }
    host_wav_close();
    for (const std::string &name : host_list_files(saves_dir))
        if (name != "disc.bin" && !name.starts_with("quick_"))
            run.files[name] = read_file<std::string>(saves_dir + "/" + name);
    run.files["memory"] = {reinterpret_cast<const char *>(guest_ram), guest_ram_size};
    return run;
}
