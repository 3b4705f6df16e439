// The panel's pages.
#pragma once
#include "guest/space/picture.h"

// clang-format off

enum page { first_page, options_page, confirmation_page, slot_page, destination_page, notice_page };
constexpr function<void(i32 page)>      show_page{space + 0x261A};
i32 answer_of_zone(i32 table, const i32 (&answers)[4]);

void write_chosen_slot();

void draw_areas();
void place_marker();
