// The demo as its audience sees it: from the disc through file reading, display programs and decoding to the picture.
#include <gtest/gtest.h>

#include "tests/disc/programs/demo_pictures.h"
#include "tests/support/fresh_machine.h"
#include "tests/support/seen_picture.h"

// Between the title and the captions. Photograph and drawing are 82 apart.
constexpr int first_row = 90, end_row = 200;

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
        EXPECT_LT(difference(moment.shown, first_row, end_row), 20) << moment.codings;
    }
    main_loop_active = false;
}
