// This host plays no sound.
#include "frontend/platform/sound.h"

bool platform_open_sound(int) { return false; }
bool platform_sound_block_free(int) { return false; }
void platform_play_sound_block(int, const stereo_frame *) {}
void platform_close_sound() {}
