// The program as it is played, with a guest program that uses the operating system as the game does.
#include <gtest/gtest.h>

#include "runtime/machine/log.h"
#include "tests/disc/test_disc.h"
#include "tests/support/fresh_machine.h"
#include "tests/support/played_program.h"

// The program is played twice from the same image, each time with a data folder of its own. Log
// and memory must then agree, so nothing in them may depend on the folder or on the host's timing.
TEST(Program, ServesItsGuestTheSameWayEveryTime) {
    fresh_machine();
    test_disc disc("system_calls");
    disc.add_file("worker", guest_program("worker"));
    const std::string image = saves_dir + "/disc.bin";
    disc.write(image);

    const std::string options = "--interp --frames 400 ";
    const played_program first = play(saves_dir + "/first", options + image);
    const played_program second = play(saves_dir + "/second", options + image);
    EXPECT_EQ(first.status, 0);
    EXPECT_EQ(first.log, second.log);
    EXPECT_EQ(first.memory.size(), guest_ram_size);
    // Compared as a plain truth value, because EXPECT_EQ would print the memory's bytes when they
    // differ.
    EXPECT_TRUE(first.memory == second.memory);
    // The second child finds the shared number at 1236 and leaves 1237, so the data module must
    // outlive the first child.
    EXPECT_EQ(first.console, R"(-- a child and shared data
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
