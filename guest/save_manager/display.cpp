// The launcher lends the manager its display. When the manager is started without it, it makes one of its own, with 16
// colours. A PAL picture has more lines: the first 40 stay dark.

#include "guest/library/configuration.h"
#include "guest/library/strings.h"
#include "guest/save_manager/save_manager.h"

i32 open_video() {
    const text name = device_name(video_device, 1);
    if (!name) return -1;
    const i32 path = open_path(name, read_and_write);
    free_text(name);
    return path;
}
GUEST_LEAF(open_video, nvrui + 0x52);

// ---- PAL or not

static i32 contains(text keyword, text parameters) { return *keyword && find_text(parameters, keyword); }
GUEST_LEAF(contains, nvrui + 0xEA);

static i32 is_pal() { // -1 when the player's configuration does not tell
    constexpr nvrui_text<0x50F8> other_picture;
    const text name = device_name(video_device, 1), parameters = device_parameters(name);
    const i32 answer = parameters ? !contains(other_picture, parameters) : -1;
    free_text(name);
    free_text(parameters);
    return answer;
}
GUEST_LEAF(is_pal, nvrui + 0x168);

// ---- the display

constexpr i32 bitmap_size = 240 * 384, first_line = 40, last_line = 518;
constexpr u32 dark_transparency = 0xC1800008, transparency = 0xC1800001;
constexpr u32 program[] = {
    transparency, 0xC2000000,   0xC000101B, 0x78000500, weight_a(full_weight), 0xC4FFFFFF,
    no_operation, no_operation, 0xD8000005, 0xD9000001, no_operation,          0xC3000000,
};
constexpr i32 start_entry = 10;

static bool write_pal_lines(i32 path, i32 field_table, u32 start) {
    const i32 table = create_line_table(path, 0, 520, 0);
    const auto write = [&](i32 line, i32 column, u32 instruction) {
        return write_line_entry(path, table, line, column, instruction) != -1;
    };
    if (table == -1) return false;
    for (i32 line = 0; line <= first_line; line += 2)
        if (!write(line, 0, start)) return false;
    return write(0, 1, dark_transparency) && write(0, 2, weight_a(0)) && write(first_line, 1, transparency) &&
           write(first_line, 2, weight_a(full_weight)) && link_line(path, table, last_line, table, 0) != -1 &&
           link_field_table(path, field_table, table, 0) != -1;
}

bool create_display(nvram_manager_params &params) {
    const i32 path = params.video_path, map = create_drawing_map(path, 0, 19, 768, 480, 0);
    if (map == -1) return false;
    const u32 bitmap = load(map + 4);
    if (!bitmap) {
        module_errno() = os9_out_of_memory;
        return false;
    }
    memset(pointer<u8>(bitmap), 0, bitmap_size);

    const i32 table = create_field_table(path, 0, 350, 0);
    if (table == -1 || write_field_program(path, table, 0, program) == -1) return false;
    if (is_pal()) {
        params.options |= pal_option;
        if (!write_pal_lines(path, table, line_start(bitmap))) return false;
    } else if (write_field_entry(path, table, start_entry, line_start(bitmap)) == -1) return false;

    params.drawing_map = map;
    params.field_table = table;
    params.first_colour = std::size(program);
    return show_display(path, table, 0) != -1;
}

void delete_display(const nvram_manager_params &params) {
    delete_field_table(params.video_path, params.field_table);
    delete_drawing_map(params.video_path, load<i16>(params.drawing_map));
}
