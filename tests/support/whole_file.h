// Files as they are, byte for byte.
#pragma once
#include <fstream>
#include <string>
#include <vector>

#include "runtime/machine/cpu.h"

using bytes = std::vector<u8>;

template <class Content = bytes> Content read_file(const std::string &path) { // empty when there is none
    std::ifstream file(path, std::ios::binary | std::ios::ate);
    // Opened at its end, the file tells its size at once. Round brackets matter: they mean so many
    // zeros, where braces would make a list of two elements.
    Content content(file ? static_cast<std::size_t>(file.tellg()) : 0, 0);
    file.seekg(0).read(reinterpret_cast<char *>(content.data()), content.size());
    return content;
}

inline void write_file(const std::string &path, const bytes &content) {
    // An existing file is replaced, and the temporary stream closes with the statement.
    std::ofstream(path, std::ios::binary).write(reinterpret_cast<const char *>(content.data()), content.size());
}
