/*
 * Formats messages and writes each finished line to stderr and, once log_open has succeeded, to
 * the log file as well. A fatal error takes the same path: log_fatal reports through log_message,
 * adds the guest's registers, stack and memory if guest memory exists, and exits. log_crash only
 * clears the run-ahead mark and passes the host's fault on to log_fatal. saves_dir must be set
 * before log_open, as the paths are built from it.
 */
#include "runtime/machine/log.h"

#include <atomic>
#include <cstdarg>
#include <cstdlib>

#include "runtime/machine/cpu.h"
#include "runtime/machine/dispatch.h"
#include "runtime/machine/files.h"
#include "runtime/machine/host.h"

constexpr int longest_message = 1023;

static std::FILE *log_file;

void log_open() {
    if (log_file) std::fclose(log_file);
    log_file = host_open_file(saves_dir + "/recomp.log", "w");
}

void log_message(int level, const char *format, ...) {
    if (level > 0 && runahead_shadow) return;
    // Room for 1023 characters, the line feed and the NUL: vsnprintf cuts a longer message, so
    // strcat still fits.
    char line[longest_message + 2];
    std::va_list arguments;
    va_start(arguments, format);
    std::vsnprintf(line, longest_message + 1, format, arguments);
    va_end(arguments);
    std::strcat(line, "\n");

    // In one piece: the update thread writes lines too.
    std::fputs(line, stderr);
    if (!log_file) return;
    std::fputs(line, log_file);
    std::fflush(log_file); // the program may die right after
}

// Where the guest was, and how it came there: the return addresses among the topmost longs of its stack.
static void log_machine() {
    const u32 *d = cpu.d, *a = cpu.a;
    log_message(0, "  pc=%06x d=%08x %08x %08x %08x %08x %08x %08x %08x", cpu.pc, d[0], d[1], d[2], d[3], d[4], d[5],
                d[6], d[7]);
    log_message(0, "  a=%08x %08x %08x %08x %08x %08x %08x %08x", a[0], a[1], a[2], a[3], a[4], a[5], a[6], a[7]);
    for (u32 offset = 0; offset < 64 * 4; offset += 4)
        if (const u32 found = load(a[7] + offset); in_translated_range(found))
            log_message(0, "  stack+%03x: %06x (%s)", offset, found, disp_symbol_for(found));
}

void log_fatal(const char *format, ...) {
    static std::atomic_flag reporting;
    // The flag is never cleared, so a second entry, such as a fault while the dump is written,
    // ends the program at once instead of starting another report.
    if (reporting.test_and_set()) std::_Exit(1); // the report itself has failed

    char text[longest_message + 1];
    std::va_list arguments;
    va_start(arguments, format);
    std::vsnprintf(text, sizeof text, format, arguments);
    va_end(arguments);
    const std::string message = text + (log_known_fault.empty() ? "" : "\n\n" + log_known_fault);

    log_message(0, "FATAL: %s", message.c_str());
    if (guest_ram) {
        log_machine();
        log_ram_dump();
    }
    if (!headless) host_fatal_message(message.c_str());
    std::exit(1);
}

void log_crash(unsigned long code, const void *instruction, const void *address) {
    runahead_shadow = false;
    log_fatal("host exception %08lx at %p (address %p)", code, instruction, address);
}

void log_ram_dump() {
    std::FILE *file = host_open_file(saves_dir + "/ramdump.bin", "wb");
    if (!file) return;
    std::fwrite(guest_ram, 1, guest_ram_size, file);
    std::fclose(file);
}
