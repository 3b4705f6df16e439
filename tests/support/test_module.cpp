/*
 * Puts a module together from front to back: a header of 72 bytes, the name, the initialised data
 * and the references. Offsets go into the header as each part begins, the total size only after
 * the last padding.
 */
#include "tests/support/test_module.h"

static void append(std::vector<u8> &bytes, const std::vector<u16> &words) {
    for (const u16 word : words) bytes.push_back(static_cast<u8>(word >> 8)), bytes.push_back(static_cast<u8>(word));
}

std::vector<u8> test_module::bytes() const {
    std::vector<u8> module(72);
    const auto put = [&](std::size_t at, std::size_t value) {
        for (int i = 3; i >= 0; i--, value >>= 8) module[at + i] = static_cast<u8>(value);
    };
    put(12, module.size());
    for (const char c : name) module.push_back(static_cast<u8>(c));
    // Leaves at least one NUL and an even size: 75 bytes become 76, and 76 become 78.
    module.resize((module.size() + 2) & ~std::size_t{1});
    put(64, module.size());
    append(module, initialised_data);
    put(68, module.size());
    append(module, references);
    module.resize((module.size() + 3) & ~std::size_t{3});

    put(0, 0x4AFC0001);
    put(4, module.size());
    put(18, 0x01018001); // a program, its attributes and revision
    put(48, entry);
    put(56, data_size);
    put(60, stack_size);
    return module;
}
