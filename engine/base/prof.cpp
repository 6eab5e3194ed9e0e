/*
 * Sums elapsed microseconds by key in one shared map.
 */
#include "engine/base/prof.h"

#include "engine/base/clock.h"

namespace engine {

namespace {
std::map<std::string, int64_t> sums;
}

// The added 1 cancels out when two times are subtracted.
int64_t Prof::now() { return Clock::microseconds() + 1; }

void Prof::stop(const char* key, int64_t started) {
    if (on && started) sums[key] += now() - started;
}

std::map<std::string, int64_t> Prof::take() { return std::exchange(sums, {}); }

}  // namespace engine
