// Events: named numbers that programs wait for. The end of every picture sets `line_event` to 1.
#include <iterator>

#include "runtime/machine/os9_tables.h"

// An event's ID is its index plus this: index 3 is known to the guest as 0x10003.
constexpr u32 first_id = 0x10000;

static os9_event *os9_event_by_id(u32 id) {
    // The subtraction is unsigned, so an ID below first_id wraps to a huge index and fails the
    // same test: 5 becomes 0xFFFF0005.
    os9_event *event = id - first_id < std::size(kernel.events) ? &kernel.events[id - first_id] : nullptr;
    return event && event->in_use ? event : nullptr;
}

static i32 index_of(const std::string &name) {
    for (i32 i = 0; i < std::ssize(kernel.events); i++)
        if (kernel.events[i].in_use && os9_same_name(kernel.events[i].name, name)) return i;
    return -1;
}

// Takes the first free slot and returns its index, or -1 when the table is full. It does not look
// for a duplicate name; create_event does so beforehand.
i32 os9_event_create(const std::string &name, i32 value, i16 wait_increment, i16 signal_increment) {
    for (i32 i = 0; i < std::ssize(kernel.events); i++) {
        os9_event &event = kernel.events[i];
        if (event.in_use) continue;
        event = {1, {}, value, wait_increment, signal_increment};
        os9_keep_name(event.name, name);
        return i;
    }
    return -1;
}

void os9_signal_line_event() {
    // A negative index means that there is no such event. The value is set, not added to, so
    // several pictures without a wait between them count as one.
    if (kernel.line_event >= 0) kernel.events[kernel.line_event].value = 1;
}

// Numbers of the guest overflow without harm.
static void add(i32 &value, u32 change) { value = static_cast<i32>(value + change); }

// ---- F$Event, by the function in D1

static int link_event() {
    const std::string name = os9_read_name(cpu.a[0], 63);
    const i32 index = index_of(name);
    if (log_level >= 2) log_message(2, "Ev$Link '%s' -> %d", name.c_str(), index);
    if (index < 0) {
        log_message(1, "Ev$Link '%s': no such event", name.c_str());
        return os9_no_such_event;
    }
    cpu.d[0] = first_id + index;
    return 0;
}

static int create_event() {
    const std::string name = os9_read_name(cpu.a[0], 63);
    const i32 value = static_cast<i32>(cpu.d[0]);
    const i16 wait_increment = static_cast<i16>(cpu.d[2]), signal_increment = static_cast<i16>(cpu.d[3]);
    if (index_of(name) >= 0) return os9_event_exists;
    const i32 index = os9_event_create(name, value, wait_increment, signal_increment);
    if (index < 0) return os9_event_table_full;
    log_message(1, "Ev$Creat '%s' value %d winc %d sinc %d", name.c_str(), value, wait_increment, signal_increment);
    cpu.d[0] = first_id + index;
    return 0;
}

static int delete_event() {
    const i32 index = index_of(os9_read_name(cpu.a[0], 63));
    if (index < 0) return os9_no_such_event;
    // The line event stays although success is reported: its slot could otherwise go to a new
    // event, which every picture would then set to 1.
    if (index != kernel.line_event) kernel.events[index] = {};
    return 0;
}

static int wait_for_event(os9_event &event, bool relative) {
    os9_process &process = os9_current();
    // The limits are taken from the registers on the first attempt only; a retry compares with
    // those kept in the process.
    if (!os9_is_retry()) {
        if (relative) { // from now on, and after a signal, it waits for these values
            // With the event at 5, relative limits 1 and 2 become 6 and 7. The function in D1
            // turns into the absolute wait, or a repeated call would add the value again.
            cpu.d[1] = (cpu.d[1] & 0xFFFF0000) | Ev_Wait;
            cpu.d[2] += event.value;
            cpu.d[3] += event.value;
        }
        process.lowest = static_cast<i32>(cpu.d[2]);
        process.highest = static_cast<i32>(cpu.d[3]);
    }
    if (event.value >= process.lowest && event.value <= process.highest) {
        // The guest gets the value that ended its wait, before the increment. At value 1 with an
        // increment of -1, D1 is 1 and the event drops to 0, so a second wait for 1 is held up.
        cpu.d[1] = event.value;
        add(event.value, event.wait_increment);
        return 0;
    }
    const u32 return_address = cpu.pc;
    // Stepped back before delivery, so that the place to return to is the call itself. Without a
    // signal the address is restored before the process is parked for a retry.
    cpu.pc -= os9_call_size; // after a signal's handler it waits on
    if (os9_deliver_signal()) return 0;
    cpu.pc = return_address;
    return os9_wait_retry();
}

int os9_F_Event() {
    const u32 function = cpu.d[1] & 0xFF;
    switch (function) {
    case Ev_Link: return link_event();
    case Ev_UnLnk: return 0;
    case Ev_Creat: return create_event();
    case Ev_Delet: return delete_event();
    }
    if (function == Ev_Info || function > Ev_SetR) {
        log_message(1, "F$Event function %x not implemented", function);
        return os9_unknown_service;
    }

    // The functions from here on need an existing event; those above work by name or, like
    // Ev_UnLnk, succeed without looking at the ID.
    os9_event *event = os9_event_by_id(cpu.d[0]);
    if (!event) return os9_no_such_event;
    // Copied before any change, because Ev_Set and Ev_SetR return the former value in D1.
    const i32 value = event->value;
    switch (function) {
    case Ev_Wait: return wait_for_event(*event, false);
    case Ev_WaitR: return wait_for_event(*event, true);
    case Ev_Read: cpu.d[1] = value; break;
    case Ev_Signl: add(event->value, event->signal_increment); break;
    case Ev_Set: cpu.d[1] = value, event->value = cpu.d[2]; break;
    case Ev_SetR: cpu.d[1] = value, add(event->value, cpu.d[2]); break;
    }
    return 0;
}
