#include "tests/disc/areas/location.h"

#include <algorithm>
#include <cctype>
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

// It stands, walks, winds up for a blow, strikes, and sits on the ground when it is beaten.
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
    for (u32 i = 0; i < 6; i++) record.weak_spots.items[i] = static_cast<u8>(2 + 2 * i);
    record.damage = static_cast<u8>(who.damage);
    record.clears_the_way = location.barrier.sign != 0;
    record.remains = who.remains;
    record.wakes = static_cast<u8>(who.wakes);
    record.never_moves = who.stays;

    // clang-format off
    constexpr pose poses[] = {
        {{6, -2}, {-6, -6}, {-4, 14}, {8, 24}},
        {{24, 8}, {-20, -36}, {-20, 0}, {20, 40}},
        {{-20, -36}, {24, 8}, {20, 40}, {-20, 0}},
        {{20, -8}, {-20, -24}, {-60, 30}, {50, 120}, -6},
        {{28, 0}, {-28, -30}, {88, 92}, {50, 120}, 14},
        {{95, 10}, {85, 5}, {30, 60}, {20, 70}, -8},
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

// ---- what is said

// Events have the numbers of their topics. The first ones are the game's own.
constexpr int first_topic = 10;
constexpr const char *topics[] = {"herbs",  "cave",        "hermit", "drops", "lake",  "ball", "keeper",
                                  "rubble", "grandmother", "EDDA",   "FABIO", "GRETA", "rope"};

static int number_of(const std::string &topic) {
    const auto found = std::find(std::begin(topics), std::end(topics), topic);
    if (found == std::end(topics)) fail(source_line::current(), topic + " is no topic yet");
    return first_topic + static_cast<int>(found - topics);
}

bytes names_of_topics() {
    module_part block(6 * disc_sector_size);
    constexpr u32 count = first_topic + std::size(topics);
    for (u32 i = first_topic, at = 2 * count; const char *topic : topics) {
        std::string name = topic;
        std::ranges::transform(name, name.begin(), [](char c) { return static_cast<char>(std::toupper(c)); });
        block.words(2 * (i++ - 1), {at});
        block.text(at, name);
        at += static_cast<u32>(name.size()) + 1;
    }
    return block.content;
}

// {herbs} is written %, its number in two bytes, the word, and %.
static std::string coded(const std::string &text) {
    std::string result;
    for (std::size_t i = 0; i < text.size(); i++) {
        if (text[i] == '{') {
            const int number = number_of(text.substr(i + 1, text.find('}', i) - i - 1));
            result += {'%', static_cast<char>(number >> 8), static_cast<char>(number)};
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
    } result{};
    u32 end = 0;
    for (u32 i = 0; i < event_count; i++) {
        if (i < location.happenings.size()) {
            const happening &what = location.happenings[i];
            location_event &event = result.events.list.items[i];
            if (what.about) event.keys.items[0] = static_cast<u16>(number_of(what.about));
            event.keys.items[2] = static_cast<u16>(what.key);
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
