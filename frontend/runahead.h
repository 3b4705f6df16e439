// Run-ahead and look-ahead of the HD edition: fields that are run to see their picture, and then rolled back.
#pragma once
#include "runtime/machine/cpu.h"

inline i64 hd_real_fields; // fields that were not rolled back

int hd_runahead_field(); // one turn; 0 when there is no process yet and the caller runs an ordinary one
void hd_reset_key_frames();
