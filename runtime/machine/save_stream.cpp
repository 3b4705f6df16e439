#include "runtime/machine/save_stream.h"

void save_stream_bytes(save_stream &, void *, u64) {}
