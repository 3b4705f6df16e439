#include "runtime/machine/log.h"

#include <cstdarg>
#include <cstdlib>

#include "runtime/machine/cpu.h"
#include "runtime/machine/files.h"
#include "runtime/machine/host.h"

static std::FILE *log_file;

void log_open() { log_file = host_open_file(saves_dir + "/recomp.log", "w"); }

static void write_line(const char *format, std::va_list arguments) {
    char line[1024];
    std::vsnprintf(line, sizeof line, format, arguments);
    std::fprintf(stderr, "%s\n", line);
    if (!log_file) return;
    std::fprintf(log_file, "%s\n", line);
    std::fflush(log_file);
}

void log_message(int level, const char *format, ...) {
    if (level > 0 && runahead_shadow) return;
    std::va_list arguments;
    va_start(arguments, format);
    write_line(format, arguments);
    va_end(arguments);
}

void log_fatal(const char *format, ...) {
    char message[1024];
    std::va_list arguments;
    va_start(arguments, format);
    std::vsnprintf(message, sizeof message, format, arguments);
    va_end(arguments);
    log_message(0, "FATAL: %s", message);
    if (guest_ram) log_ram_dump();
    if (!headless) host_fatal_message(message);
    std::exit(1);
}

void log_ram_dump() {
    std::FILE *file = host_open_file(saves_dir + "/ramdump.bin", "wb");
    if (!file) return;
    std::fwrite(guest_ram, 1, guest_ram_size, file);
    std::fclose(file);
}
