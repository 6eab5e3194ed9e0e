#include "engine/base/cache.h"

#include <vector>

namespace engine {

namespace {
struct Lasting {  // never destroyed: caches may end after it
    std::mutex mutex;
    std::vector<AnyCache*> caches;
};
Lasting& lasting() {
    static auto* it = new Lasting;
    return *it;
}
}  // namespace

AnyCache::AnyCache(Lifetime lifetime) {
    if (lifetime != Lifetime::run) return;
    std::lock_guard lock(lasting().mutex);
    lasting().caches.push_back(this);
}

AnyCache::~AnyCache() {
    std::lock_guard lock(lasting().mutex);
    std::erase(lasting().caches, this);
}

void AnyCache::clear_all() {
    std::vector<AnyCache*> all;
    {
        std::lock_guard lock(lasting().mutex);
        all = lasting().caches;
    }
    for (AnyCache* cache : all) cache->clear();
}

}  // namespace engine
