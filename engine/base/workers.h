#pragma once
#include <condition_variable>
#include <cstddef>
#include <functional>
#include <mutex>
#include <queue>

namespace engine {

// Threads that take single pieces of work, the oldest first. They sleep between them: waiting awake would take more of
// the processor than a match does. A thread begins when there is work that nobody is free for. Make one by `new` and
// keep it for good, since its threads may be at work while the program ends.
class Workers {
public:
    explicit Workers(size_t most) : most_(most) {}
    void add(std::function<void()> work);

private:
    [[noreturn]] void live();

    const size_t most_;
    size_t threads_ = 0, asleep_ = 0;
    std::mutex mutex_;
    std::condition_variable more_;
    std::queue<std::function<void()>> waiting_;
};

}  // namespace engine
