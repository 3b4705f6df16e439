// A few threads that share the rows of a picture. To its caller a parallel pass looks like a plain call.
#pragma once

inline int pool_threads = 1; // that work on a picture, the caller among them; with one, nothing runs elsewhere

void hd_pool_start(); // one thread for each processor, at most 16

using row_function = void(const void *work, int first, int end);
void hd_share_rows(int rows, row_function *function, const void *work);

// Calls work(first, end) for parts of the rows 0 to `rows` - 1, several at once, and returns when all are done. Only the
// main thread may ask. What a call writes must belong to its own rows.
template <class Work> void hd_parallel_for(int rows, const Work &work) {
    const auto call = [](const void *work, int first, int end) { (*static_cast<const Work *>(work))(first, end); };
    hd_share_rows(rows, call, &work);
}
