#include "tests/disc/main_game/module.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>

#include "runtime/machine/os9.h"
#include "tests/disc/test_disc.h"

void fail(const source_line &at, const std::string &what) {
    std::fprintf(stderr, "%s:%u: %s\n", at.file_name(), static_cast<unsigned>(at.line()), what.c_str());
    std::exit(1);
}

// ---- what the shares add

module_part::module_part(u32 size, u32 filling) : content(size), owners(size) {
    for (u32 at = 0; at < size; at++) content[at] = static_cast<u8>(at % 2 ? filling : filling >> 8);
}

void module_part::put(u32 at, const std::vector<u8> &bytes, source_line owner) {
    if (at + bytes.size() > content.size()) fail(owner, "this reaches beyond the module's end");
    for (const u8 byte : bytes) {
        if (const source_line &other = owners[at]; other.line()) {
            char place[12];
            std::snprintf(place, sizeof place, "0x%X", at);
            fail(owner, std::string(place) + " belongs to " + other.file_name() + ":" + std::to_string(other.line()));
        }
        owners[at] = owner;
        content[at++] = byte;
    }
}

static std::vector<u8> big_endian_numbers(const numbers &values, int size, const source_line &owner) {
    std::vector<u8> bytes;
    for (const i64 value : values) {
        if (value >> 8 * size > 0 || value < -(i64{1} << (8 * size - 1))) fail(owner, "a number is too large");
        for (int shift = 8 * (size - 1); shift >= 0; shift -= 8) bytes.push_back(static_cast<u8>(value >> shift));
    }
    return bytes;
}

void module_part::text(u32 at, const std::string &line, source_line owner) {
    put(at, {line.c_str(), line.c_str() + line.size() + 1}, owner);
}
void module_part::bytes(u32 at, const numbers &values, source_line owner) {
    put(at, big_endian_numbers(values, 1, owner), owner);
}
void module_part::words(u32 at, const numbers &values, source_line owner) {
    put(at, big_endian_numbers(values, 2, owner), owner);
}
void module_part::longs(u32 at, const numbers &values, source_line owner) {
    put(at, big_endian_numbers(values, 4, owner), owner);
}

void module_part::jump_table(u32 at, const numbers &places, source_line owner) {
    numbers distances;
    for (const i64 place : places) distances.push_back(place - at);
    words(at, distances, owner);
}

i64 game_module::add_text(const std::string &line, source_line owner) {
    const u32 place = free_place;
    code.text(place, line, owner);
    free_place += static_cast<u32>(line.size()) + 1;
    return place;
}

static void note_addresses(std::vector<u32> &list, u32 at, std::size_t count) {
    for (std::size_t i = 0; i < count; i++) list.push_back(at + 4 * static_cast<u32>(i));
}
void game_module::point_to_code(u32 at, const numbers &places, source_line owner) {
    data.longs(at, places, owner);
    note_addresses(code_addresses, at, places.size());
}
void game_module::point_to_data(u32 at, const numbers &places, source_line owner) {
    data.longs(at, places, owner);
    note_addresses(data_addresses, at, places.size());
}

static std::vector<void (*)(game_module &)> &shares() {
    static std::vector<void (*)(game_module &)> all; // shares are made before the statics of this file are
    return all;
}
main_game_share::main_game_share(void (*add)(game_module &)) { shares().push_back(add); }

// ---- the module

static void append(std::vector<u8> &module, const numbers &values, int size) {
    const std::vector<u8> bytes = big_endian_numbers(values, size, source_line::current());
    module.insert(module.end(), bytes.begin(), bytes.end());
}

// The places of one kind of address, by the upper halves of their offsets, which are all 0 here.
static void append_places(std::vector<u8> &module, const std::vector<u32> &places) {
    if (!places.empty()) append(module, {0, static_cast<i64>(places.size())}, 2);
    append(module, {places.begin(), places.end()}, 2);
    append(module, {0}, 4);
}

static void set(std::vector<u8> &module, u32 at, u32 value) {
    for (u32 i = 0; i < 4; i++) module[at + i] = static_cast<u8>(value >> (24 - 8 * i));
}

std::vector<u8> main_game_module() {
    game_module game;
    game.code.put(0, guest_program("main_game"), source_line::current());
    for (const auto add : shares()) add(game);
    return assembled(game, fixed_module_address("cdi_space") - fixed_module_address("cdi_tribes"));
}

std::vector<u8> assembled(const game_module &game, u32 most_bytes) {
    // What is initialised reaches from the first byte that somebody has to the last.
    const module_part &data = game.data;
    const auto is_used = [](const source_line &owner) { return owner.line() > 0; };
    const auto first = std::ranges::find_if(data.owners, is_used) - data.owners.begin();
    const auto behind_last = data.owners.rend() - std::find_if(data.owners.rbegin(), data.owners.rend(), is_used);

    std::vector<u8> module = game.code.content;
    const auto initialised_data = static_cast<u32>(module.size());
    append(module, {first, behind_last - first}, 4);
    module.insert(module.end(), data.content.begin() + first, data.content.begin() + behind_last);
    module.resize((module.size() + 1) & ~std::size_t{1});
    const auto addresses = static_cast<u32>(module.size());
    append_places(module, game.code_addresses);
    append_places(module, game.data_addresses);
    module.resize((module.size() + 3) & ~std::size_t{3});
    if (module.size() > most_bytes) fail(source_line::current(), "the module has become too large");

    constexpr u32 size_field = 4, initialised_data_field = 0x40, references_field = 0x44;
    set(module, size_field, static_cast<u32>(module.size()));
    set(module, initialised_data_field, initialised_data);
    set(module, references_field, addresses);
    return module;
}
