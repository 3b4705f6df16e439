#include "hd/worker_pool.h"

#include <algorithm>
#include <atomic>
#include <condition_variable>
#include <mutex>
#include <thread>

constexpr int most_threads = 16;

// The standard semaphores and atomic waits would do, but GCC 12's can miss a wake-up on Windows.
struct worker_pool {
    std::mutex mutex;
    std::condition_variable wanted, done;
    int workers_wanted = 0, workers_busy = 0;

    int rows, rows_at_once;
    row_function *function;
    const void *work;
    std::atomic<int> next_row;
};
static worker_pool &pool = *new worker_pool; // workers still wait on it when the program ends

static void hd_pool_drain() {
    for (int first; (first = pool.next_row.fetch_add(pool.rows_at_once)) < pool.rows;)
        pool.function(pool.work, first, std::min(first + pool.rows_at_once, pool.rows));
}

static void hd_worker_thread() {
    std::unique_lock lock(pool.mutex);
    for (;;) {
        pool.wanted.wait(lock, [] { return pool.workers_wanted > 0; });
        pool.workers_wanted--;
        pool.workers_busy++;
        lock.unlock();
        hd_pool_drain();
        lock.lock();
        if (--pool.workers_busy == 0) pool.done.notify_one();
    }
}

void hd_pool_start() {
    static const int threads = [] {
        const int processors = static_cast<int>(std::thread::hardware_concurrency());
        const int threads = std::clamp(processors, 1, most_threads);
        for (int i = 1; i < threads; i++) std::thread(hd_worker_thread).detach();
        return threads;
    }();
    pool_threads = threads;
}

void hd_share_rows(int rows, row_function *function, const void *work) {
    // Many passes read some rows around their own. Fewer parts need fewer of them twice, more are shared more evenly.
    const int rows_at_once = std::max(rows / (4 * pool_threads), 4);
    if (pool_threads == 1 || rows <= rows_at_once) return function(work, 0, rows);

    std::unique_lock lock(pool.mutex);
    pool.rows = rows;
    pool.rows_at_once = rows_at_once;
    pool.function = function;
    pool.work = work;
    pool.next_row = 0;
    pool.workers_wanted = pool_threads - 1;
    lock.unlock();
    pool.wanted.notify_all();
    hd_pool_drain();
    lock.lock();
    pool.workers_wanted = 0; // who has not woken up yet need not
    pool.done.wait(lock, [] { return pool.workers_busy == 0; });
}
