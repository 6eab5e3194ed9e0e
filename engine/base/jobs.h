#pragma once
// Work on other threads. Completions are delivered on the main thread, one at a time, in the order in which
// the jobs ended; game code holds no locks.
#include <cstddef>
#include <functional>

namespace engine {

class Jobs {
public:
    // Calls work(i) for each i below count on several threads and returns when all are done; the caller
    // helps.
    static void each(size_t count, const std::function<void(size_t)>& work);

    // Runs work on a worker; done is called by deliver() on the main thread.
    static void start(std::function<void()> work, std::function<void()> done = {});

    static void deliver();   // main thread: calls what has ended
    static void wait_all();  // main thread: waits for all started work and delivers it
    static size_t running();
};

}  // namespace engine
