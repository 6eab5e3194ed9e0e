#include "engine/base/clock.h"

#include <fmt/format.h>

#include <chrono>
#include <ctime>

namespace engine {

namespace {

using Steady = std::chrono::steady_clock;
const Steady::time_point kStart = Steady::now();

struct Hands {  // of the clock that a test moves
    bool held = false;
    int64_t unix_microseconds = 0, microseconds = 0;
} hands;

}  // namespace

std::string Date::iso_day() const { return fmt::format("{:04}-{:02}-{:02}", year, month, day); }
std::string Date::iso() const { return fmt::format("{}T{:02}:{:02}:{:02}", iso_day(), hour, minute, second); }

std::string Date::in_name() const {
    return fmt::format("{}_{:02}-{:02}-{:02}", iso_day(), hour, minute, second);
}

int64_t Clock::microseconds() {
    if (hands.held) return hands.microseconds;
    return std::chrono::duration_cast<std::chrono::microseconds>(Steady::now() - kStart).count();
}

int64_t Clock::milliseconds() { return microseconds() / 1000; }

int64_t Clock::unix_time() { return hands.held ? hands.unix_microseconds / 1000000 : std::time(nullptr); }

Date Clock::local_date() {
    std::time_t now = static_cast<std::time_t>(unix_time());
    std::tm t{};
#ifdef _WIN32
    localtime_s(&t, &now);
#else
    localtime_r(&now, &t);
#endif
    return {t.tm_year + 1900, t.tm_mon + 1, t.tm_mday, t.tm_hour, t.tm_min, t.tm_sec};
}

int64_t Clock::local_day() {
    using namespace std::chrono;
    Date d = local_date();
    return sys_days(year(d.year) / d.month / d.day).time_since_epoch().count();
}

void Clock::replace(int64_t unix_time, int64_t milliseconds) {
    hands = {true, unix_time * 1000000, milliseconds * 1000};
}

void Clock::advance(double seconds) {
    auto by = static_cast<int64_t>(seconds * 1e6 + 0.5);
    hands.unix_microseconds += by;
    hands.microseconds += by;
}

void Clock::restore() { hands = {}; }

}  // namespace engine
