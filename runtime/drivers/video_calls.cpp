// Status calls on the video path: the guest makes and fills its tables of display instructions, and starts them.
#include <algorithm>
#include <initializer_list>

#include "runtime/drivers/video_state.h"
#include "runtime/machine/devices.h"
#include "runtime/machine/log.h"
#include "runtime/machine/os9.h"

// Arguments are the low words of the registers, unless an instruction is passed.
static i32 argument(int d) { return static_cast<i16>(cpu.d[d]); }

// A long in a guest buffer that may go on at address 0.
static u32 read_long(u32 address) {
    // Goes through load_bytes and then swaps, since guest longs are big-endian.
    u32 value;
    load_bytes(&value, address, sizeof value);
    return swap_bytes(value);
}
static void write_long(u32 address, u32 value) {
    // Swaps its own copy of the value; the table entry it came from is unchanged.
    value = swap_bytes(value);
    store_bytes(address, &value, sizeof value);
}

// Ids start at 1, which leaves 0 free to mean that the tables are used up.
template <class Table, int Count> static i32 free_id(const Table (&tables)[Count]) {
    for (i32 id = 1; id < Count; id++)
        if (!tables[id].in_use) return id;
    return 0;
}

// Resetting the head clears in_use, so the id can be handed out again. Head has to be named by the
// caller, because only that base part is assigned.
template <class Head, class Table> static void free_table(Table &table) {
    static_cast<Head &>(table) = {};
    table.entries.clear();
}

// ---- field control tables

static int create_fct() {
    // The plane comes from the low bit of D3 and the length from D4; the new id goes back in D0.
    const i32 id = free_id(video_fct), plane = cpu.d[3] & 1, length = argument(4);
    if (!id) return os9_no_free_id;
    static_cast<fct_head &>(video_fct[id]) = {1, plane, length, static_cast<u8>(cpu.d[5]), 0, 0};
    // A negative length gives an empty table instead of a huge allocation.
    video_fct[id].entries.assign(std::max(length + 1, 0), no_operation);
    cpu.d[0] = id;
    if (log_level >= 2) log_message(2, "DC_CrFCT plane %d len %d -> %d", plane, length, id);
    return 0;
}

// Copies D5 entries from D4 on, cut to the table. Addresses count from the unclipped start: with
// D4 = -2 and D5 = 5, entries 0 to 2 use A0+8 to A0+16, and the guest's first two longs are left
// out.
template <class Copy> static void for_fct_entries(fct &table, Copy copy) {
    const i32 first = argument(4), end = std::min(first + argument(5), table.length);
    for (i32 entry = std::max(first, 0); entry < end; entry++)
        copy(table.entries[entry], cpu.a[0] + (entry - first) * 4);
}

// ---- line control tables

static int create_lct() {
    const i32 id = free_id(video_lct), plane = cpu.d[3] & 1, full_resolution = static_cast<u8>(cpu.d[5]);
    if (!id) return os9_no_free_id;
    // Without full resolution, one row serves two lines, and an odd count is rounded up: 5 lines
    // make 3 rows.
    const i32 lines = argument(4), rows = full_resolution ? lines : (lines + 1) / 2;
    static_cast<lct_head &>(video_lct[id]) = {1, plane, rows, full_resolution};
    // Rows lie one after another in a flat array of lct_columns words each, the layout that
    // lct_entry and run_line_program index.
    video_lct[id].entries.assign(std::max(rows, 0) * lct_columns, no_operation);
    cpu.d[0] = id;
    if (log_level >= 2) log_message(2, "DC_CrLCT plane %d lines %d -> %d", plane, rows, id);
    return 0;
}

static i32 row_of_line(const lct &table, i32 line) { return table.full_resolution ? line : line / 2; }

// Returns null for a place outside the table, which callers treat as nothing to read or write.
static u32 *lct_entry(lct &table, i32 row, i32 column) {
    const bool inside = row >= 0 && row < table.rows && column >= 0 && column < lct_columns;
    return inside ? &table.entries[row * lct_columns + column] : nullptr;
}

// Takes a row, not a line, so callers convert first. An unknown id or a place outside the table is
// ignored.
void video_lct_write(i32 id, i32 row, i32 column, u32 word) {
    if (lct *table = table_in_use(video_lct, id))
        if (u32 *entry = lct_entry(*table, row, column)) *entry = word;
}

// The block of D6 lines from D4 on and D7 columns from D5 on, with the place of each entry in the guest's buffer. Returns
// how many entries of it the table has.
template <class Visit> static u32 for_lct_block(lct &table, bool by_row, Visit visit) {
    // With by_row the D4 and D6 values count rows directly. Otherwise, in a table of half
    // resolution, two lines reach the same row: both are visited and counted, and on a write the
    // later line's words stay.
    const i32 first_line = argument(4), first_column = argument(5), lines = argument(6), columns = argument(7);
    const i32 end_column = std::min(first_column + columns, lct_columns);
    u32 visited = 0;
    for (i32 line = first_line; line < first_line + lines; line++)
        for (i32 column = std::max(first_column, 0); column < end_column; column++)
            if (u32 *entry = lct_entry(table, by_row ? line : row_of_line(table, line), column)) {
                const u32 place = static_cast<u32>(line - first_line) * columns + column - first_column;
                visit(*entry, cpu.a[0] + 4 * place);
                visited++;
            }
    return visited;
}

// ---- SS_DC

static void to_guest(u32 &entry, u32 address) { write_long(address, entry); }
static void from_guest(u32 &entry, u32 address) { entry = read_long(address); }
// Takes an address it does not use, so that it fits for_lct_block like the two copying functions.
static void clear(u32 &entry, u32) { entry = no_operation; }

// Makes a bit set of function numbers, which must stay below 32; the highest, DC_WrLRow, is 28.
constexpr u32 functions(std::initializer_list<display_function> list) {
    u32 bits = 0;
    for (display_function function : list) bits |= 1u << function;
    return bits;
}
// Functions that need an existing field table in D3. Deleting is not among them: with an unknown
// id it does nothing and succeeds.
constexpr u32 names_fct = functions({DC_RdFCT, DC_WrFCT, DC_RdFI, DC_WrFI, DC_FLnk});
constexpr u32 names_lct = functions({DC_RdLCT, DC_WrLCT, DC_RdLRow, DC_WrLRow, DC_RdLI, DC_WrLI, DC_LLnk, DC_Nop});

// Looks up D3 as a table id of both kinds before it knows the function. For the create calls D3 is
// a plane instead, and the lookups go unused.
static int dc_call() {
    const u32 function = cpu.d[2] & 0xFFFF, function_bit = function < 32 ? 1u << function : 0;
    const i32 d3 = argument(3), d4 = argument(4), d5 = argument(5), d6 = argument(6), d7 = argument(7);
    const bool tracing = log_level >= 2;

    fct *const field_table = table_in_use(video_fct, d3);
    lct *const line_table = table_in_use(video_lct, d3);
    // The cases below dereference the tables without a check, so a function that does so must be
    // in one of these two sets.
    if (function_bit & names_fct && !field_table) return os9_bad_id;
    if (function_bit & names_lct && !line_table) return os9_bad_id;
    // Null when D4 is outside the table; DC_RdFI then returns 0 and DC_WrFI writes nothing.
    u32 *const field_entry = field_table && d4 >= 0 && d4 < field_table->length ? &field_table->entries[d4] : nullptr;
    const i32 row = line_table ? row_of_line(*line_table, d4) : 0;

    switch (function) {
    case DC_CrFCT: return create_fct();
    case DC_RdFCT: for_fct_entries(*field_table, to_guest); break;
    case DC_WrFCT: for_fct_entries(*field_table, from_guest); break;
    case DC_RdFI: cpu.d[0] = field_entry ? *field_entry : 0; break;
    case DC_WrFI:
        if (field_entry) *field_entry = cpu.d[5];
        break;
    case DC_DlFCT:
        if (field_table) free_table<fct_head>(*field_table);
        break;

    case DC_CrLCT: return create_lct();
    // The read calls return the number of entries visited in D0; the write calls leave D0 alone.
    case DC_RdLCT: cpu.d[0] = for_lct_block(*line_table, false, to_guest); break;
    case DC_WrLCT: for_lct_block(*line_table, false, from_guest); break;
    case DC_RdLRow: cpu.d[0] = for_lct_block(*line_table, true, to_guest); break;
    case DC_WrLRow: for_lct_block(*line_table, true, from_guest); break;
    case DC_RdLI: {
        const u32 *entry = lct_entry(*line_table, row, d5);
        cpu.d[0] = entry ? *entry : 0;
        break;
    }
    case DC_WrLI: video_lct_write(d3, row, d5, cpu.d[6]); break;
    case DC_Nop:
        for_lct_block(*line_table, false, clear);
        if (tracing) log_message(2, "DC_Nop lct %d line %d col %d, %d x %d", d3, d4, d5, d6, d7);
        break;
    case DC_DlLCT:
        if (line_table) free_table<lct_head>(*line_table);
        break;

    case DC_FLnk: {
        const lct *target = table_in_use(video_lct, d4);
        if (!target) return os9_bad_id;
        // The line is turned into a row by the resolution of the target table, and once only: the
        // link keeps the row.
        field_table->linked_lct = d4, field_table->linked_row = row_of_line(*target, d5);
        if (tracing) log_message(2, "DC_FLnk fct %d -> lct %d line %d", d3, d4, d5);
        break;
    }
    case DC_LLnk: {
        const lct *target = table_in_use(video_lct, d5);
        if (!target) return os9_bad_id;
        // The link is an ordinary word in the row's last column and replaces the instruction
        // there. The row comes from the source table's resolution, the target row from the
        // target's.
        video_lct_write(d3, row, lct_columns - 1, dc_link(d5, row_of_line(*target, d6)));
        if (tracing) log_message(2, "DC_LLnk lct %d line %d -> lct %d line %d", d3, d4, d5, d6);
        break;
    }
    case DC_Exec:
        // Only notes the ids; the next video_field looks the tables up and runs them. If neither
        // id is above 0, the picture is black.
        video.exec_fct[0] = d3, video.exec_fct[1] = d4;
        if (tracing) log_message(2, "DC_Exec %d %d", d3, d4);
        break;
    // D3 is the signal and D4 the number of signal instructions to let pass first. A new request
    // replaces the one before, whichever process made it.
    case DC_SSig: video.line_signal = {d3, d4, os9_current_pid(), 0}; break;
    case DC_Relea: video.line_signal.count = -1; break;

    // Reports 0 in D0 and is otherwise ignored like DC_Intl.
    case DC_SetCmp: cpu.d[0] = 0; [[fallthrough]];
    case DC_Intl:
        if (tracing) log_message(2, "DC fn %x (%d) ignored", function, d3);
        break;
    default:
        // An unknown function is logged, yet the call still returns success.
        log_message(1, "DC function %x not implemented (d3=%d d4=%d d5=%d d6=%d d7=%d)", function, d3, d4, d5, d6, d7);
    }
    return 0;
}

// ---- SS_DM: drawing maps, of which the guest gets the descriptors and no more

constexpr u32 drawing_map_size = 64;

// Each slot holds the guest address of a descriptor, and 0 marks it free. Ids start at 1; if the
// allocation fails, the slot stays 0 and can be tried again.
static int create_drawing_map() {
    for (u16 id = 1; id < std::size(video.drawing_maps); id++) {
        u32 &slot = video.drawing_maps[id];
        if (slot) continue;
        slot = os9_mem_alloc(drawing_map_size);
        if (!slot) return os9_out_of_memory;
        // The descriptor's first word is its id, and its address goes back in A0.
        store<u16>(slot, id);
        cpu.a[0] = slot;
        if (log_level >= 2)
            log_message(2, "DM_Creat d3=%x d4=%x d5=%08x -> %d", argument(3), argument(4), cpu.d[5], id);
        return 0;
    }
    return os9_no_free_id;
}

static int dm_call() {
    const u32 function = cpu.d[2] & 0xFFFF;
    const i32 id = argument(3);
    if (function == DM_Creat) return create_drawing_map();
    if (function != DM_Delet) log_message(1, "DM function %x not implemented", function);
    else if (id > 0 && id < static_cast<i32>(std::size(video.drawing_maps)) && video.drawing_maps[id]) {
        // The size must be the one used for the allocation. Clearing the slot afterwards frees the
        // id and keeps a second delete from freeing the memory twice.
        os9_mem_free(video.drawing_maps[id], drawing_map_size);
        video.drawing_maps[id] = 0;
    }
    return 0;
}

// ---- the video path

int video_setstat(u32 code) {
    switch (code) {
    case SS_DC: return dc_call();
    case SS_DM: return dm_call();
    case SS_GC: return video_cursor_setstat();
    case SS_PT: return ptr_setstat(code);
    }
    log_message(1, "UCM setstat %x fn %x not implemented", code, cpu.d[2] & 0xFFFF);
    return os9_unknown_service;
}

// DC_RdFI is the one display function accepted here; the other reads of tables come in through
// video_setstat.
int video_getstat(u32 code) {
    if (code == SS_PT) return ptr_getstat(code);
    if (code == SS_DC && argument(2) == DC_RdFI) return dc_call();
    log_message(1, "UCM getstat %x fn %x not implemented", code, cpu.d[2] & 0xFFFF);
    return os9_unknown_service;
}
