#include "engine/base/prof.h"

#include "engine/base/clock.h"

namespace engine {

namespace {
std::map<std::string, int64_t> sums;
}

int64_t Prof::start() { return on ? Clock::microseconds() + 1 : 0; }  // + 1: 0 stands for "off"

void Prof::stop(const char* key, int64_t started) {
    if (on && started) sums[key] += Clock::microseconds() + 1 - started;
}

std::map<std::string, int64_t> Prof::take() { return std::exchange(sums, {}); }

}  // namespace engine
