#include "runtime/machine/host.h"

void host_audio_open(int) {}
void host_audio_write(const stereo_frame *, int) {}
