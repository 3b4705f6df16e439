// The program: it shows the animation and tells the launcher how that went.

#include "guest/bumper/bumper.h"
#include "guest/library/configuration.h"
#include "guest/library/devices.h"

enum result {
    no_own_module = 2449,
    no_video = 2450,
    no_video_name = 2451,
    no_memory = 2452,
    no_stream = 2453,
    no_field_event = 2454,
    too_few_lines = 2456,
    no_display_tables = 2457,
};

static i32 open_video(const text given_name, pointer<i32> path) {
    const text name = *given_name ? given_name : device_name(video_device, 1);
    if (!name) return no_video_name;
    *path = open_path(name, read_and_write);
    if (name != given_name) free_text(name);
    return *path == -1 ? no_video : 0;
}

GUEST_FUNCTION(bumper_main, i32 count, pointer<text> arguments)
    pointer<program_c_params> params;
    i32 module, video;
BEGIN:
    module_errno() = 0;
    if (count > 1) bumper_param_name = arguments[1];
    module = link_module(bumper_param_name, 0);
    if (module != -1) {
        params = module_data<program_c_params>(module);
        params->result = unload_module(arguments[0], 0) == -1 ? no_own_module : open_video(params->video_name, &video);
        if (params->result == 0) await(params->result = play_animation(video, params));
        if (params->result == 0) {
            close_path(video);
            unload_module(bumper_param_name, 0);
        }
    }
    await(end_program(module_errno()));
END

// ---- the animation

constexpr text field_event_name{bumper + 0x10F1};

// A block begins with its size, before the address that is given.
static u32 request_block(u32 size, i32 memory) {
    const u32 whole_size = (size + 4 + 15) & ~15;
    const i32 block = request_colour_memory(whole_size, memory);
    if (block == -1) return 0;
    store(block, whole_size);
    return block + 4;
}
static i32 return_block(u32 address) { return return_memory(load(address - 4), address - 4); }
GUEST_LEAF(request_block, bumper + 0x1400);
GUEST_LEAF(return_block, bumper + 0x1452);

GUEST_FUNCTION(play_animation, i32 video, pointer<program_c_params> params)
    u32 memory_a, memory_b;
    i32 stream, field_event, field;
    i32 buttons, x, y;
    bumper_progress now;
BEGIN:
    bumper_video_path = video;
    bumper_params = params;
    if (!prepare_display()) return no_display_tables;
    choose_edition();
    if (params->lines < 480) return too_few_lines;
    if (write_line_entry(video, params->line_table_b, bumper_split_line, 0, weight_b(0)) == -1) return -1;
    if (write_line_entry(video, params->line_table_a, 100, 0, send_line_signal) == -1) return -1;

    catch_signals<bumper_signal>();
    memory_a = params->memory_a;
    memory_b = params->memory_b;
    if (!memory_a) memory_a = request_block(animation_size_a, plane_a_memory);
    if (!memory_b) memory_b = request_block(animation_size_b, plane_b_memory);
    if (!memory_a || !memory_b) return no_memory;
    hang_buffers(memory_a, memory_b);

    stream = open_path(edition().stream, read_only);
    if (stream == -1) return no_stream;
    field_event = link_event(field_event_name);
    if (field_event == -1) return no_field_event;
    await(play_file(stream, bumper_pcb));

    await_until(bumper_running || bumper_done);
    now.picture = 1; // the signals' handler has shown the first one
    while (!bumper_done) {
        for (field = 0; field < 2; field++) await(wait_for_event(field_event, 1, 1));
        read_pointer(video, &buttons, &x, &y);
        if (buttons & 3) bumper_skip_requested = 1;
        show_next(now);
        if (bumper_skip_requested) fade_early(now);
    }

    if (bumper_skip_requested) {
        await(stop_play(stream));
        if ((params->pal ? params->pal_rest : params->ntsc_rest) > 0) {
            go_to_rest(stream);
            await(play_file(stream, bumper_pcb));
            await_until(bumper_play_ended);
        }
    }
    leave_display();
    if (!params->memory_b) return_block(memory_b);
    if (!params->memory_a) return_block(memory_a);
    unlink_event(field_event);
    close_path(stream);
    return 0;
END
