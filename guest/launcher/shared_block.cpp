// What the launcher holds for all programs: the block through which they speak, two large blocks of memory for their
// pictures, each used in two parts, and a soundmap whose sounds lie in one of them.

#include "guest/launcher/launcher.h"
#include "guest/library/devices.h"

// Finds or creates the data module that the programs share, fills it from the launcher's own
// variables, and requests the picture memory and the soundmap. find_shared_block has to succeed
// first, since the others write through shared_block. Block B must be there before
// request_memory_a, which works out the soundmap's place in it, and the soundmap is created last,
// in that place.
constexpr function<void()> create_shared_soundmap{launcher + 0x4DE};

// Offsets in bytes from the start of each block. The second part of B has 68536 bytes before the
// soundmap begins.
constexpr u32 first_part_b = 92960, soundmap_place = 161496, first_part_a = 185984;

void find_shared_block() {
    constexpr i32 revision = 0x8000, permissions = 0x1FF;
    i32 module = find_module(shared_block_name);
    // A module that is already there is used as it is, so the game record in it survives.
    if (module == -1) module = create_data_module(shared_block_name, sizeof(shared_game_block), revision, permissions);
    if (module == -1) {
        clean_up();
        shared_block = nullptr;
        return;
    }
    shared_block_module = module;
    shared_block = module_data<shared_game_block>(module);
}
GUEST_LEAF(find_shared_block, launcher + 0x78C);

// These are copies: a variable of the launcher that changes later does not show in the block until
// it is copied again.
void fill_shared_block() {
    shared_game_block &block = *shared_block;
    block.field_table_a = launcher_field_table_a;
    block.line_table_a = launcher_line_table_a;
    block.extra_table_a = launcher_extra_table_a;
    block.plane_a = 0;
    block.field_table_b = launcher_field_table_b;
    block.line_table_b = launcher_line_table_b;
    block.extra_table_b = launcher_extra_table_b;
    block.plane_b = 1;
    block.memory_a = launcher_memory_a;
    block.memory_b = launcher_memory_b;
    block.more_memory_a = launcher_more_memory_a;
    block.more_memory_b = launcher_more_memory_b;
    block.soundmap = launcher_soundmap;
    block.descriptor = launcher_descriptor;
    block.video_name = launcher_video_name;
    block.pointer_name = launcher_pointer_name;
    block.audio_name = launcher_audio_name;
    block.pal = launcher_pal;
    block.pointer_kind = launcher_pointer_kind;
    block.handover_state = 0;
    block.save_slot_byte = 0;
    block.record.area_number = 0; // the rest is as the module brought it
}
GUEST_LEAF(fill_shared_block, launcher + 0x80E);

static void keep_drawing_map(i32 keep) {
    const i32 path = launcher_video_path;
    // Deleting takes the first word of the map that was kept, so a map must have been created
    // before.
    if (keep) launcher_drawing_map = pointer<u16>(create_drawing_map(path, 0, 19, 8, 480, 0));
    else delete_drawing_map(path, *launcher_drawing_map);
}
GUEST_LEAF(keep_drawing_map, launcher + 0x198C);

// Can run again after return_memory_a. It then puts the new addresses into the block as well, and
// needs launcher_memory_b to be set.
void request_memory_a() {
    keep_drawing_map(true);
    launcher_memory_a = request_colour_memory(memory_a_size, plane_a_memory);
    launcher_more_memory_a = launcher_memory_a + first_part_a;
    shared_block->memory_a = launcher_memory_a;
    shared_block->more_memory_a = launcher_more_memory_a;
    launcher_soundmap_buffer = pointer<u32>(launcher_memory_b + soundmap_place);
}
GUEST_LEAF(request_memory_a, launcher + 0x528);

// The old addresses stay in the launcher and in the block; they may not be used until
// request_memory_a has run again.
void return_memory_a() {
    return_memory(memory_a_size, launcher_memory_a);
    keep_drawing_map(false);
}
GUEST_LEAF(return_memory_a, launcher + 0x4B4);

GUEST_FUNCTION(request_shared_memory)
BEGIN:
    launcher_memory_b = request_colour_memory(memory_b_size, plane_b_memory);
    launcher_more_memory_b = launcher_memory_b + first_part_b;
    shared_block->more_memory_b = launcher_more_memory_b;
    request_memory_a();
    await(create_shared_soundmap());
END

GUEST_FUNCTION(create_shared_soundmap)
BEGIN:
    await(launcher_soundmap = create_soundmap(launcher_audio_path, 4, 18, launcher_soundmap_buffer));
    launcher_descriptor = find_soundmap(launcher_audio_path, launcher_soundmap);
    // Keeps a copy of the descriptor as it is right after creation.
    if (launcher_descriptor) launcher_new_soundmap = *launcher_descriptor;
END
