#include "tests/disc/areas/location.h"

#include <cstring>

#include "guest/main_game/people/people.h"
#include "guest/main_game/world/world.h"
#include "tests/disc/areas/sounds.h"

cell_place find_sign(const location &location, char sign) {
    const char *found = std::strchr(location.cells, sign);
    if (!found) return {0, 0};
    const int at = static_cast<int>(found - location.cells) - 1;
    return {at % (grid_columns + 1), at / (grid_columns + 1)};
}

bytes grid_of(const location &location) {
    module_part grid(2 * grid_columns * grid_rows);
    for (int row = 0, run = 0; row < grid_rows; row++) {
        const char *line = location.cells + 1 + row * (grid_columns + 1);
        for (int column = 0; column < grid_columns; column++) {
            run = column && line[column] == line[column - 1] ? run + 1 : 0;
            grid.words(static_cast<u32>(2 * (row * grid_columns + column)),
                       {cell_code(line[column], column, row, run)});
        }
    }
    return grid.content;
}

// It stands, walks, winds up for a blow, strikes, and is struck.
bytes inhabitant_of(const location &location) {
    occupant_record record;
    bytes result(5 * disc_sector_size);
    if (location.inhabitants.empty()) return result;
    const inhabitant &who = location.inhabitants[0];
    const auto [column, row] = find_sign(location, '&');
    record.location = static_cast<u8>(location.number + 1);
    record.x = static_cast<u8>(column);
    record.y = static_cast<u8>(row);
    record.turns_at_left = record.leftmost = static_cast<u8>(who.from);
    record.turns_at_right = record.rightmost = static_cast<u8>(who.to);
    record.idle_wait = 14;
    record.chase_wait = 10;
    record.windup_wait = record.strike_wait = 20;
    record.energy.items[0] = static_cast<u8>(who.energy);
    record.energy.items[1] = static_cast<u8>(who.energy >> 8);
    for (u32 i = 0; i < 6; i++) record.weak_spots.items[i] = static_cast<u8>(5 + 3 * i);
    record.damage = static_cast<u8>(who.damage);
    record.wakes = static_cast<u8>(who.wakes);
    record.never_moves = who.stays;

    // clang-format off
    constexpr pose poses[] = {
        {{6, -2}, {-6, -6}, {-4, 14}, {8, 24}},
        {{24, 8}, {-20, -36}, {-20, 0}, {20, 40}},
        {{-20, -36}, {24, 8}, {20, 40}, {-20, 0}},
        {{20, -8}, {-20, -24}, {-60, 30}, {50, 120}, -6},
        {{28, 0}, {-28, -30}, {88, 92}, {50, 120}, 14},
        {{30, -10}, {10, -30}, {60, 150}, {70, 150}, -24},
        {{6, -2}, {-6, -6}, {20, 100}, {8, 24}},
    };
    // clang-format on
    std::vector<drawing> images;
    for (const pose &pose : poses) images.push_back(mirrored(person(who.looks, pose)));
    const pixels palette = common_palette(images, 16);
    const numbers colours = colours_from(first_inhabitant_colour, palette, 16);
    for (u32 i = 0; i < 16; i++) record.colours.items[i] = static_cast<u32>(colours[i]);

    auto end = result.begin() + sizeof record;
    for (u32 i = 0; i < images.size(); i++) {
        record.frames.items[i] = static_cast<u16>(end - result.begin() - sizeof record);
        const bytes frame = coded(images[i], palette, first_inhabitant_colour);
        end = std::copy(frame.begin(), frame.end(), end);
    }
    const bytes head = bytes_in(record);
    std::copy(head.begin(), head.end(), result.begin());
    return result;
}

// {7:Who are you?} is written %, the key in two bytes, the answer, and %.
static std::string coded(const std::string &text) {
    std::string result;
    for (std::size_t i = 0; i < text.size(); i++) {
        if (text[i] == '{') {
            const int key = std::stoi(text.substr(i + 1));
            result += {'%', static_cast<char>(key >> 8), static_cast<char>(key)};
            i = text.find(':', i);
        } else {
            result += text[i] == '}' ? '%' : text[i];
        }
    }
    return result;
}

bytes events_of(const location &location) {
    struct {
        location_events events;
        event_texts texts;
    } result;
    u32 end = 0;
    for (u32 i = 0; i < event_count; i++) {
        if (i < location.happenings.size()) {
            const happening &what = location.happenings[i];
            location_event &event = result.events.list.items[i];
            for (u32 n = 0; const int key : what.keys) event.keys.items[n++] = static_cast<u16>(key);
            for (u32 n = 0; const int kind : what.wanted) event.wanted_kinds.items[n++] = static_cast<u8>(kind);
            event.given_kind = static_cast<u8>(what.given);
            event.amount = static_cast<i16>(what.points);
            event.effects = static_cast<u8>(what.effects);
            event.action = static_cast<u8>(what.action);
            for (const char c : coded(what.text)) result.texts.texts.items[end++] = c;
        }
        result.texts.ends.items[i] = static_cast<i16>(end);
        result.texts.film_channels.items[i] = static_cast<u8>(clip_channel(static_cast<int>(i)));
    }
    return bytes_in(result);
}
