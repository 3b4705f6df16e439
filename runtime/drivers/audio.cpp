#include "runtime/drivers/audio.h"

#include <limits>

#include "runtime/machine/devices.h"
#include "runtime/machine/os9.h"

void audio_init() {}
void audio_decode_xa_sector(const u8 *) {}
int audio_getstat(u32) { return os9_unknown_service; }
int audio_setstat(u32) { return os9_unknown_service; }
i64 audio_next_event_time() { return std::numeric_limits<i64>::max(); }
void audio_soundmap_service() {}
void audio_field_service() {}
void audio_state_io(save_stream &) {}
