// Pictures between two key pictures A and B, for any pair: blocks of A are found again in B, and blocks that move together
// are drawn on their way.
#pragma once
#include "runtime/machine/cpu.h"

void hd_block_motion(const u32 *a, const u32 *b);                            // once for each pair
void hd_block_render(u32 *output, const u32 *a, const u32 *b, float moment); // from 0, where A is, to 1
