#pragma once
#include <functional>

namespace engine {

// On a worker that is kept for what a player waits to see: it does not queue behind what Jobs::run() was given.
void run_first(std::function<void()> work);

}  // namespace engine
