#include "game/weapons/grenade.h"

#include <gtest/gtest.h>

#include "game/shared/fighter.h"
#include "game/shared/hud_calls.h"
#include "game/shared/water.h"
#include "game/weapons/combat.h"
#include "game/weapons/grenade_state.h"
#include "tests/support/bystander.h"

namespace game {
namespace {

struct Dummy : Bystander {
    float taken = 0;
    std::string by;
    DamageResult take_damage(float amount, Vec3, Object*, const Damage& damage) override {
        taken += amount;
        by = damage.name;
        return {.hurt = true};
    }
    void enter() override {
        Fighter::enter();
        join(Group::damageable);
    }
    std::optional<Vec3> get_aim_point() const override { return world_position() + Vec3(0, 1.2f, 0); }
};

struct Range : testing::Test {
    Game game;
    Placed& world = game.root().add<Placed>();
    Range() { block({0, -0.5f, 0}, {200, 1, 200}); }
    StaticBody& block(Vec3 at, Vec3 size) {
        auto body = make<StaticBody>();
        body->add_shape(box_shape(size));
        body->set_position(at);
        return world.add(std::move(body));
    }
    Dummy& dummy(Vec3 at, int team = 1) {
        auto made = make<Dummy>();
        made->team = team;
        made->set_position(at);
        return world.add(std::move(made));
    }
};

TEST_F(Range, AGrenadeHurtsItsThrowerSparesAlliesAndStopsAtWalls) {
    Dummy& thrower = dummy({0, 0, 0}, 0);
    Dummy& friendly = dummy({1.5f, 0, 0}, 0);
    Dummy& enemy = dummy({-1.5f, 0, 0}, 1);
    Dummy& hidden = dummy({0, 0, -4}, 1);
    Dummy& far = dummy({0, 0, 9}, 1);
    block({0, 1.5f, -2.5f}, {6, 3, 0.3f});
    Grenade::throw_from(thrower, "frag", {0, 0.3f, 0.6f}, Vec3(0), 2.5f);
    game.run(0.4);
    EXPECT_EQ(enemy.taken, 0);
    game.run(0.2);
    EXPECT_GT(enemy.taken, 60);
    EXPECT_EQ(enemy.by, "Granada");
    EXPECT_GT(thrower.taken, 60);
    EXPECT_EQ(friendly.taken, 0);
    EXPECT_EQ(hidden.taken, 0);
    EXPECT_EQ(far.taken, 0);
}

TEST_F(Range, BarsStopNoBlast) {
    Dummy& thrower = dummy({0, 0, 20}, 0);
    Dummy& enemy = dummy({0, 0, -2}, 1);
    block({0, 1.5f, -1}, {6, 3, 0.3f}).see_through = true;
    Grenade::throw_from(thrower, "frag", {0, 0.3f, 0.6f}, Vec3(0), 2.5f);
    game.run(0.6);
    EXPECT_GT(enemy.taken, 30);
}

TEST_F(Range, ThrowsReachTheirTarget) {
    Dummy& thrower = dummy({0, 0, 0}, 0);
    for (Vec3 target : {Vec3(12, 0.3f, 0), Vec3(3, 0.3f, -3), Vec3(0, 0.3f, 22)}) {
        Vec3 from(0, 1.5f, 0);
        Ref<Grenade> bottle =
            &Grenade::throw_from(thrower, "molotov", from, Grenade::aim_velocity(from, target));
        game.run(2.2);
        ASSERT_TRUE(bottle);
        EXPECT_LT(flat_distance(bottle->world_position(), target), 0.7f) << target.x << ' ' << target.z;
        EXPECT_EQ(Grenade::live_fires().size(), 1u);
        game.run(7.5);
        EXPECT_FALSE(bottle);
    }
}

TEST_F(Range, FireBurnsFourTimesASecondThroughArmour) {
    Dummy& thrower = dummy({50, 0, 0}, 0);
    Dummy& inside = dummy({1.5f, 0, 0}, 1);
    Dummy& beside = dummy({5, 0, 0}, 1);
    Grenade::throw_from(thrower, "molotov", {0, 1, 0}, {0, -3, 0});
    game.run(9);
    EXPECT_NEAR(inside.taken, 280, 21);
    EXPECT_EQ(beside.taken, 0);
}

TEST_F(Range, ABottleThrownAtTheCeilingBurnsInThatRoom) {
    Dummy& thrower = dummy({0, 0, 0}, 0);
    block({0, 2.9f, 0}, {8, 0.2f, 8});
    Ref<Grenade> bottle = &Grenade::throw_from(thrower, "molotov", {0, 1.6f, 0}, {2, 12, 0});
    game.run(1);
    ASSERT_TRUE(bottle);
    EXPECT_NEAR(bottle->world_position().y, 0.05f, 0.02f);
}

TEST_F(Range, ARocketHurtsByItsHitAndThenByItsBlast) {
    Dummy& shooter = dummy({0, 0, 0}, 0);
    Dummy& enemy = dummy({0, 0, -30}, 1);
    Ref<Grenade> rocket = &Grenade::rocket(shooter, {0, 1.4f, -1}, {0, 0, -1});
    game.run(1);
    EXPECT_FALSE(rocket);
    EXPECT_NEAR(enemy.taken, 280, 1);
    EXPECT_EQ(shooter.taken, 0);
}

TEST_F(Range, ARocketPassesOverWhoeverLies) {
    Dummy& shooter = dummy({0, 0, 0}, 0);
    Dummy& enemy = dummy({0, 0, -30}, 1);
    for (const bool lies : {true, false}) {
        enemy.is_prone = lies;
        enemy.set_height(shape_of(enemy).height);
        Grenade::rocket(shooter, {0, 1.75f, -1}, {0, 0, -1});
        game.run(1);
        EXPECT_EQ(enemy.taken > 0, !lies);
    }
}

TEST_F(Range, SmokeHidesWhatLiesBehindIt) {
    Dummy& thrower = dummy({0, 0, 20}, 0);
    Grenade::throw_from(thrower, "smoke", {0, 0.1f, 0}, Vec3(0));
    Vec3 a(-10, 1.4f, 0), b(10, 1.4f, 0);
    game.run(1.2);
    EXPECT_FALSE(Grenade::smoke_blocks(a, b));
    game.run(3);
    EXPECT_TRUE(Grenade::smoke_blocks(a, b));
    EXPECT_FALSE(Grenade::smoke_blocks(a + Vec3(0, 0, 6), b + Vec3(0, 0, 6)));
    game.run(17);
    EXPECT_FALSE(Grenade::smoke_blocks(a, b));
}

// Wherever it is thrown, the cloud stands on what it comes to lie on; on water it floats.
TEST_F(Range, SmokeOpensOnTheGround) {
    Dummy& thrower = dummy({0, 0, 20}, 0);
    block({0, 2, -30}, {12, 4, 12});
    Water::get().water_y = 1;
    Water::get().water_test = [](Vec3 at) { return at.x > 50; };
    struct Case {
        Vec3 from, velocity;
        float ground;
    };
    for (const Case& it : {Case{{0, 1.6f, 8}, {0, 11, -13}, 0}, Case{{0, 1.6f, -8}, {0, 12, -12}, 4},
                           Case{{0, 30, 20}, {0, 0, -1}, 0}, Case{{60, 5, 0}, {0, 8, 0}, 1},
                           Case{{0, 4.6f, -25}, {0, 0, 4}, 0}}) {  // it rolls off the edge
        SCOPED_TRACE(it.ground);
        Ref<Grenade> can = &Grenade::throw_from(thrower, "smoke", it.from, it.velocity);
        while (can && !can->_done && can->_t < 9) game.run(kStep);
        ASSERT_TRUE(can && can->_done);
        EXPECT_GE(can->_t, 1.29f);
        const Vec3 cloud = GrenadeState::get().smokes.back()->cover->world_position();
        EXPECT_NEAR(cloud.y, it.ground, 0.25f);
    }
}

TEST_F(Range, ABottleGoesOutInWater) {
    Dummy& thrower = dummy({-50, 0, 0}, 0);
    Dummy& swimmer = dummy({0.5f, 0, 0}, 1);
    for (float depth : {0.3f, 3.0f}) {
        Water::get().water_y = depth;
        Water::get().water_test = [](Vec3 at) { return at.x < 20; };
        swimmer.set_position({0.5f, depth - 1.4f, 0});
        Ref<Grenade> bottle = &Grenade::throw_from(thrower, "molotov", {0, 5, 0}, {0, -9, 0});
        game.run(3);
        EXPECT_FALSE(bottle);
    }
    EXPECT_EQ(swimmer.taken, 0);
    Grenade::throw_from(thrower, "molotov", {30, 5, 0}, {0, -9, 0});
    game.run(1);
    EXPECT_EQ(Grenade::live_fires().size(), 1u);
}

struct BlindedBy : HudCalls {
    float seconds = 0;
    void flash_blind(float s) override { seconds = s; }
};

TEST_F(Range, AFlashBlindsByDistanceAndWhereOneLooks) {
    struct {
        float yaw, distance, seconds;
    } cases[] = {{0, 1, 3.88f}, {0, 13, 2.5f}, {kPi, 13, 0.75f}};
    for (auto it : cases) {
        Dummy& me = dummy({0, 0, 0}, 0);
        me.set_yaw(it.yaw);
        BlindedBy hud;
        hud.make_current();
        me.make_local();
        Grenade::throw_from(me, "flash", {0, 1.5f, -it.distance}, Vec3(0), 1.49f);
        game.run(0.05);
        EXPECT_NEAR(hud.seconds, it.seconds, 0.05f);
        me.free();
        game.run(0.02);
    }
}

}  // namespace
}  // namespace game
