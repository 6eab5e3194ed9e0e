/*
 * Drives Cache from several threads at once, then from one thread through making ahead, taking,
 * clearing and expiry. Makers are passed as callables, so a counter or a different return value
 * shows whether the cache ran one or answered with what it held. Two lifetimes are set side by
 * side under the same global clearing, and entries tied to a source object are followed past that
 * object's end.
 */
#include "engine/base/cache.h"

#include <gtest/gtest.h>

#include <atomic>
#include <string>
#include <thread>
#include <vector>

using namespace engine;

TEST(Cache, AnyNumberOfThreadsMakeEachThingOnce) {
    Cache<int, std::shared_ptr<int>> cache{Lifetime::owner};
    std::atomic<int> made = 0;
    auto make = [&](int key) {
        return [&made, key] {
            ++made;
            // Giving way in mid-making widens the gap in which another thread can ask for the same
            // key.
            std::this_thread::yield();
            return std::make_shared<int>(key);
        };
    };
    // Even keys are begun ahead and odd ones on first demand, so 50 and 50 makings must add up to
    // 100 although four threads ask for all keys.
    for (int key = 0; key < 100; key += 2) cache.make_ahead(key, make(key));
    std::vector<std::vector<std::shared_ptr<int>>> seen(4);
    std::vector<std::thread> threads;
    for (auto& mine : seen)
        threads.emplace_back([&] {
            for (int key = 0; key < 100; ++key) mine.push_back(cache.get(key, make(key)));
        });
    for (auto& thread : threads) thread.join();
    EXPECT_EQ(made, 100);
    // Shared pointers compare by address, so this demands the same objects and not merely equal
    // numbers.
    for (auto& mine : seen) EXPECT_EQ(mine, seen[0]);
}

TEST(Cache, HandsOverOnceWhatWasMadeAhead) {
    Cache<std::string, int> cache{Lifetime::owner};
    EXPECT_FALSE(cache.take("grass"));
    cache.make_ahead("grass", [] { return 7; });
    EXPECT_EQ(cache.take("grass"), 7);
    EXPECT_FALSE(cache.take("grass"));
    cache.make_ahead("terrain", [] { return 8; });
    cache.clear();
    EXPECT_FALSE(cache.ready("terrain"));
    // What was forgotten before it began still holds the cache: its turn comes before the program ends.
    Jobs behind;
    behind.start([] {});
    behind.finish();
}

TEST(Cache, KeepsThingsAsLongAsItSays) {
    Cache<int, int> run{Lifetime::run}, owner{Lifetime::owner};
    for (auto* cache : {&run, &owner}) cache->get(1, [] { return 1; });
    AnyCache::clear_all();
    EXPECT_EQ(run.size(), 0u);
    EXPECT_EQ(owner.size(), 1u);

    // What is made from another thing goes with it, and what lives at its address later gets its own.
    Cache<const int*, std::string> tints{Lifetime::owner};
    auto source = std::make_shared<int>(1), other = std::make_shared<int>(2);
    const int* address = source.get();
    EXPECT_EQ(tints.get(
                  address, [] { return "red"; }, source),
              "red");
    // The source still lives, so the held "red" answers and the "blue" maker has no effect.
    EXPECT_EQ(tints.get(
                  address, [] { return "blue"; }, source),
              "red");
    tints.get(
        other.get(), [] { return "green"; }, other);
    // From here on the address dangles and serves purely as a key; it must not be read through.
    source.reset();
    EXPECT_EQ(tints.get(
                  address, [] { return "blue"; }, other),
              "blue");
    // One entry for the address, made anew, and one for the other source: the old "red" is gone.
    EXPECT_EQ(tints.size(), 2u);
}
