// Whole matches of the fire alone, in a millisecond each.
#include "game/battle_royale/storm.h"

#include <gtest/gtest.h>

namespace game {
namespace {

constexpr float kTick = 0.1f;

struct StormTest : testing::Test {
    Rng rng{7};
    Storm storm = make(false);
    static Storm make(bool resurgence) {
        return {{600, [](Vec3 p, float) { return p; }}, 960, resurgence};
    }

    // Until the next circle is marked; how long that took.
    float next_circle(int fighters = 24) {
        for (float time = kTick; time < 1000; time += kTick)
            if (storm.step(kTick, fighters, rng).marked) return time;
        return -1;
    }
};

TEST_F(StormTest, ClosesCircleByCircleUntilNothingIsLeft) {
    EXPECT_EQ(storm.damage(), 1);
    EXPECT_NEAR(next_circle(), 90, 0.3f);
    EXPECT_NEAR(storm.next.radius, 448, 0.1f);  // 560, for few fighters
    for (int phase = 0; phase < Storm::LAST; ++phase) {
        const Storm::Phase& it = Storm::PHASES[phase];
        const Storm::Circle before = storm.now, next = storm.next;
        EXPECT_EQ(storm.damage(), it.damage);
        EXPECT_LE(flat_distance(before.center, next.center), std::max(it.move + 0.1f, before.radius));
        EXPECT_NEAR(next_circle(), it.wait + it.shrink, 0.5f) << phase;
        EXPECT_EQ(storm.now.center, next.center);
        EXPECT_EQ(storm.now.radius, next.radius);
    }
    EXPECT_EQ(storm.next.radius, 0);
    EXPECT_EQ(next_circle(), -1);
    EXPECT_EQ(storm.now.radius, 0);
    EXPECT_EQ(storm.damage(), 24);
}

TEST_F(StormTest, IsFasterInResurgenceAndWiderForMany) {
    storm = make(true);
    EXPECT_NEAR(next_circle(60), 20, 0.3f);
    EXPECT_NEAR(storm.next.radius, 560 * 0.84f, 0.1f);
    EXPECT_NEAR(next_circle(), 72 + 108, 0.5f);
}

TEST_F(StormTest, CirclesLieOnLandAndOnTheMap) {
    // All that lies east of the middle is sea.
    storm = {{600, [](Vec3 p, float margin) { return Vec3(std::min(p.x, -margin), p.y, p.z); }}, 960, false};
    for (uint64_t seed = 0; seed < 50; ++seed) {
        Storm it = storm;
        Rng draws(seed);
        for (int step = 0; step < 15000; ++step)
            if (it.step(kTick, 24, draws).marked) {
                EXPECT_LE(std::max(std::abs(it.next.center.x), std::abs(it.next.center.z)), 592) << seed;
                EXPECT_TRUE(it.phase > 0 || it.next.center.x < 0) << seed;
            }
    }
}

TEST_F(StormTest, WhoFollowsSeesTheSameAndCanTakeOver) {
    Storm client = make(false);
    auto tell = [&] {
        return client.follow({.storm = {storm.now.center, storm.now.radius},
                              .next = {storm.next.center, storm.next.radius},
                              .phase = storm.phase,
                              .shrinking = storm.shrinking,
                              .storm_time_left = storm.timer});
    };
    next_circle();
    EXPECT_TRUE(tell().marked);
    while (!storm.shrinking) storm.step(kTick, 24, rng);
    for (int step = 0; step < 600; ++step) {
        storm.step(kTick, 24, rng);
        if (step % 3 == 0) tell();
        client.ease(kTick);
    }
    EXPECT_NEAR(client.now.radius, storm.now.radius, 1);
    // The host goes. Nothing jumps, and the fire arrives where and when it was to.
    client.go_on();
    const float shown = client.now.radius;
    client.step(0.001f, 24, rng);
    EXPECT_NEAR(client.now.radius, shown, 0.1f);
    const Storm::Circle goal = client.next;
    const float left = client.timer;
    float time = 0;
    while (!client.step(kTick, 24, rng).closed) time += kTick;
    EXPECT_NEAR(time, left, 0.3f);
    EXPECT_EQ(client.now.radius, goal.radius);
}

TEST_F(StormTest, SmallCirclesHaveSmallMargins) {
    storm.now = {Vec3(0), 5};
    EXPECT_TRUE(storm.is_clear({3.4f, 0, 0}));
    EXPECT_FALSE(storm.is_clear({3.6f, 0, 0}));
    EXPECT_TRUE(storm.now.holds(storm.edge_toward({100, 0, 0})));
}

}  // namespace
}  // namespace game
