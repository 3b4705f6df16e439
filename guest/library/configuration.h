// The player's configuration: which devices there are, what they are called, and their parameters.
#pragma once
#include "runtime/machine/memory.h"

enum device_type { audio_device = 2, video_device = 3, pointer_device = 5 };

// These make a text of their own, or return null. It is the caller's to free.
text device_name(i32 type, i32 number); // the first of its type has number 1
text device_parameters(text name);
void free_text(text of_the_callers);
