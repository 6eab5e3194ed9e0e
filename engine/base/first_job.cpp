#include "engine/base/first_job.h"

#include <oneapi/tbb/task_arena.h>

#include <algorithm>
#include <memory>
#include <thread>

namespace engine {

void run_first(std::function<void()> work) {
    // Never destroyed, as the workers of Jobs::run().
    static auto* arena = new tbb::task_arena(std::max(2, int(std::thread::hardware_concurrency()) / 2), 0,
                                             tbb::task_arena::priority::high);
    arena->enqueue([held = std::make_shared<std::function<void()>>(std::move(work))] {
        (*held)();
        *held = nullptr;
    });
}

}  // namespace engine
