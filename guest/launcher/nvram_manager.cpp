// When the NVRAM is too full for a save, the player is shown the manager of saved games, where he can delete some. It is a
// program of its own, and for its pictures it needs memory and a display that the games had until then.

#include "guest/launcher/launcher.h"
#include "guest/launcher/saved_game.h"
#include "guest/library/devices.h"
#include "guest/library/strings.h"

// Finds out whether the NVRAM can take a save and, if not, runs the manager as a child program and
// judges by its result whether there is room now. make_room_for_save gives up memory A, saves part
// of the display and puts both back at the end. Settings and result travel in one parameter block:
// start_nvram_manager copies it into a data module, and read_back fetches it again once the child
// has ended.
constexpr function<i32(pointer<nvram_manager_params> block)> start_nvram_manager{launcher + 0x2206};

constexpr u32 room_beside_payload = 186; // for a saved game's header, its texts, and the NVRAM's own
constexpr u32 picture_off = 0xC1800800, picture_on = 0xC1800801;

// The module's own texts.
constexpr text nvram_name{launcher + 0x1126}, manager_program{launcher + 0x112B}, manager_resources{launcher + 0x1135};
constexpr text manager_module{launcher + 0x244A}, params_name{launcher + 0x2454}, new_params_name{launcher + 0x2463};
constexpr text saved_game_pattern{launcher + 0x2448};

constexpr u32 manager_display[] = {
    picture_off,  0xC2000000, 0xC000151B, 0x78000500, weight_a(full_weight), 0xC4FFFFFF, no_operation, no_operation,
    no_operation, 0xD9000001, 0xC3000000, 0x80FFFFFF,
};
// Entries 0 to 29 of the field table are read before the manager's display goes in, and written
// back at the end.
constexpr i32 kept_entries = 30;

// ---- the parameter module

// Every link to it, and with the last one the module.
static i32 remove_module(u32 module) {
    while (module && unlink_module(module) != -1) continue;
    // A module of 0 comes here at once. The loop does not catch -1, so callers test for it first.
    return 0;
}
GUEST_LEAF(remove_module, launcher + 0x2102);

// Returns the child's process, or -1. If loading or starting fails, the parameter module is
// removed again; otherwise it stays, since read_back needs it after the child has ended.
GUEST_FUNCTION(start_nvram_manager, pointer<nvram_manager_params> block)
    i32 module, program;
BEGIN:
    block->mode = end_behind_screens;
    module = create_data_module(new_params_name, sizeof(nvram_manager_params), 0x8000, 0x777);
    if (module == -1) return -1;
    *module_data<nvram_manager_params>(module) = *block;
    program = load_module(block->program, 0, block->program_memory);
    if (program != -1) await(program = start_program(launcher_nvram_manager, 5));
    if (program == -1) remove_module(module);
    return program;
END

static i32 read_back(pointer<nvram_manager_params> block) {
    if (const i32 manager = link_module(manager_module, 0); manager != -1) remove_module(manager);
    const i32 module = link_module(params_name, 0);
    if (module == -1) return -1;
    *block = *module_data<nvram_manager_params>(module);
    // The block has to be copied before this, because the module's memory goes with its last link.
    return remove_module(module);
}
GUEST_LEAF(read_back, launcher + 0x2182);

static i32 work_area_size() {
    const i32 files = scan_nvram(count_files, saved_game_pattern, nullptr);
    // Rounded up to a multiple of four below: with no files, 426 becomes 430 / 4 * 4 = 428, while
    // a size that already fits stays as it is.
    const i32 size = 402 + static_cast<i32>(sizeof(nvram_list_entry)) * files + 24;
    return size % 4 ? (size + 4) / 4 * 4 : size;
}
GUEST_LEAF(work_area_size, launcher + 0x20A8);

// ---- the display

static void show_manager_display(i32 field_table, i32 line_table, u32 bitmap) {
    const i32 path = launcher_video_path;
    guest_local<array<u32, 8>> row;
    std::fill_n(row.value.items, 8, no_operation);
    // Blocks of eight start at 11, 19 and so on up to 339, so entries 11 to 346 are blanked.
    for (i32 first = 11; first <= 342; first += 8) write_field_table(path, field_table, first, 8, row.value);
    row.value[4] = weight_a(full_weight);
    // The picture starts switched off. make_room_for_save turns it on later by rewriting this same
    // column 5.
    row.value[5] = picture_off;
    row.value[7] = line_start(bitmap);
    write_rows(path, line_table, 0, 0, 1, 8, row.value);
    // Must follow the loop above: these twelve instructions begin at entry 0 and so reach entry
    // 11, which the loop blanks.
    write_field_program(path, field_table, 0, manager_display);
    clear_lines(path, line_table, 2, 0, 474, 8);
}

// ---- the space

static i32 free_nvram() {
    // The initialisers run from left to right, so the space is measured while the directory is
    // still open.
    const i32 path = open_path(nvram_name, read_only | directory), free = free_space(path);
    close_path(path);
    return free;
}

static void fill_params(nvram_manager_params &params, text kind) {
    params.video_path = launcher_video_path;
    params.first_colour = 11;
    // Here and below, strncpy stops one byte before the end of the field, so that byte must
    // already be zero to end a text that fills the rest.
    strncpy(params.game, kind, sizeof params.game - 1);
    strncpy(params.program, manager_program, sizeof params.program - 1);
    strncpy(params.resources, manager_resources, sizeof params.resources - 1);
    params.resources_memory = plane_a_memory;
    params.options = launcher_pal ? pal_option : 0;
}

// What each of the manager's results means, by the module's own table.
constexpr pointer<i16> manager_results{launcher + 0x1552};
constexpr i16 there_is_room = 10;

// Returns whether there is room, at once or when the manager has ended.
GUEST_FUNCTION(make_room_for_save, u32 size, text kind, i32 field_table, i32 line_table)
    nvram_manager_params params;
    pointer<u32> drawing_map;
    i32 work_size, program;
    array<u32, kept_entries> kept_fields;
    array<u32, 8> kept_row;
    u8 enough;
BEGIN:
    // The test for -1 has to come first: as an unsigned number it would be the largest size and
    // look like plenty of room. A save of 1000 bytes needs 1186 free.
    if (const i32 free = free_nvram(); free != -1 && size + room_beside_payload <= static_cast<u32>(free)) return 1;

    return_memory_a();
    drawing_map = pointer<u32>(create_drawing_map(launcher_video_path, 0, 19, 768, 480, 0));
    // Kept in a variable because return_memory needs the same size later, and by then the manager
    // may have changed the number of files.
    work_size = work_area_size();
    params.program_memory = plane_a_memory;
    params.work_area = request_colour_memory(work_size, plane_a_memory);
    // If plane A cannot hold the work area, both it and the manager's program go to plane B.
    if (params.work_area == ~0u) {
        params.program_memory = plane_b_memory;
        params.work_area = request_colour_memory(work_size, plane_b_memory);
    }
    fill_params(params, kind);
    params.drawing_map = drawing_map.address;
    params.field_table = field_table;
    params.bytes = size + room_beside_payload;

    read_field_table(launcher_video_path, field_table, 0, kept_entries, kept_fields);
    read_rows(launcher_video_path, line_table, 0, 0, 1, 8, kept_row);
    show_manager_display(field_table, line_table, drawing_map[1]);

    if (params.work_area != ~0u) {
        await(program = start_nvram_manager(&params));
        if (program != -1) {
            await(sleep_ticks(240));
            write_line_entry(launcher_video_path, line_table, 0, 5, picture_on);
            // Still holds the started process, which would end the loop below before it had waited
            // for the child.
            program = 0;
            while (program == 0) await(program = wait_for_child());
            // Replaces the whole block, work_area included, so the address given back below is the
            // one from the module. If this fails, params stays as it was.
            read_back(&params);
            // The range check guards the table lookup; a result outside 0 to 4 counts as no room.
            enough = params.result >= 0 && params.result <= 4 && manager_results[params.result] == there_is_room;
        }
    }

    write_line_entry(launcher_video_path, line_table, 0, 5, picture_off);
    write_field_table(launcher_video_path, field_table, 0, kept_entries, kept_fields);
    if (params.work_area != ~0u) return_memory(work_size, params.work_area);
    // The id is the map's first 16 bits, the upper half of this word: 0x00030000 gives 3.
    delete_drawing_map(launcher_video_path, drawing_map[0] >> 16);
    // Asked for only after the work area and the manager's drawing map have been given back.
    request_memory_a();
    write_rows(launcher_video_path, line_table, 0, 0, 1, 8, kept_row);
    return enough;
END
