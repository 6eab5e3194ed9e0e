#include "game/net/callers.h"

#include <algorithm>

namespace game {

double Callers::Calls::left(double now) const { return std::max(number - (now - at) * often / 60, 0.0); }

bool Callers::may_come(const std::string& address, double often, double now) {
    std::erase_if(calls_, [now](const auto& it) { return it.second.left(now) <= 0; });
    Calls& calls = calls_[address];
    const double left = calls.left(now);
    if (left > often - 1) return false;
    calls = {left + 1, often, now};
    return true;
}

}  // namespace game
