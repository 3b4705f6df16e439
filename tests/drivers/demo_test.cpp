// The demo as its audience sees it: from the disc through file reading, display programs and decoding to the picture.
#include <gtest/gtest.h>

#include <cstdlib>

#include "frontend/main_loop.h"
#include "runtime/drivers/video.h"
#include "runtime/machine/disc.h"
#include "runtime/machine/dispatch.h"
#include "runtime/machine/host.h"
#include "runtime/machine/log.h"
#include "runtime/machine/os9.h"
#include "tests/disc/programs/demo_pictures.h"
#include "tests/support/fresh_machine.h"
#include "tests/disc/test_pictures.h"

// On average, of a colour component; between the title and the captions. Photograph and drawing are 82 apart.
static double difference(const picture &wanted) {
    u64 sum = 0;
    constexpr int first = 90 * frame_width, end = 200 * frame_width;
    for (int i = first; i < end; i++)
        for (int shift : {0, 8, 16})
            sum +=
                std::abs(static_cast<int>(wanted[i] >> shift & 255) - static_cast<int>(frame_buffer[i] >> shift & 255));
    return static_cast<double>(sum) / (3 * (end - first));
}

TEST(Demo, ShowsItsPicturesInEveryCoding) {
    test_disc disc("demo");
    add_demo_pictures(disc);
    fresh_machine_with(disc);
    main_loop_active = true;

    const picture photo = photograph(), drawing = line_drawing();
    const struct {
        const char *codings;
        int field;
        const picture &shown;
    } moments[] = {
        {"DYUV, RL7",          150,  photo  },
        {"CLUT8, DYUV",        450,  photo  },
        {"CLUT7 at the start", 935,  photo  },
        {"CLUT4 in the end",   1170, drawing},
        {"RL7, CLUT4",         1350, drawing},
        {"768 pixels",         1680, photo  },
        {"RL3",                1835, drawing},
        {"upper CLUT7",        2070, photo  },
        {"lower CLUT7",        2250, photo  },
        {"RGB555",             2550, photo  },
    };
    int field = 0;
    for (const auto &moment : moments) {
        for (; field < moment.field; field++) {
            skip_render = field + 1 < moment.field;
            host_run_field();
        }
        EXPECT_LT(difference(moment.shown), 20) << moment.codings;
    }
    main_loop_active = false;
}
