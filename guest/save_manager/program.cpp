// The program. The launcher starts it when the NVRAM has no room for a save, and reads its result afterwards.

#include "guest/library/strings.h"
#include "guest/save_manager/save_manager.h"

// ---- what the player sees, and what comes of it

i32 work_area_size() {
    constexpr nvrui_text<0x7502> all;
    const i32 size = 426 + static_cast<i32>(sizeof(file_entry)) * count_files(all);
    return (size + 3) & ~3;
}
GUEST_LEAF(work_area_size, nvrui + 0x5858);

static void take(nvram_manager_params &params) {
    nvrui_video_path = params.video_path;
    nvrui_game = text(params.game);
    nvrui_drawing_map = load<i16>(params.drawing_map);
    nvrui_bitmap = load(params.drawing_map + 4);
    nvrui_bitmap_width = load<i16>(params.drawing_map + 20);
    nvrui_field_table = params.field_table;
    nvrui_first_colour = params.first_colour;
    nvrui_resources_name = text(params.resources);
    nvrui_resources_memory = params.resources_memory;
    nvrui_work_area = params.work_area;
    nvrui_needed_space = params.bytes;
    nvrui_mode = static_cast<i16>(params.mode);
    nvrui_pal = params.options & pal_option;
}

// Are there enough files to make room, so that the screens are of use? Else 1 with the result, or -1.
static i32 look_for_room() {
    nvrui_whole_space = nvram_size();
    nvrui_free_space = free_nvram();
    if (nvrui_whole_space == -1 || nvrui_free_space == -1 || list_files() == -1) {
        nvrui_result = no_nvram;
        return -1;
    }
    nvrui_sort_column = name_column;
    sort_all_files(name_column);
    if (nvrui_mode == without_need) return 0;
    if (nvrui_free_space >= nvrui_needed_space) nvrui_result = room_already;
    else if (size_of_files() + nvrui_free_space < nvrui_needed_space) nvrui_result = no_room_at_all;
    return nvrui_result != 0;
}
GUEST_LEAF(look_for_room, nvrui + 0x55C4);

static i32 end_with_result(pointer<nvram_manager_params> params) {
    params->result = nvrui_result;
    hide_cursor(nvrui_video_path);
    give_resources_back();
    return 0;
}
GUEST_LEAF(end_with_result, nvrui + 0x565A);

GUEST_FUNCTION(run_manager, pointer<nvram_manager_params> params)
    i32 opened, needed;
BEGIN:
    take(*params);
    needed = nvrui_needed_space;
    if (load_resources() == -1) return end_with_result(params);
    if (const i32 decided = look_for_room()) {
        if (decided == 1) params->bytes = free_nvram();
        return end_with_result(params);
    }
    if (prepare_graphics() == -1) return end_with_result(params);

    opened = -1;
    if (nvrui_mode != without_need || params->options & proposal_option) await(opened = open_proposal());
    if (opened == -1) await(opened = open_list());
    if (opened == -1) nvrui_result = no_screen;
    else await(run_screens());
    if (nvrui_result < 0) return end_with_result(params);

    nvrui_free_space = free_nvram();
    params->bytes = nvrui_free_space;
    if (nvrui_free_space == -1) nvrui_result = no_nvram;
    if (!nvrui_result) nvrui_result = nvrui_free_space >= needed ? room_after_deleting : no_room_made;
    return end_with_result(params);
END

// ---- with the launcher's parameters, or without

constexpr nvrui_function<void(i32 video, i32 options)> run_alone{inside(nvrui + 0x1D6, 1)};
constexpr nvrui_function<void(i32 video, pointer<nvram_manager_params> params)> run_for_launcher{
    inside(nvrui + 0x1D6, 2)};

static i32 read_options(i32 count, pointer<text> arguments) {
    i32 options = 0;
    for (i32 i = 1; i < count && arguments[i]; i++)
        if (arguments[i][0] == '-' && (arguments[i][1] | 0x20) == 'd') options = proposal_option;
    return options;
}

GUEST_FUNCTION(manager_main, i32 count, pointer<text> arguments)
    i32 video, module;
BEGIN:
    video = open_video();
    if (video == -1) await(end_program(module_errno()));
    module = link_module(nvrui_text<0x50FC>(), 0);
    if (module == -1) await(run_alone(video, read_options(count, arguments)));
    else await(run_for_launcher(video, module_data<nvram_manager_params>(module)));
    await(end_program(0));
END

// The module's own library starts a program.
constexpr nvrui_function<i32(u32 fork, text name, pointer<text> arguments, u32 environment, i32 memory, i32 priority,
                             i32 paths)>
    start_program{nvrui + 0x9280};

GUEST_FUNCTION(run_for_launcher, i32 video, pointer<nvram_manager_params> params)
    array<text, 2> arguments;
BEGIN:
    if (params->mode == keep_module_out)
        while (unload_module(params->next_module, 0) != -1) continue;
    params->video_path = video;
    await(run_manager(params));
    close_path(video);
    if (params->mode == end_behind_screens) return;
    if (load_module(params->next_module, 0, params->next_module_memory) == -1) return;
    arguments[0] = params->next_program;
    await(start_program(cpu.a[5] + 618, params->next_program, arguments, nvrui_environment, 0, 0, 5));
END

GUEST_FUNCTION(run_alone, i32 video, i32 options)
    nvram_manager_params params;
    i32 work_size;
BEGIN:
    params.video_path = video;
    strcpy(params.game, nvrui_text<0x510C>());
    strcpy(params.resources, nvrui_text<0x5124>());
    params.mode = without_need;
    params.options = options;
    work_size = work_area_size();
    params.work_area = request_memory(work_size);
    if (params.work_area == ~0u || !create_display(params)) await(end_program(module_errno()));
    await(run_manager(&params));
    delete_display(params);
    close_path(video);
    return_memory(work_size, params.work_area);
END
