// Stands apart: where `new` is replaced in sight of its callers, compilers complain.
#include "tools/bench/allocations.h"

#include <atomic>
#include <cstdlib>
#include <new>

static std::atomic<int64_t> count;
int64_t allocations() { return count; }

// The build that looks for data races brings a `new` of its own, and counts nothing here.
#ifdef __has_feature
#define RACES_ARE_LOOKED_FOR __has_feature(thread_sanitizer)
#else
#define RACES_ARE_LOOKED_FOR 0
#endif
#if !RACES_ARE_LOOKED_FOR
void* operator new(size_t size) {
    ++count;
    if (void* it = std::malloc(size)) return it;
    throw std::bad_alloc();
}
void operator delete(void* it) noexcept { std::free(it); }
void operator delete(void* it, size_t) noexcept { std::free(it); }
#endif
