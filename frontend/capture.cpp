#include "frontend/capture.h"

void host_wav_open(const std::string &) {}
void host_wav_write(const stereo_frame *, int) {}
void host_dump_bmp(const u32 *, int, int, u64) {}
