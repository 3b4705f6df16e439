// A save state as it is written or read. One walk over the machine serves both directions: every component moves its
// state through these functions in one order. What is read may come from a damaged file: a component checks the numbers
// that it will index with, and sets `error` when they cannot be right.
#pragma once
#include <memory>
#include <type_traits>
#include <vector>

#include "runtime/machine/cpu.h"

enum save_error { save_ok, save_damaged, save_of_another_version };

struct save_stream {
    bool reading = false;
    std::vector<u8> data;
    u64 position = 0;    // of the next byte to read
    int error = save_ok; // stays once it is set; the walk goes on

    bool in_memory = false; // a snapshot of this run: what never changes is shared with it, not copied
    std::vector<std::shared_ptr<const void>> shared;
};

// Behind the end of the data it reads zeros and sets the error.
void save_stream_bytes(save_stream &stream, void *bytes, u64 size);

template <class T> void save_stream_item(save_stream &stream, T &item) {
    static_assert(std::is_trivially_copyable_v<T>);
    save_stream_bytes(stream, &item, sizeof item);
}

// A count and as many elements.
template <class Elements> void save_stream_blob(save_stream &stream, Elements &elements) {
    using T = typename Elements::value_type;
    static_assert(std::is_trivially_copyable_v<T>);
    u32 count = static_cast<u32>(elements.size());
    save_stream_item(stream, count);
    if (stream.reading) {
        if (count > (stream.data.size() - stream.position) / sizeof(T)) stream.error = save_damaged, count = 0;
        elements.resize(count);
    }
    save_stream_bytes(stream, elements.data(), u64{count} * sizeof(T));
}

// The same for elements that never change once they are there.
template <class T> void save_stream_shared(save_stream &stream, std::shared_ptr<const std::vector<T>> &elements) {
    if (!stream.in_memory) {
        std::vector<T> copy;
        if (elements && !stream.reading) copy = *elements;
        save_stream_blob(stream, copy);
        if (stream.reading) elements = std::make_shared<const std::vector<T>>(std::move(copy));
        return;
    }
    std::size_t place = stream.shared.size();
    if (!stream.reading) stream.shared.push_back(elements);
    save_stream_item(stream, place);
    if (stream.reading) elements = std::static_pointer_cast<const std::vector<T>>(stream.shared.at(place));
}
