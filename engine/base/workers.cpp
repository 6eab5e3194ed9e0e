/*
 * Queues work and runs it on detached threads that loop for good. One mutex covers the queue and
 * both counts, and is let go while work runs.
 */
#include "engine/base/workers.h"

#include <utility>

#include "engine/base/thread.h"

namespace engine {

void Workers::add(std::function<void()> work) {
    std::lock_guard lock(mutex_);
    waiting_.push(std::move(work));
    // A woken thread counts as asleep until it has the lock, so the queue's length is compared.
    if (waiting_.size() > asleep_ && threads_ < most_) {
        ++threads_;
        start_thread([this] { live(); }).detach();
    } else {
        more_.notify_one();
    }
}

void Workers::live() {
    std::unique_lock lock(mutex_);
    for (;;) {
        ++asleep_;
        more_.wait(lock, [&] { return !waiting_.empty(); });
        --asleep_;
        {
            const std::function<void()> work = std::move(waiting_.front());
            waiting_.pop();
            lock.unlock();
            work();
        }  // what the work holds goes before the thread sleeps
        lock.lock();
    }
}

}  // namespace engine
