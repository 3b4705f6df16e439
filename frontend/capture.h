// What the program shows and plays, as files: BMP pictures and one WAV file.
#pragma once
#include <string>

#include "runtime/machine/host.h"

void host_wav_open(const std::string &path);
void host_wav_write(const stereo_frame *frames, int count);

void host_dump_bmp(const u32 *picture, int width, int height, u64 number);
