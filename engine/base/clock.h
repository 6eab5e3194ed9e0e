#pragma once
// Clocks that do not stop with a pause. Game time belongs to the Game. Tests put their own hands on them.
#include <cstdint>
#include <string>

namespace engine {

struct Date {
    int year = 1970, month = 1, day = 1, hour = 0, minute = 0, second = 0;
    std::string iso_day() const;  // "2026-12-31"
    std::string iso() const;      // "2026-12-31T12:05:09"
    std::string in_name() const;  // "2026-12-31_12-05-09", as names of files have it
};

class Clock {
public:
    static int64_t milliseconds();  // since the program started; also goes on in a pause
    static int64_t microseconds();
    static int64_t unix_time();
    static Date local_date();
    static int64_t local_day();  // days since 1970-01-01 of the local date

    // From now on time stands still and only moves by hand.
    static void replace(int64_t unix_time, int64_t milliseconds = 0);
    static void advance(double seconds);
    static void restore();
};

}  // namespace engine
