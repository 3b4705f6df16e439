// The devices of the player's machine and the display. The configuration names the devices, and tells whether the
// picture has the 280 lines of a PAL television. All programs show their pictures with the tables made here.

#include "guest/launcher/launcher.h"
#include "guest/library/configuration.h"
#include "guest/library/devices.h"
#include "guest/library/strings.h"

// What the parameters of a device may say. The words come with the module.
constexpr text wide_picture{launcher + 0xB7C}, pal_picture{launcher + 0xB7F};
constexpr text pointer_kind_0{launcher + 0xC7C}, pointer_kind_0_too{launcher + 0xC83};

// The other programs open the devices by the names kept here.
static void open_device(device_type type, pointer<text> name, pointer<i32> path) {
    *name = device_name(type, 1);
    *path = open_path(*name, read_and_write);
    if (*path != -1) return;
    free_text(*name);
    *name = nullptr;
}

void open_video(pointer<text> name) {
    open_device(video_device, name, &launcher_video_path);
    if (launcher_video_path == -1) return;
    if (const text parameters = device_parameters(*name)) {
        const bool pal = find_text(parameters, pal_picture);
        launcher_width = pal || find_text(parameters, wide_picture) ? 384 : 360;
        launcher_height = pal ? 280 : 240;
        launcher_pal = pal;
        free_text(parameters);
    }
    set_interlace(launcher_video_path, 0);
    set_compatibility(launcher_video_path, launcher_width != 384);
    hide_cursor(launcher_video_path);
    blink_cursor(launcher_video_path, 0);
}
GUEST_LEAF(open_video, launcher + 0xB84);

void open_pointer(pointer<text> name) {
    open_device(pointer_device, name, &launcher_pointer_path);
    if (const text parameters = device_parameters(*name)) {
        launcher_pointer_kind = !find_text(parameters, pointer_kind_0) && !find_text(parameters, pointer_kind_0_too);
        free_text(parameters);
    }
    set_pointer_mode(launcher_pointer_path, 0);
}
GUEST_LEAF(open_pointer, launcher + 0xC8A);

void open_audio(pointer<text> name) { open_device(audio_device, name, &launcher_audio_path); }
GUEST_LEAF(open_audio, launcher + 0xD2A);

// ---- display tables: one of each kind for either plane, and for PAL one more with the lines above the picture

enum plane { plane_a, plane_b };

void create_displays() {
    const i32 path = launcher_video_path, lines = launcher_pal ? 484 : 480;
    launcher_field_table_a = create_field_table(path, plane_a, 350, 0);
    launcher_field_table_b = create_field_table(path, plane_b, 32, 0);
    launcher_line_table_a = create_line_table(path, plane_a, lines, 0);
    launcher_line_table_b = create_line_table(path, plane_b, lines, 0);
    if (launcher_line_table_b == -1 || launcher_line_table_a == -1 || launcher_field_table_b == -1 ||
        launcher_field_table_a == -1)
        clean_up();
    launcher_extra_table_a = launcher_pal ? create_line_table(path, plane_a, 40, 0) : 0;
    launcher_extra_table_b = launcher_pal ? create_line_table(path, plane_b, 40, 0) : 0;
}
GUEST_LEAF(create_displays, launcher + 0x31E);

static void clear_entries(i32 field_table, i32 first, i32 last) {
    constexpr i32 highest = 0x7FFF; // the driver takes their numbers as 16 bits
    for (i32 entry = std::max(first, 0); entry <= std::min(last, highest); entry++)
        write_field_entry(launcher_video_path, field_table, entry, no_operation);
}
GUEST_LEAF(clear_entries, launcher + 0x730);

// The lines of the extra table come first, then the main one's. Its last row repeats itself.
static void show_extra_lines(i32 field_table, i32 extra_table, i32 line_table, u32 no_weight) {
    const i32 path = launcher_video_path;
    write_line_entry(path, extra_table, 0, 1, no_weight);
    write_line_entry(path, line_table, 480, 0, no_weight);
    link_line(path, extra_table, 39, line_table, 0);
    link_line(path, line_table, 480, line_table, 480);
    link_field_table(path, field_table, extra_table, 0);
}

static void start_displays() {
    constexpr u32 no_region = 0xD0000000;
    const i32 path = launcher_video_path, a = launcher_field_table_a, b = launcher_field_table_b;
    write_field_table(path, a, 0, 10, launcher_display_a);
    write_field_table(path, b, 3, 5, launcher_display_b);
    clear_entries(a, 10, 150);
    clear_entries(b, 5, 10);
    if (launcher_pal) {
        write_line_entry(path, launcher_line_table_a, 480, 1, no_region);
        show_extra_lines(a, launcher_extra_table_a, launcher_line_table_a, weight_a(0));
        show_extra_lines(b, launcher_extra_table_b, launcher_line_table_b, weight_b(0));
    } else {
        link_field_table(path, a, launcher_line_table_a, 0);
        link_field_table(path, b, launcher_line_table_b, 0);
    }
    show_display(path, a, b);
}
GUEST_LEAF(start_displays, launcher + 0x57E);

GUEST_FUNCTION(show_displays)
BEGIN:
    link_field_table(launcher_video_path, launcher_field_table_a, launcher_line_table_a, 0);
    link_field_table(launcher_video_path, launcher_field_table_b, launcher_line_table_b, 0);
    await(run_animation(launcher_video_path, launcher_field_table_a, launcher_field_table_b, launcher_line_table_a,
                        launcher_line_table_b, nullptr, 0, 0));
    start_displays();
END
