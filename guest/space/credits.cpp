// Who made the game: pages that come from the disc two by two, scroll up the picture and begin again, with music. Whoever has
// played sees a last picture after them.

#include "guest/library/devices.h"
#include "guest/space/plays.h"

struct credits_place {
    u32 ntsc, pal;
};
constexpr credits_place first_pages{0xAD9800, 0x12DC000}, other_pages{0xB06800, 0x1309000};
constexpr i32 page_lines = 2 * picture_lines;

struct scroll_state : in_guest_memory {
    i32 line, turns; // at the picture's top; still to come
};
constexpr global<scroll_state, 0x1992> scroll;

constexpr function<void()> load_first_pages{space + 0x43C}, scroll_pages{space + 0x594};
constexpr function<void()> watch_pages{inside(scroll_pages, 1)};

static u32 offset_of(const credits_place &place) { return shared->pal ? place.pal : place.ntsc; }

static void lay_out_pages(i32 records, u32 heard_channels) {
    lay_out_play(channel_bit(0) | channel_bit(15), heard_channels, records);
    for (i32 n = 0; n < 2; n++) {
        empty_list(memory->pair[n], drawn_picture + n * picture_size, picture_sectors);
        memory->pair[n].next = &memory->pair[1 - n];
    }
    memory->data[0] = &memory->pair[0];
}

GUEST_FUNCTION(show_credits)
    i32 has_last_picture;
BEGIN:
    await(load_picture(last_picture));
    await(finish_load());
    has_last_picture = !play_has_failed;
    await(load_first_pages());
    if (!play_has_failed) await(scroll_pages());
    if (has_last_picture && player_is_there()) {
        show_picture_a();
        await(copy_picture(picture_a, loaded_picture));
        await(fade(comes, stays, 1));
        await(hold_picture(301));
        await(fade(goes, stays, 1));
        await(wait_frames(40));
    }
    await(fade(stays, goes, 1));
    await(wait_frames(20));
END

static void empty_full_pages() {
    for (pcl &page : memory->pair.items)
        if (page.control) empty_list(page);
}

GUEST_FUNCTION(load_first_pages)
BEGIN:
    lay_out_pages(1, 0xF);
    await(arrange_planes(only_b));
    await(start_play(disc_path, offset_of(first_pages)));
    while (!play_is_over) {
        empty_full_pages();
        await(wait_frames(1));
    }
END

// Behind the last line comes the first.
static void show_scrolled() {
    const i32 until_end = std::min(page_lines - scroll->line, picture_lines);
    show_lines(display->line_table_a, 0, until_end, drawn_picture, scroll->line);
    show_lines(display->line_table_a, until_end, picture_lines - until_end, drawn_picture);
}

GUEST_FUNCTION(scroll_pages)
BEGIN:
    colours_cycle = 0;
    lay_out_pages(2, channel_bit(15));
    await(set_attenuation(audio_path, normal_sound));
    scroll->line = std::clamp(+scroll->line, 0, page_lines - 1);
    show_scrolled();
    move_frame_signal(2);
    await(start_play(disc_path, offset_of(other_pages)));
    if (play_has_failed) return;
    await(fade(comes, stays, 1));
    await_until(play_has_signalled || play_is_over);
    await(watch_pages());
    await(fade(goes, stays, 1));
END

GUEST_FUNCTION(watch_pages)
    i32 was_ended;
BEGIN:
    while (!play_is_over) {
        await(wait_frames(1));
        show_scrolled();
        if (scroll->turns && ++scroll->line == page_lines) {
            scroll->line = 0;
            scroll->turns--;
        }
        empty_full_pages();
        await(poll_pointer());
        if (was_ended || !(pointer_now->buttons & any_button)) continue;
        was_ended = 1;
        await(stop_play(disc_path));
    }
END
