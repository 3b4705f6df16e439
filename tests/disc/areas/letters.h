// The game's two fonts: one for messages, whose pixels are half as wide, and one for lists.
#pragma once
#include <vector>

#include "runtime/machine/cpu.h"

std::vector<u8> message_font(), list_font();
