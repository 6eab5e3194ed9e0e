#pragma once
#include <cstdint>
#include <ctime>

inline int64_t own_time() {  // [µs] that this thread has worked: others may use the machine too
    timespec now;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
    return now.tv_sec * 1'000'000 + now.tv_nsec / 1000;
}
