#include "frontend/runahead.h"

int hd_runahead_field() { return 0; }
void hd_reset_key_frames() {}
bool hd_parse_option(const char *, const char *) { return false; }
void hd_apply_options() {}
