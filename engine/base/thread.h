#pragma once
#include <functional>
#include <thread>

namespace engine {

// Begins a thread. All of ours begin here, so that each of them leaves a crash report even when its stack is used up.
std::thread start_thread(std::function<void()> work);

}  // namespace engine
