#include "frontend/update.h"

void upd_start(const std::string &, bool) {}
