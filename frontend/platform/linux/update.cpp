// This host looks for no updates.
#include "frontend/platform/update.h"

// The body is left as it was, so a caller may read it only after true.
bool upd_http_get(const std::string &, const std::string &, std::size_t, std::string &) { return false; }
std::string platform_sha256(const std::string &) { return {}; }

// Empty means that there is no folder.
std::string platform_private_folder(const std::string &) { return {}; }
unsigned long platform_process_id() { return 0; }
bool platform_start_powershell(const std::string &) { return false; }
