// What the space module's functions find when they run: its display tables, and the signal at the end of every frame.
#pragma once

void start_space_display(); // for run_guest to prepare the machine with
