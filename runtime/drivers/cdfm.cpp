#include "runtime/drivers/cdfm.h"

#include "runtime/machine/devices.h"
#include "runtime/machine/os9.h"

void cdfm_reset() {}
int cdfm_open(const char *) { return -1; }
void cdfm_close(int) {}
int cdfm_read(int, u32, u32, u32 &) { return os9_end_of_file; }
u32 cdfm_get_pos(int) { return 0; }
void cdfm_set_pos(int, u32) {}
u32 cdfm_file_size(int) { return 0; }
int cdfm_getstat(u32) { return os9_unknown_service; }
int cdfm_setstat(int, u32) { return os9_unknown_service; }
void cdfm_play_sector() {}
void cdfm_state_io(save_stream &) {}
