// The whole game, as somebody plays it who has no disc yet.
#include <gtest/gtest.h>

#include "tests/support/fresh_machine.h"
#include "tests/support/journey.h"

TEST(WholeGame, LeadsFromItsFirstPictureToAnEnding) {
    fresh_machine_with_game();
    main_loop_active = skip_render = true;
    for (const stage &stage : whole_journey()) {
        play_until(stage.what, stage.hand, stage.is_over, 5000);
        if (HasFatalFailure()) return;
    }
}
