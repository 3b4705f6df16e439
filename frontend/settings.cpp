#include "frontend/settings.h"

const char *host_aspect_name(int) { return ""; }
const char *host_filter_name(int) { return ""; }
const char *hd_upscaler_name(int) { return ""; }
void host_settings_read() {}
void host_settings_write() {}
void hd_settings_read() {}
void hd_settings_write() {}
