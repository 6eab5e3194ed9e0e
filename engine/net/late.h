#pragma once
// What another machine moves is shown here a little late, between two of its states. Two clocks make that smooth,
// however irregular the line and the frames are.
#include <algorithm>
#include <cmath>
#include <cstdint>
#include <optional>

#include "engine/base/clock.h"
#include "engine/base/math.h"

namespace engine {

inline constexpr double kShownLate = 0.1;  // [s]
inline double seconds_now() { return double(Clock::microseconds()) / 1e6; }

// Tells when a state was made, on this machine's clock. Messages take now more, now less time on their way; the
// sender's count of its states doesn't, and follows the arrivals slowly.
class SenderClock {
public:
    static constexpr int STATES = 20;  // that a sender counts in a second
    double date(uint8_t count, double arrived) {
        // Share by which each state corrects the clock; [s] of difference that no line causes, so that another clock
        // is meant.
        constexpr double kFollows = 0.02, kOther = 0.5;
        counted_ += int8_t(uint8_t(count - uint8_t(counted_)));
        const double made = double(counted_) / STATES;
        if (!ahead_ || std::abs(arrived - made - *ahead_) > kOther) ahead_ = arrived - made;
        *ahead_ += (arrived - made - *ahead_) * kFollows;
        // Lines delay some states and not others. When even the quickest of some are late, a long frame of the sender has
        // cost it time.
        constexpr int kSome = 8;
        quickest_ = std::min(quickest_, arrived - made);
        if (++looked_at_ == kSome) {
            *ahead_ = std::max(*ahead_, quickest_);
            quickest_ = kInfinity, looked_at_ = 0;
        }
        return made + *ahead_;
    }

private:
    int64_t counted_ = 0;
    std::optional<double> ahead_;  // [s] of the sender's clock
    double quickest_ = kInfinity;  // [s] the same, of the last few states
    int looked_at_ = 0;
};

// The moment that is shown. It goes on with the steps: of two steps in one frame the second is later.
class ShownTime {
public:
    double step(float dt, double wanted) {
        constexpr double kOther = 1;  // [s] of difference at which it jumps
        if (!at_ || std::abs(wanted - *at_) > kOther)
            at_ = wanted;
        else
            *at_ += dt + (wanted - *at_ - dt) * ease(1.2f, dt);
        return *at_;
    }

private:
    std::optional<double> at_;  // [s]
};

}  // namespace engine
