#include "runtime/machine/save_stream.h"

#include <new>

void save_stream_bytes(save_stream &stream, void *bytes, u64 size) {
    if (size == 0) return;
    if (!stream.reading) {
        const u8 *first = static_cast<const u8 *>(bytes);
        try {
            stream.data.insert(stream.data.end(), first, first + size);
        } catch (const std::bad_alloc &) {
            stream.error = save_damaged;
        }
    } else if (size <= stream.data.size() - stream.position) {
        std::memcpy(bytes, stream.data.data() + stream.position, size);
        stream.position += size;
    } else {
        std::memset(bytes, 0, size);
        stream.error = save_damaged;
    }
}
