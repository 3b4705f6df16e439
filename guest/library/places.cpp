// Where the programs have the routines of their C library. Their own code calls them there.
//
// Routines that change more of a module's data than its errno are left to the module: the heap and what allocates on it,
// requests for memory, whose size the heap looks up, and the standard streams. Our functions have those of this library
// instead (device_name and free_text, request_memory), and neither side gives the other anything to free.

#include "guest/abi/modules.h"
#include "guest/library/arithmetic.h"
#include "guest/library/devices.h"
#include "guest/library/packed_text.h"
#include "guest/library/strings.h"

template <class Signature> constexpr Signature *overload(Signature *function) { return function; }
template <auto Function> static void lies_at(const auto &...places) { guest::leaf<Function>::known(places...); }
static guest::place<on_stack> in_nvrui(u32 offset) { return {nvrui + offset}; }

// The values lie where the caller has pushed them.
static i32 sprintf_of_the_game(text to, text format) { return vsprintf(to, format, pointer<i32>(cpu.a[7] + 4)); }

static const struct library_places {
    library_places() {
        lies_at<multiply>(tribes + 0x1BA44, tribes + 0x1D59A, space + 0x8768, nvrui + 0x5B56);
        lies_at<divide>(tribes + 0x1BA48, nvrui + 0x5BBE);
        lies_at<remainder>(tribes + 0x1BA4C, space + 0x8770);
        lies_at<divide_unsigned>(nvrui + 0x5B88);

        lies_at<overload<i32(text)>(strlen)>(tribes + 0x1C9B2);
        lies_at<overload<i32(text, text)>(strcmp)>(tribes + 0x1C93E);
        lies_at<overload<text(text, text)>(strcpy)>(tribes + 0x1C9D0);
        lies_at<sprintf_of_the_game>(tribes + 0x1BAEA);

        lies_at<pack_text>(launcher + 0x2E3E);
        lies_at<unpack_text>(launcher + 0x2F6E, in_nvrui(0x63BA));

        lies_at<open_path>(tribes + 0x1D8BE, space + 0x8940);
        lies_at<close_path>(tribes + 0x1D8D4);
        lies_at<read_path>(tribes + 0x1D9B8);
        lies_at<seek_path>(tribes + 0x1DA22, space + 0x8AA4);
        lies_at<sleep_ticks>(tribes + 0x1DAB4, in_nvrui(0xAB3E));
        lies_at<time_of_day>(tribes + 0x1996E);
        lies_at<start_alarm>(space + 0x8296);
        lies_at<stop_alarm>(space + 0x8254);
        lies_at<link_event>(space + 0x8CE8);
        lies_at<wait_for_event>(tribes + 0x1DD20);
        lies_at<link_module>(space + 0x8DD6);
        lies_at<unload_module>(space + 0x8E22);
        lies_at<return_memory>(tribes + 0x1DE9C);
        lies_at<compare_name>(launcher + 0x4AA2);

        lies_at<play_file>(tribes + 0x1B64E);
        lies_at<stop_play>(tribes + 0x1B65A, space + 0x82F0);
        lies_at<play_soundmap>(tribes + 0x1B7D0);
        lies_at<set_attenuation>(tribes + 0x1B856, space + 0x84EC);
        lies_at<write_field_table>(tribes + 0x1B9BE);
        lies_at<write_line_entry>(space + 0x85D6);
        lies_at<read_rows>(space + 0x8630);
        lies_at<write_rows>(tribes + 0x1B9AA, space + 0x8640);
        lies_at<delete_line_table>(space + 0x854E);
        lies_at<link_line>(space + 0x85CA);
        lies_at<cancel_line_signal>(space + 0x8578);
        lies_at<shape_cursor>(space + 0x8724);
        lies_at<place_cursor>(in_nvrui(0xB95C));
        lies_at<read_pointer>(tribes + 0x1B9D4, in_nvrui(0xB8CA));
        lies_at<place_pointer>(tribes + 0x1BA14, in_nvrui(0xB90C));
    }
} known;
