#include "frontend/program.h"

#include "frontend/edition.h"
#include "frontend/main_loop.h"
#include "frontend/platform/platform.h"
#include "runtime/machine/host.h"
#include "runtime/machine/log.h"

void host_fatal_message(const char *text) { platform_message("Recomp fatal error", text, icon_error); }

void main_program(const std::vector<std::string> &) {
    log_message(1, "%s %s", program_title, program_version);
    host_main_loop();
}
