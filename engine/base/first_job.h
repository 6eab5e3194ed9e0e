#pragma once
#include <functional>
#include <future>

namespace engine {

// On a worker that is kept for what a player waits to see: it does not queue behind what Jobs::run() was given.
void run_first(std::function<void()> work);
// The same for a long step: tells when it has ended. Before what it works on goes, somebody waits for it.
std::future<void> begin_first(std::function<void()> work);
bool is_going_on(const std::future<void>& work);  // false too when none was begun

}  // namespace engine
