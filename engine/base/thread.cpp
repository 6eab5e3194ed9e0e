/*
 * Starts a thread whose first step is CrashReport::guard_stack(), so the work runs with that done.
 */
#include "engine/base/thread.h"

#include <utility>

#include "engine/base/crash_report.h"

namespace engine {

std::thread start_thread(std::function<void()> work) {
    return std::thread([work = std::move(work)] {
        CrashReport::guard_stack();
        work();
    });
}

}  // namespace engine
