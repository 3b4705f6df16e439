/*
 * Crashes child processes by a forbidden write and by std::terminate, and expects of each the
 * fatal report and exit code 1.
 */
#include <gtest/gtest.h>

#include "frontend/platform/platform.h"
#include "runtime/machine/host.h"
#include "tests/support/fresh_machine.h"

TEST(Crash, EndsInTheFatalReport) {
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    fresh_machine();
    platform_catch_crashes();
    runahead_shadow = true;
    // volatile keeps the compiler from leaving the write out.
    const auto write_nowhere = [] { *reinterpret_cast<volatile int *>(0x1234) = 1; };
    EXPECT_EXIT(write_nowhere(), testing::ExitedWithCode(1), "host exception c0000005 at .* .address .*1234");
    EXPECT_EXIT(std::terminate(), testing::ExitedWithCode(1), "host exception 00000016");
}
