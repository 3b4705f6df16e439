// The program as it is played, with a guest program that uses the operating system as the game does.
#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <iterator>

#ifdef _WIN32
#include <process.h>
#endif

#include "runtime/machine/log.h"
#include "tests/support/fresh_machine.h"
#include "tests/support/test_disc.h"

static std::string content(const std::string &path, std::ios::openmode mode) {
    std::ifstream file(path, mode);
    return {std::istreambuf_iterator<char>(file), {}};
}

struct played {
    std::string log, memory;
};

// In a folder of its own, as everybody's first time.
static played play(const std::string &folder, const std::string &disc) {
    std::filesystem::create_directory(folder);
    const std::string program = folder + "/vantorix";
    std::filesystem::copy_file(VANTORIX_PROGRAM, program);
#ifdef _WIN32
    _spawnl(_P_WAIT, program.c_str(), "vantorix", "--headless", "--interp", "--frames", "400", disc.c_str(), nullptr);
#else
    const std::string command = program + " --headless --interp --frames 400 " + disc + " 2>/dev/null";
    EXPECT_EQ(std::system(command.c_str()), 0);
#endif
    return {content(folder + "/saves/recomp.log", std::ios::in),
            content(folder + "/saves/ramdump.bin", std::ios::binary)};
}

static std::string console_lines(const std::string &log) {
    std::string lines;
    const std::string mark = "[console] ";
    for (std::size_t at = log.find(mark); at != log.npos; at = log.find(mark, at)) {
        at += mark.size();
        lines += log.substr(at, log.find('\n', at) + 1 - at);
    }
    return lines;
}

TEST(Program, ServesItsGuestTheSameWayEveryTime) {
    fresh_machine();
    test_disc disc;
    disc.add_file("cdi_launcher", guest_program("system_calls"));
    disc.add_file("worker", guest_program("worker"));
    const std::string image = saves_dir + "/disc.bin";
    disc.write(image);

    const played first = play(saves_dir + "/first", image), second = play(saves_dir + "/second", image);
    EXPECT_EQ(first.log, second.log);
    EXPECT_EQ(first.memory.size(), guest_ram_size);
    EXPECT_TRUE(first.memory == second.memory);
    EXPECT_EQ(console_lines(first.log), R"(-- a child and shared data
data module 0
fork 0
child 2
worker's parameters 2
its link to the data 0
its memory 0
ended 2
with status 42
shared number 1236
fork 0
child 3
worker's parameters 1
its link to the data 0
its memory 0
ended 3
with status 41
shared number 1237
-- modules
load 0
link 0
unlink 0
links left 2
link 221
-- time
slept for 100
line_event 0
60 pictures took 100
-- signals
alarm 0
signal 500
end of signal 500
woken after 50
two signals wait
signal 1
signal 2
end of signal 2
end of signal 1
both are done
-- files
create 0
write 0
bytes 14
close 0
open 0
read 0
Words to keep
read on 211
delete 0
open 216
-- the end
)");
}
