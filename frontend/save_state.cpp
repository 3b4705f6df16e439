#include "frontend/save_state.h"

int save_snapshot_mem(save_stream &) { return -1; }
int save_restore_mem(save_stream &) { return save_damaged; }
int save_write_slot(int) { return -1; }
int save_load_slot(int) { return -1; }
bool save_slot_info(int, std::string *) { return false; }
