// The panel's pages, and the bands of the picture in which they appear.
#pragma once
#include "guest/space/picture.h"

// clang-format off

enum page { first_page, options_page, confirmation_page, slot_page, destination_page, notice_page, question_page };
constexpr function<void(i32 page)>      show_page{space + 0x261A};
i32 pointed_at(i32 page);
void follow_hand(i32 page);                                         // to another answer, or to a press

void write_chosen_slot();

constexpr i32 upper_band = 128, middle_band = 151, lower_band = 174;
inline auto hide_lower_bands() { return hide_bands(upper_band, middle_band, lower_band); }
inline auto open_lower_bands() { return open_bands(upper_band, middle_band, lower_band); }
inline auto close_lower_bands() { return close_bands(upper_band, middle_band, lower_band); }

void draw_areas();
void place_marker();
