#include "engine/files/file_tree.h"
#include "engine/scene/resources.h"
#include "engine/scene/view.h"
#include "game/core/tables/weapon_data.h"
#include "game/shared/bodies.h"
#include "game/shared/events.h"
#include "game/shared/world_items.h"
#include "game/weapons/grenade.h"
#include "game/worldkit/builder/map_builder.h"
#include "game/worldkit/scene/built_map.h"
#include "tests/game/bots/bots_test.h"
#include "tests/support/pack_folder.h"

namespace game {
namespace {

using Fights = Yard;

class RealSoldiers : public Yard {  // only bodies with legs can crouch
protected:
    RealSoldiers() { serve(pack_folder()); }
    ~RealSoldiers() override { serve({}); }
    static void serve(const std::string& folder) {
        Files::unmount_all();
        forget_resources();
        if (!folder.empty()) Files::mount(folder);
    }
};

TEST_F(Fights, EnemiesSeeEachOtherAndOneFalls) {
    Bot &a = put(0, {0, 0, 10}, 0), &b = put(1, {0, 0, -10}, kPi);
    for (int i = 0; i < 60 && mode.kills.empty(); ++i) game.run(0.5);
    ASSERT_EQ(mode.kills.size(), 1u);
    EXPECT_NE(a.alive, b.alive);
    EXPECT_EQ(mode.kills[0].killer, a.alive ? &a : &b);
}

TEST_F(Fights, NamesOfMatesAreAsLargeHoweverNearTheyStoodAtFirst) {
    Bot& mate = put(0, {0, 0, 0});
    mate.show_name(true);
    game.run(0.1);
    mate.show_ally_mark();
    game.run(0.1);
    EXPECT_EQ(mate.find<WorldText>()->scale(), Vec3(1));
}

TEST_F(Fights, TheDotBelowANameIsNoLargerBehindAScope) {
    Camera& eye = game.root().add<Camera>();
    eye.set_position({0, 1.6f, 50});
    eye.make_current();
    Bot& mate = put(0, {0, 0, 0});
    mate.show_ally_mark();
    const auto share = [&] {  // of the picture's height
        game.run(0.1);
        return mate.find<WorldText>()->find<MeshObject>()->scale().x / std::tan(radians(eye.fov) / 2);
    };
    eye.fov = 64;
    const float before = share();
    EXPECT_GT(before, 0);
    eye.fov = 10;
    EXPECT_NEAR(share(), before, 0.01f * before);
}

TEST_F(Fights, OfMatesInOneLineTheNearestNameIsRead) {
    Camera& eye = game.root().add<Camera>();
    eye.set_position({0, 1.6f, 0});
    eye.make_current();
    std::vector<Bot*> mates;
    for (const Vec3 at : {Vec3(0, 0, -9), Vec3(0.1f, 0, -8), Vec3(4, 0, -9)}) {
        mates.push_back(&put(0, at));
        mates.back()->show_ally_mark();
    }
    const auto shown = [&] {
        std::string all;
        for (Bot* it : mates) all += it->find<WorldText>()->look().transparency < 0.5f ? '1' : '0';
        return all;
    };
    game.run(0.5);
    EXPECT_EQ(shown(), "011");
    mates[0]->set_position({-3, 0, -9});
    game.run(0.5);
    EXPECT_EQ(shown(), "111");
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

TEST_F(Fights, WhoShowsNoMoreThanTheHeadIsSeen) {
    struct Case {
        Vec3 cover, middle;
        float lean;
        bool seen;
    };
    const Vec3 crate(40, 1.55f, 1),
        corner(40, 4, 1);  // its edge stands 0.2 m to the left of the other's feet
    for (const auto& [cover, middle, lean, seen] : {Case{crate, {0, 0.775f, -4}, 0, true},
                                                    {corner, {19.8f, 2, -4}, 0, false},
                                                    {corner, {19.8f, 2, -4}, -1, true}}) {
        StaticBody& between = wall(cover, middle);
        Bot &a = put(0, {0, 0, 10}, 0), &b = put(1, {0, 0, -5.2f}, 0);  // looks away
        b.lean = lean;
        game.run(0.5);
        EXPECT_EQ(a.target(), seen ? &b : nullptr) << lean;
        between.free(), a.free_now(), b.free_now();
    }
}

TEST_F(Fights, LeavesAndGrassHideWhoeverDoesNotShootOutOfThem) {
    MapBuilder ground;
    BuiltMap map(game.root().add<Placed>(), ground);
    wall({2, 2, 2}, {0, 1, -5}).set_layers(collision::cover, 0);
    ground.spots->tall_grass_zones.push_back({{10, -5}, 2});
    for (const float x : {0.0f, 10.0f}) {
        Bot &a = put(0, {x, 0, 10}, 0), &b = put(1, {x, 0, -5}, 0);  // looks away
        b.is_prone = true;
        game.run(1);
        EXPECT_FALSE(a.target()) << x;
        for (int i = 0; i < 30; ++i) b.last_shot_time = b.time, game.run(1.0 / 30);
        EXPECT_EQ(a.target(), &b) << x;
        a.free_now(), b.free_now();
    }
}

TEST_F(Fights, WhoeverShowsOnlyTheHeadIsShotAtThere) {
    Bot &a = put(0, {0, 0, 10}, 0), &b = put(1, {0, 0, -5.2f}, 0);
    wall({2, 1.35f, 1}, {0, 0.675f, -4});
    a.max_health = a.health = b.max_health = b.health = 1e6f;
    for (int i = 0; i < 300; ++i) {
        a.set_position({0, 0, 10}), b.set_position({0, 0, -5.2f});
        a.ammo = 30;
        game.run(kStep);
    }
    EXPECT_LT(b.health, 1e6f - 200);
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

TEST_F(Fights, NobodyShootsBeforeTheTurnIsDone) {
    Bot &a = put(0, {0, 0, 0}, 0), &b = put(1, {0, 0, 8}, 0);  // behind the other and near enough to be felt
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

TEST_F(Fights, BetweenTwoEnemiesABotDoesNotLookToAndFro) {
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

TEST_F(Fights, TakesTheGunUpAgainWhenAnEnemyComesWhileItLoads) {
    StaticBody& between = wall({40, 4, 0.3f}, {0, 2, 0});
    Bot& a = put(0, {0, 0, 8}, 0);
    put(1, {0, 0, -8}, 0);  // looks away
    a.ammo = a.def->mag / 2 - 1;
    game.run(0.7);
    ASSERT_TRUE(a.reloading);
    between.free();
    game.run(1.8);
    EXPECT_GT(a.last_shot_time, 0);
    EXPECT_LT(a.ammo, a.def->mag / 2);
}

TEST_F(Fights, WalksToCoverAndShootsOrTurnsItsBackAndRuns) {
    for (const bool loaded : {true, false}) {
        wall({4, 3, 0.4f}, {7, 1.5f, 4});
        Bot &a = put(0, {0, 0, 0}, 0), &b = put(1, {0, 0, -40}, kPi);
        a.max_health = b.max_health = b.health = 1e6f;
        game.run(1);
        int on_way = 0, shot = 0, back = 0;
        for (int i = 0; i < 300; ++i) {
            a.health = 50, a.ammo = loaded ? 30 : 0;
            game.run(kStep);
            if (i < 30) continue;  // the last shots from before
            const float speed = glm::length(flat(a.velocity));
            if (a.tactic() != Bot::Tactic::COVER || !a.target() || speed < 1) continue;
            ++on_way, shot += a.is_firing();
            back += a.forward().z > 0 && speed > Bot::COMBAT_SPEED + 0.1f;
        }
        EXPECT_GT(on_way, 20);
        EXPECT_EQ(shot > 0, loaded);
        EXPECT_EQ(float(back) > 0.3f * float(on_way), !loaded) << back << " of " << on_way;
        a.free_now(), b.free_now();
    }
}

TEST_F(RealSoldiers, GoAfterAnEnemyUpright) {
    Bot &a = put(0, {0, 0, 0}, 0), &b = put(1, {0, 0, -15}, kPi);
    a.max_health = a.health = b.max_health = b.health = 1e6f;
    for (int i = 0; i < 3000 && !a.is_crouching; ++i) game.run(kStep);
    ASSERT_TRUE(a.is_crouching);
    wall({60, 4, 0.3f}, {0, 2, -8});
    for (int i = 0; i < 300; ++i) {
        game.run(kStep);
        if (a.target() || a.tactic() != Bot::Tactic::HUNT) continue;
        ASSERT_FALSE(a.is_crouching);
    }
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

TEST_F(Fights, ASyringeSavesABotOnceAndAHitOnTheGroundKills) {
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

TEST_F(Fights, TheShieldOfAReturnEndsWithTheFirstThrow) {
    Bot& a = put(0, {0, 0, 0});
    game.run(0.5);
    a.give_spawn_shield();
    EXPECT_FALSE(a.take_damage(10, {0, 1, 0}, nullptr, bullet()));
    Grenade::throw_from(a, "smoke", a.eye_point(), {9, 0, 0});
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
