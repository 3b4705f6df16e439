// The main game's module, as far as its functions are not written anew: texts, tables and start values that they read.
//
// Each room of guest/main_game adds its share in a file of its own beside this one:
//
//     static const main_game_share objects([](game_module &game) {
//         game.code.text(0x2FCE, "You feel weak.");                // at cdi_tribes+2fce
//         game.code.jump_table(0x1C9E, {0x1D12, 0x1C30, 0x1D9A});  // to these places
//         game.data.bytes(0x4112, {40, 41, 70});                   // in the data area, from the start
//     });
//
// Two shares that have the same byte are an error, which names both.
#pragma once
#include <source_location>
#include <string>
#include <vector>

#include "runtime/machine/cpu.h"

using numbers = std::vector<i64>;
using source_line = std::source_location;
[[noreturn]] void fail(const source_line &at, const std::string &what);

struct module_part {
    std::vector<u8> content;
    std::vector<source_line> owners; // of each byte; line 0: it is free

    explicit module_part(u32 size, u32 filling = 0); // the filling is a word
    void text(u32 at, const std::string &line, source_line owner = source_line::current());
    void bytes(u32 at, const numbers &values, source_line owner = source_line::current());
    void words(u32 at, const numbers &values, source_line owner = source_line::current());
    void longs(u32 at, const numbers &values, source_line owner = source_line::current());
    void jump_table(u32 at, const numbers &places, source_line owner = source_line::current());

    void put(u32 at, const std::vector<u8> &bytes, source_line owner);
};

struct game_module {
    // Where a function is neither written anew nor here, a call returns at once.
    static constexpr u32 return_instruction = 0x4E75;

    module_part code{0x1F000, return_instruction}, data{0x5800};
    std::vector<u32> code_addresses, data_addresses; // where in the data area they lie

    // Puts a text where the game has nothing, and returns its place, for an address in the data area.
    i64 add_text(const std::string &line, source_line owner = source_line::current());
    u32 free_place = 0x1DF80;

    // Addresses in the data area, of places in the code or again in the data area.
    void point_to_code(u32 at, const numbers &places, source_line owner = source_line::current());
    void point_to_data(u32 at, const numbers &places, source_line owner = source_line::current());
};

struct main_game_share {
    explicit main_game_share(void (*add)(game_module &game));
};

std::vector<u8> main_game_module();
std::vector<u8> assembled(const game_module &game, u32 most_bytes); // behind it comes the next module's place
