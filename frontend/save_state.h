// Save states: the whole machine in one stream of bytes, in memory for run-ahead and in ten files for the player.
#pragma once
#include <string>

#include "runtime/machine/save_stream.h"

// Snapshots live as long as the program runs. The stream can be used again and again, and keeps its room.
int save_snapshot_mem(save_stream &stream); // 0, or -1 while there is no process
int save_restore_mem(save_stream &stream);  // 0, or the stream's error

int save_write_slot(int slot); // 0 on success; a failure leaves the slot as it was
int save_load_slot(int slot);  // 0 on success; a failure leaves the machine as it was

bool save_slot_info(int slot, std::string *modified = nullptr); // whether there is such a file, and of when
