#include "engine/base/jobs.h"

#include <oneapi/tbb/parallel_for.h>
#include <oneapi/tbb/task_arena.h>

#include <algorithm>
#include <condition_variable>
#include <mutex>
#include <thread>
#include <utility>
#include <vector>

namespace engine {

void Jobs::each(size_t count, const std::function<void(size_t)>& work) {
    tbb::this_task_arena::isolate([&] { tbb::parallel_for(size_t{0}, count, work); });
}

void Jobs::run(std::function<void()> work) {
    // Single jobs may take seconds. They have workers of their own, so that a thread waiting in each() never
    // picks one up, and two threads are left for each(). Never destroyed: jobs may still run while the
    // program ends.
    static auto* arena =
        new tbb::task_arena(std::max(1, static_cast<int>(std::thread::hardware_concurrency()) - 2), 0);
    arena->enqueue([held = std::make_shared<std::function<void()>>(std::move(work))] {
        (*held)();
        *held = nullptr;
    });
}

struct Jobs::Ended {  // outlives the owner while his jobs run
    std::mutex mutex;
    std::condition_variable more;
    std::vector<uint64_t> jobs;
};

Jobs::Jobs() : ended_(std::make_shared<Ended>()) {}
Jobs::~Jobs() = default;

void Jobs::start(std::function<void()> work, std::function<void()> answer) {
    uint64_t number = ++last_;
    answers_.emplace(number, std::move(answer));
    run([work = std::move(work), number, ended = ended_]() mutable {
        work();
        work = nullptr;  // what it holds goes before anybody hears of the end
        std::lock_guard lock(ended->mutex);
        ended->jobs.push_back(number);
        ended->more.notify_one();
    });
}

void Jobs::answer(size_t at_most) {
    std::vector<uint64_t> ready;
    {
        std::lock_guard lock(ended_->mutex);
        std::vector<uint64_t>& all = ended_->jobs;
        auto end = all.begin() + std::ptrdiff_t(std::min(at_most, all.size()));
        ready.assign(all.begin(), end);
        all.erase(all.begin(), end);
    }
    for (uint64_t number : ready)
        if (auto job = answers_.extract(number); job && job.mapped()) job.mapped()();
}

void Jobs::finish() {
    while (running() > 0) {
        {
            std::unique_lock lock(ended_->mutex);
            ended_->more.wait(lock, [&] { return !ended_->jobs.empty(); });
        }
        answer();
    }
}

}  // namespace engine
