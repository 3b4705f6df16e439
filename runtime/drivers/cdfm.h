// The CD file manager: open disc files, and real-time play of interleaved sectors into the guest's buffers.
#pragma once

struct save_stream;

void cdfm_reset();
void cdfm_state_io(save_stream &stream);
