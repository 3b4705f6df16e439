// A save state as it is written or read. One walk over the machine serves both directions: every component moves its
// state through these functions in one order.
#pragma once
#include <vector>

#include "runtime/machine/cpu.h"

struct save_stream {
    i32 reading = 0;
    u8 *data = nullptr; // owned by the stream's owner, freed with std::free
    u64 length = 0;     // written so far, or all there is to read
    u64 capacity = 0;
    u64 position = 0; // of the next byte to read
    i32 error = 0;    // stays once it is set
};
enum save_error { save_damaged = 1, save_of_another_version = 2 };

void save_stream_bytes(save_stream &stream, void *data, u64 size);

template <class T> void save_stream_item(save_stream &stream, T &item) {
    static_assert(std::is_trivially_copyable_v<T>);
    save_stream_bytes(stream, &item, sizeof item);
}

// A count and as many elements.
template <class T> void save_stream_blob(save_stream &stream, std::vector<T> &elements) {
    u32 count = static_cast<u32>(elements.size());
    save_stream_item(stream, count);
    if (stream.reading) {
        if (count > (stream.length - stream.position) / sizeof(T)) stream.error = save_damaged, count = 0;
        elements.resize(count);
    }
    save_stream_bytes(stream, elements.data(), u64{count} * sizeof(T));
}
