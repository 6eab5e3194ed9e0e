#include "game/core/tables/weapon_data.h"
#include "game/shared/events.h"
#include "game/shared/world_items.h"
#include "tests/game/bots/bots_test.h"

namespace game {
namespace {

using Fights = Yard;

TEST_F(Fights, EnemiesSeeEachOtherAndOneFalls) {
    Bot &a = put(0, {0, 0, 10}, 0), &b = put(1, {0, 0, -10}, kPi);
    for (int i = 0; i < 60 && mode.kills.empty(); ++i) game.run(0.5);
    ASSERT_EQ(mode.kills.size(), 1u);
    EXPECT_NE(a.alive, b.alive);
    EXPECT_EQ(mode.kills[0].killer, a.alive ? &a : &b);
}

TEST_F(Fights, AWallHidesUntilItIsGone) {
    StaticBody& between = wall({40, 4, 0.3f}, {0, 2, 0});
    Bot &a = put(0, {0, 0, 10}, 0), &b = put(1, {0, 0, -10}, kPi);
    game.run(2);
    EXPECT_FALSE(a.target() || b.target());
    between.free();
    game.run(1);
    EXPECT_TRUE(a.target() || b.target());
}

TEST_F(Fights, OneFenceMayBeSeenThroughTwoNot) {
    Bot& a = put(0, {0, 0, 10}, 0);
    Bot& b = put(1, {0, 0, -10}, 0);  // looks away
    wall({40, 4, 0.1f}, {0, 2, 0}).see_through = true;
    StaticBody& second = wall({40, 4, 0.1f}, {0, 2, -2});
    second.see_through = true;
    game.run(1);
    EXPECT_FALSE(a.target());
    second.free();
    game.run(1);
    EXPECT_EQ(a.target(), &b);
}

TEST_F(Fights, NobodyShootsBeforeHeHasTurned) {
    Bot &a = put(0, {0, 0, 0}, 0), &b = put(1, {0, 0, 8}, 0);  // behind him and near enough to be felt
    float least = 1;
    Events::current().shot.connect(a, [&](const Shot& it) {
        if (&it.shooter == &a)
            least = std::min(least,
                             glm::dot(a.forward(), normalise(flat(b.world_position() - a.world_position()))));
    });
    game.run(2);
    EXPECT_GT(a.last_shot_time, 0);
    EXPECT_GT(least, 0.85f);
}

TEST_F(Fights, BetweenTwoEnemiesHeDoesNotLookToAndFro) {
    Bot &a = put(0, {0, 0, 0}), &b = put(1, {-4, 0, -15}, kPi), &c = put(1, {4, 0, -15}, kPi);
    for (Bot* one : {&a, &b, &c}) one->health = one->max_health = 1e6f;
    game.run(1);
    int turns = 0;
    const Fighter* last = a.target();
    for (int i = 0; i < 100; ++i) {
        game.run(0.1);
        turns += a.target() != last;
        last = a.target();
    }
    EXPECT_LE(turns, 2);
}

TEST_F(Fights, AHitTellsWhereItCameFrom) {
    Bot &a = put(0, {0, 0, 0}, 0), &b = put(1, {30, 0, 30}, 0);
    a.take_damage(20, a.world_position(), &b, bullet());
    EXPECT_EQ(a.target(), &b);
    EXPECT_LT(a.health, 100);
    Bot& ally = put(0, {-5, 0, 0}, 0);
    Bot& other = put(0, {-9, 0, 0}, 0);
    other.take_damage(20, a.world_position(), &ally, bullet());
    EXPECT_FALSE(other.target());
}

TEST_F(Fights, ASyringeSavesHimOnceAndAHitOnTheGroundKills) {
    Bot& a = put(0, {0, 0, 0});
    a.has_syringe = true;
    const DamageResult first = a.take_damage(500, {0, 1, 0}, nullptr, bullet());
    EXPECT_TRUE(first.downed && !first.killed && a.downed);
    EXPECT_FALSE(a.take_damage(500, {0, 1, 0}, nullptr, bullet()));  // right after it nothing counts
    game.run(6.2);
    EXPECT_FALSE(a.downed);
    EXPECT_NEAR(a.health, 30, 1);
    EXPECT_TRUE(a.take_damage(500, {0, 1, 0}, nullptr, bullet()).killed);

    Bot& b = put(0, {5, 0, 0});
    b.has_syringe = true;
    b.take_damage(500, {5, 1, 0}, nullptr, bullet());
    game.run(0.5);
    EXPECT_TRUE(b.take_damage(1, {5, 1, 0}, nullptr, bullet()).killed);

    Bot& c = put(0, {9, 0, 0});
    c.has_syringe = true;
    Damage storm;
    storm.storm = true;
    EXPECT_TRUE(c.take_damage(500, {9, 1, 0}, nullptr, storm).killed);
    EXPECT_EQ(mode.kills.size(), 3u);
}

TEST_F(Fights, TheShieldOfAReturnEndsWithHisFirstShot) {
    Bot& a = put(0, {0, 0, 0});
    game.run(0.5);
    a.give_spawn_shield();
    EXPECT_FALSE(a.take_damage(10, {0, 1, 0}, nullptr, bullet()));
    a.last_shot_time = a.time + 0.01f;
    EXPECT_TRUE(a.take_damage(10, {0, 1, 0}, nullptr, bullet()));
}

TEST_F(Fights, ReturnsWhole) {
    Bot& a = put(0, {0, 0, 0});
    a.take_damage(500, {0, 1, 0}, nullptr, bullet());
    game.run(4);
    EXPECT_FALSE(a.body->visible());
    EXPECT_FALSE(a.collides());
    a.frags = 0;
    a.respawn_at({3, 0, 0});
    game.run(0.1);
    EXPECT_TRUE(a.alive && a.collides() && a.body->visible());
    EXPECT_EQ(a.health, 100);
    EXPECT_EQ(a.frags, 1);
    EXPECT_EQ(a.ammo, a.def->mag);
}

// Or the first one that falls holds up the frame.
TEST_F(Fights, ABotsGunIsMadeReadyToLieOnTheGround) {
    struct Ground : WorldItems {
        std::vector<std::string> ready;
        void prewarm(const LootItem& item) override { ready.push_back(item.id + item.optic); }
    } ground;
    ground.make_current();
    Bot& bot = put(0, {0, 0, 0}, 0, "ak47");
    bot.set_weapon("m4a1", "1x");
    bot.set_weapon("pistola");
    EXPECT_EQ(ground.ready, (std::vector<std::string>{"ak47", "m4a11x"}));
}

}  // namespace
}  // namespace game
