#include "tools/bench/allocations.h"

#include <atomic>
#include <cstdlib>
#include <new>

static std::atomic<int64_t> count = 0;
int64_t allocations() { return count; }

void* operator new(size_t size) {
    count.fetch_add(1, std::memory_order_relaxed);
    if (void* it = std::malloc(size ? size : 1)) return it;
    std::abort();
}
void operator delete(void* it) noexcept { std::free(it); }
void operator delete(void* it, size_t) noexcept { std::free(it); }
