// Images as the game has them, and the instructions that load their colours. Plane A has 256, by what they are for.
#pragma once
#include "tests/disc/areas/cells.h"
#include "tests/disc/main_game/module.h"

using bytes = std::vector<u8>;

constexpr u32 first_cell_colour = 1, first_wave_colour = 80, first_front_colour = 96, spare_colour = 127,
              first_thing_colour = 161, first_player_colour = 192, first_inhabitant_colour = 208;

pixels common_palette(const std::vector<drawing> &images, std::size_t size);
numbers colours_from(u32 first, const pixels &palette, std::size_t count);
bytes coded(const drawing &image, const pixels &palette, u32 first_colour);

bytes images_of_player(), images_of_things();
