#include "hd/worker_pool.h"

#include <gtest/gtest.h>

#include <atomic>
#include <vector>

TEST(WorkerPool, DoesEachRowOnce) {
    hd_pool_start();
    const int all = pool_threads;
    for (int job = 0; job < 3000; job++) {
        pool_threads = job % all + 1;
        std::vector<int> done(job % 50);
        std::atomic<int> still_working = 0;
        hd_parallel_for(static_cast<int>(done.size()), [&](int first, int end) {
            still_working++;
            for (int row = first; row < end; row++) done[row]++;
            still_working--;
        });
        ASSERT_EQ(still_working, 0);
        ASSERT_EQ(done, std::vector<int>(done.size(), 1));
    }
    pool_threads = all;
}
