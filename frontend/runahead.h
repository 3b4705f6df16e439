// Run-ahead and look-ahead of the HD edition: fields that are run to see their picture, and then rolled back.
#pragma once
#include "runtime/machine/cpu.h"

inline i64 hd_real_fields; // fields that were not rolled back

int hd_runahead_field(); // one turn; 0 when there is no process yet and the caller runs an ordinary one
void hd_reset_key_frames();

// --runahead, --interpolation and --upscale; both editions take them
bool hd_parse_option(const char *option, const char *value);
void hd_apply_options(); // over the settings of the file
