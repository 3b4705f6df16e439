// The game's programs, by the addresses at which they always lie. A place in one is written tribes + 0x16774.
#pragma once
#include "runtime/machine/os9.h"

constexpr u32 launcher = launcher_address;                     // devices, saved games, and which program runs next
constexpr u32 tribes = fixed_module_address("cdi_tribes");     // the main game
constexpr u32 space = fixed_module_address("cdi_space");       // the flight between the areas
constexpr u32 nvrui = fixed_module_address("cdi_nvrui");       // the manager of saved games
constexpr u32 bumper = fixed_module_address("cdi_bumperanim"); // the animation at the start

// No program lies here. These addresses belong to what our C library has and the game's own has not.
constexpr u32 library = 0xC5800;
