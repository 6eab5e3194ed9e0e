#include "engine/base/jobs.h"

#include <oneapi/tbb/parallel_for.h>
#include <oneapi/tbb/task_arena.h>

#include <algorithm>
#include <condition_variable>
#include <deque>
#include <memory>
#include <mutex>
#include <thread>

namespace engine {

namespace {

// Single jobs may take seconds. They have workers of their own, so that a thread waiting in each() never
// picks one up, and two threads are left for each().
struct Pool {
    tbb::task_arena arena{std::max(1, static_cast<int>(std::thread::hardware_concurrency()) - 2), 0};
    std::mutex mutex;
    std::condition_variable ended;
    std::deque<std::function<void()>> completions;
    size_t running = 0;  // started and not yet ended
};
Pool& pool() {
    static Pool* pool = new Pool;  // never destroyed: jobs may still run while the program ends
    return *pool;
}

}  // namespace

void Jobs::each(size_t count, const std::function<void(size_t)>& work) {
    tbb::this_task_arena::isolate([&] { tbb::parallel_for(size_t{0}, count, work); });
}

void Jobs::start(std::function<void()> work, std::function<void()> done) {
    {
        std::lock_guard lock(pool().mutex);
        ++pool().running;
    }
    struct Job {
        std::function<void()> work, done;
    };
    pool().arena.enqueue([job = std::make_shared<Job>(Job{std::move(work), std::move(done)})] {
        job->work();
        job->work = nullptr;  // what it holds goes before anybody hears of the end
        std::lock_guard lock(pool().mutex);
        --pool().running;
        pool().completions.push_back(std::move(job->done));
        pool().ended.notify_all();
    });
}

void Jobs::deliver() {
    std::deque<std::function<void()>> ready;
    {
        std::lock_guard lock(pool().mutex);
        ready.swap(pool().completions);
    }
    for (auto& done : ready)
        if (done) done();
}

void Jobs::wait_all() {
    for (;;) {
        {
            std::unique_lock lock(pool().mutex);
            if (pool().running == 0 && pool().completions.empty()) return;
            pool().ended.wait(lock, [] { return !pool().completions.empty(); });
        }
        deliver();
    }
}

size_t Jobs::running() {
    std::lock_guard lock(pool().mutex);
    return pool().running;
}

}  // namespace engine
