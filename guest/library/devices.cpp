#include "guest/library/devices.h"

constexpr device_call<i32(i32 path, u32 place)> move_cursor{SS_GC, GC_Pos}, move_origin{SS_GC, GC_Org};
constexpr device_call<i32(i32 path, u32 hot_spot, u32 size, i32 mode, pointer<u16> pattern)> set_pattern{SS_GC, GC_Ptn};
constexpr device_call<i32(i32 path, u32 place)> move_pointer{SS_PT, PT_Pos};
constexpr device_call<i32(i32 path, i32 plane, i32 kind, u32 size, i32 options)> new_map{SS_DM, DM_Creat, A0};
constexpr sound_call<i32(i32 path, i32 coding, i32 groups)> new_soundmap{SS_SM, SM_Creat, D0};
constexpr system_call<i32(i32 path)> pointer_status{I_GetStt, {D0}, D0, SS_PT, PT_Coord};
constexpr system_call<i32(i32 path, i32 id)> find_descriptor{
    I_GetStt, {D0, D3},
     A0, SS_SM, 0
};

// The driver reads them from the guest's stack.
template <class Write> static i32 write_program(std::span<const u32> instructions, Write write) {
    const i32 count = static_cast<i32>(instructions.size());
    for (i32 i = count; i > 0; i--) push(instructions[i - 1]);
    const i32 result = write(count, pointer<u32>(cpu.a[7]));
    cpu.a[7] += 4 * count;
    return result;
}

i32 write_field_program(i32 path, i32 table, i32 first, std::span<const u32> instructions) {
    return write_program(
        instructions, [=](i32 count, pointer<u32> from) { return write_field_table(path, table, first, count, from); });
}
i32 write_row_program(i32 path, i32 table, i32 row, i32 first_column, std::span<const u32> instructions) {
    return write_program(instructions, [=](i32 count, pointer<u32> from) {
        return write_rows(path, table, row, first_column, 1, count, from);
    });
}

i32 place_cursor(i32 path, i32 x, i32 y) { return move_cursor(path, both(x, y)); }
i32 set_cursor_origin(i32 path, i32 x, i32 y) { return move_origin(path, both(x, y)); }
i32 place_pointer(i32 path, i32 x, i32 y) { return move_pointer(path, both(x, y)); }

i32 shape_cursor(i32 path, i32 hot_x, i32 hot_y, i32 width, i32 rows, i32 mode, pointer<u16> pattern) {
    return set_pattern(path, both(hot_x, hot_y), both(width, rows), mode, pattern);
}

i32 read_pointer(i32 path, pointer<i32> buttons, pointer<i32> x, pointer<i32> y) {
    const i32 status = pointer_status(path);
    if (status == -1) return -1;
    *buttons = status & 0xFFFF;
    *x = static_cast<i16>(cpu.d[1] >> 16);
    *y = static_cast<i16>(cpu.d[1]);
    return 0;
}

i32 create_drawing_map(i32 path, i32 plane, i32 kind, i32 width, i32 height, i32 options) {
    return new_map(path, plane, kind, both(width, height), options);
}

pointer<soundmap_descriptor> find_soundmap(i32 path, i32 id) {
    const i32 address = find_descriptor(path, id);
    return pointer<soundmap_descriptor>(address == -1 ? 0 : address);
}

GUEST_FUNCTION(create_soundmap, i32 path, i32 coding, i32 groups, pointer<u32> buffer)
    i32 id;
BEGIN:
    await(id = new_soundmap(path, coding, groups));
    if (id != -1) *buffer = find_soundmap(path, id)->buffer;
    return id;
END
