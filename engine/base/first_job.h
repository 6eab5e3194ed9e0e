#pragma once
#include <functional>
#include <future>

namespace engine {

// Runs work on a worker that is kept for what a player is waiting to see: it does not queue behind the work of
// Jobs::run().
void run_first(std::function<void()> work);
// The same for a long step; the result tells when it has ended. Wait for it before anything goes that the step works
// on.
std::future<void> begin_first(std::function<void()> work);
bool is_going_on(const std::future<void>& work);  // false also when no work was begun

}  // namespace engine
