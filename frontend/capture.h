// What the program shows and plays, as files: BMP pictures and one WAV file. A file that cannot be written is left out.
#pragma once
#include <string>

#include "runtime/machine/host.h"

void host_wav_open(const std::string &path);
void host_wav_write(const stereo_frame *frames, int count);
void host_wav_close(); // completes the file; happens by itself when the program ends

void host_dump_bmp(const u32 *picture, int width, int height, u64 number); // frame_NUMBER.bmp in the data folder
