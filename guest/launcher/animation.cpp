// The animation that greets the player. It is a program like the others, but runs only once, before there is a game: it
// gets memory of its own, and when it has ended nothing of it stays.

#include "guest/launcher/launcher.h"
#include "guest/library/configuration.h"
#include "guest/library/devices.h"
#include "guest/library/strings.h"

static void name_video_device(array<char, 12> &to) {
    const text name = device_name(video_device, 1);
    if (!name) return;
    if (strlen(name) < i32{sizeof to}) strcpy(to, name);
    free_text(name);
}

// The tables as they are, but dark, until the animation has something to show.
static void show_darkness(i32 path, const program_c_params &params) {
    const i32 a = params.field_table_a, b = params.field_table_b;
    write_field_entry(path, a, 4, weight_a(0));
    write_field_entry(path, b, 4, weight_b(0));
    write_line_entry(path, params.line_table_a, 0, 4, no_operation);
    write_line_entry(path, params.line_table_b, 0, 4, no_operation);
    link_field_table(path, a, params.line_table_a, 0);
    link_field_table(path, b, params.line_table_b, 0);
    show_display(path, a, b);
    if (!launcher_pal) return;
    for (const i32 table : {params.line_table_a, params.line_table_b})
        for (const i32 column : {0, 5}) write_line_entry(path, table, 480, column, no_operation);
}

static void return_own(u32 size, i32 memory) {
    if (memory != 0 && memory != -1) return_memory(size, memory);
}

GUEST_FUNCTION(run_animation, i32 path, i32 field_table_a, i32 field_table_b, i32 line_table_a, i32 line_table_b,
               pointer<pcb> play, i32 memory_a, i32 memory_b)
    i32 own_a, own_b; // what the caller did not bring
    i32 module, program;
    pointer<program_c_params> params;
BEGIN:
    if (load_module(launcher_animation[0], 0, plane_b_memory) == -1) return;
    module = find_module(animation_params_name);
    if (module == -1) return unload_all(launcher_animation[0]);

    params = module_data<program_c_params>(module);
    params->field_table_a = field_table_a;
    params->field_table_b = field_table_b;
    params->line_table_a = line_table_a;
    params->line_table_b = line_table_b;
    name_video_device(params->video_name);
    show_darkness(path, *params);
    params->lines = 480;
    params->pal = launcher_pal;
    params->play = play;
    params->pal_rest = params->ntsc_rest = 0;
    if (!memory_a) memory_a = own_a = request_colour_memory(animation_size_a, plane_a_memory);
    if (!memory_b) memory_b = own_b = request_colour_memory(animation_size_b, plane_b_memory);
    params->memory_a = memory_a;
    params->memory_b = memory_b;

    if (own_a != -1 && own_b != -1) {
        await(start_program(launcher_animation, 4));
        while (program == 0) await(program = wait_for_child());
        write_line_entry(path, line_table_a, 0, 4, weight_a(0));
        write_line_entry(path, line_table_b, 0, 4, weight_b(0));
    }
    return_own(animation_size_a, own_a);
    return_own(animation_size_b, own_b);
    unload_all(animation_params_name);
    unload_all(launcher_animation[0]);
END
