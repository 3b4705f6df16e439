// Every system call of the guest comes through here.
#include "runtime/machine/os9.h"

#include <ctime>

#include "runtime/machine/dispatch.h"
#include "runtime/machine/host.h"
#include "runtime/machine/os9_tables.h"
#include "runtime/machine/text.h"

// Reports a code once, by its low byte. While the machine runs ahead the flag stays untouched,
// because the line would be dropped and the later real call would then go unreported.
static int unknown_call(u32 code) {
    bool &reported_once = kernel.reported_once[code & 0xFF];
    if (!reported_once && !runahead_shadow) {
        reported_once = true;
        log_message(1, "unimplemented OS-9 call $%02x at %06x (%s): returning E$UnkSvc", code, cpu.pc - os9_call_size,
                    disp_symbol_for(cpu.pc));
    }
    return os9_unknown_service;
}

static int call(u32 code) {
    // Handlers take their arguments from `cpu` and return 0 or an error number, which os9_syscall
    // hands to the guest. F_Chain needs no return, since log_fatal does not come back.
    switch (code) {
    case F_Link: return os9_F_Link();
    case F_Load: return os9_F_Load();
    case F_UnLink: return os9_F_UnLink();
    case F_Fork: return os9_F_Fork();
    case F_Wait: return os9_F_Wait();
    case F_Chain: log_fatal("F$Chain not supported");
    case F_Exit: return os9_F_Exit();
    case F_Mem: return os9_F_Mem();
    case F_Send: return os9_F_Send();
    case F_Icpt: return os9_F_Icpt();
    case F_Sleep: return os9_F_Sleep();
    case F_ID: return os9_F_ID();
    case F_SPrior: return 0;
    case F_Time: return os9_F_Time();
    case F_UnLoad: return os9_F_UnLoad();
    case F_RTE: return os9_F_RTE();
    case F_TLink: return 0;
    case F_DatMod: return os9_F_DatMod();
    case F_SetSys: return os9_F_SetSys();
    case F_SRqMem: return os9_F_SRqMem();
    case F_SRtMem: return os9_F_SRtMem();
    case F_Event: return os9_F_Event();
    case F_Alarm: return os9_F_Alarm();
    case F_SigMask: return os9_F_SigMask();
    case F_SRqCMem: return os9_F_SRqCMem();
    case I_Dup: return os9_I_Dup();
    case I_Create: return os9_I_Create();
    case I_Open: return os9_I_Open();
    case I_Delete: return os9_I_Delete();
    case I_Seek: return os9_I_Seek();
    case I_Read: return os9_I_Read();
    case I_Write: return os9_I_Write();
    case I_ReadLn: return os9_I_ReadLn();
    case I_WritLn: return os9_I_WritLn();
    case I_GetStt: return os9_I_GetStt();
    case I_SetStt: return os9_I_SetStt();
    case I_Close: return os9_I_Close();
    default: return unknown_call(code);
    }
}

// What looks like a return address on the guest's stack shows where a call came from; 0 when the long there does not.
// Odd ones are waits.
static u32 return_address_at(u32 word) {
    const u32 value = load(cpu.a[7] + 2 * word);
    // An even value counts as soon as it lies in the translated range, but an odd one must also be
    // an entry that the dispatcher knows.
    return in_translated_range(value) && (value % 2 == 0 || disp_lookup(value)) ? value : 0;
}

std::string os9_backtrace(u32 words, std::size_t enough) {
    std::string text;
    // The length is tested before an entry is added, so the text can pass `enough` by one entry. A
    // six-digit address takes 7 characters with its blank, which with the NUL fills `entry`.
    for (u32 i = 0; i < words && text.size() < enough; i++) {
        char entry[8];
        if (const u32 address = return_address_at(i))
            text.append(entry, std::snprintf(entry, sizeof entry, " %06x", address));
    }
    return text;
}

static void trace(u32 code) {
    u32 caller = 0;
    // Takes the nearest plausible return address; `caller` stays 0 if the top 24 longs hold none.
    for (u32 i = 0; i < 24 && !caller; i++) caller = return_address_at(i);
    log_message(2, "os9 %02x d0=%08x d1=%08x d2=%08x a0=%06x from %06x caller %06x (%s)", code, cpu.d[0], cpu.d[1],
                cpu.d[2], cpu.a[0], cpu.pc, caller, disp_symbol_for(caller));
    if (log_level >= 3) log_message(2, "   bt:%s", os9_backtrace(64, 480).c_str());
}

u32 os9_syscall(u32 code, u32 return_address) {
    // Set before the call because handlers may move it: whatever stands in cpu.pc afterwards is
    // where the guest goes on.
    cpu.pc = return_address;
    if (log_level >= 2) trace(code);

    // Taken before the call, which may switch processes: the parked call below belongs to the one
    // that asked.
    os9_process &caller = os9_current();
    cpu.c = 0;
    if (const int error = call(code)) {
        cpu.c = 1;
        // Carry tells the guest that the call failed, and only the low word of D1 takes the
        // number: with error 216, 0x12345678 becomes 0x123400D8.
        cpu.d[1] = (cpu.d[1] & 0xFFFF0000) | error;
    }
    // A pc that stands one call size before the return address means that the same call will run
    // again, so its parked state has to survive until then.
    if (cpu.pc != return_address - os9_call_size) caller.parked_call = 0; // it need not be made again
    return cpu.pc;
}

// ---- calls that need no tables

int os9_F_Mem() {
    cpu.d[0] = cpu.a[1] = 0; // a data area keeps its size
    return 0;
}

int os9_F_ID() {
    cpu.d[0] = 1, cpu.d[1] = 0; // the main process and its user, whoever asks
    return 0;
}

int os9_F_Time() {
    constexpr std::time_t start_of_1996 = 820'454'400;
    // Headless, the date follows the guest clock from the start of 1996 UTC, so it does not depend
    // on when the program is run.
    const std::time_t now = headless ? start_of_1996 + cpu.guest_clock / guest_clock_rate : std::time(nullptr);
    const std::tm local = *std::localtime(&now);
    const i64 ticks = cpu.guest_clock / os9_tick;
    // One byte each for hour, minute and second: 13:05:09 gives 0x000D0509. The date has the year
    // in the high word, so 1 January 1996 gives 0x07CC0101.
    cpu.d[0] = local.tm_hour << 16 | local.tm_min << 8 | local.tm_sec;
    cpu.d[1] = (local.tm_year + 1900) << 16 | (local.tm_mon + 1) << 8 | local.tm_mday;
    // The tick rate is in the high word and the ticks within the current second in the low one:
    // 250 ticks give 0x00640032.
    cpu.d[2] = 100 << 16 | static_cast<u32>(ticks % 100);
    cpu.d[3] = static_cast<u32>(ticks);
    return 0;
}

int os9_F_SetSys() {
    constexpr u32 read = 1u << 31, ticks_per_second = 14;
    const u32 variable = cpu.d[0] & 0xFFFF;
    if (cpu.d[1] & read) {
        // Only variable 14 has an answer of its own; a read of any other yields the tick count.
        // Writes change nothing and still succeed.
        cpu.d[2] = variable == ticks_per_second ? 100 : static_cast<u32>(cpu.guest_clock / os9_tick);
        if (log_level >= 2) log_message(2, "F$SetSys read %x -> %u", variable, cpu.d[2]);
    } else if (log_level >= 2) {
        log_message(2, "F$SetSys write %x = %x (ignored)", variable, cpu.d[2]);
    }
    return 0;
}

// ---- names in guest memory

template <class Belongs> static std::string read_while(u32 address, u32 longest, Belongs belongs) {
    std::string text;
    // The length is checked first, so no byte beyond the limit is loaded. The character that ends
    // the text is left out, and the caller's address does not move.
    for (char c; text.size() < longest && belongs(c = load<char>(address)); address++) text += c;
    return text;
}

std::string os9_read_text(u32 address, u32 longest) {
    return read_while(address, longest, [](char c) { return c != 0 && c != '\r' && c != '\n' && c != ' '; });
}

std::string os9_read_name(u32 address, u32 longest) {
    return read_while(address, longest, [](char c) {
        return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') || c == '$' || c == '.' ||
               c == '_';
    });
}

// Moves the caller's own address to the first blank, control character or NUL. Bytes are unsigned
// here, so those from 0x80 up count as text.
void os9_skip_text(u32 &address) {
    while (load<u8>(address) > ' ') address++;
}

// Keeps 31 characters and a NUL; the rest of a longer name is dropped.
void os9_keep_name(char (&kept)[32], const std::string &name) { std::snprintf(kept, sizeof kept, "%s", name.c_str()); }

bool os9_same_name(const char (&kept)[32], const std::string &name) {
    // The name is cut to 31 characters like the kept one, or a longer name would never match its
    // own entry. Names that differ only after that, or only in case, are therefore the same.
    return equal_ignoring_case(kept, name.substr(0, sizeof kept - 1).c_str());
}
