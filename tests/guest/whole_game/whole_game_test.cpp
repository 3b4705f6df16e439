// The whole game, as somebody plays it who has no disc yet.
#include <gtest/gtest.h>

#include "tests/support/fresh_machine.h"
#include "tests/support/journey.h"

TEST(WholeGame, LeadsFromItsFirstPictureToAnEnding) {
    fresh_machine_with_game();
    main_loop_active = skip_render = true;
    play(whole_journey());
}
