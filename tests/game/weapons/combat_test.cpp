/*
 * Fires at figures and walls set out by hand and compares zones, amounts and end points with
 * worked values. Most tests send one bullet from a shared shooter through shoot(), and read both
 * the returned result and what the struck figure noted. Others call the steps beneath directly:
 * the split between armour and health, the loss over distance and the path of a falling bullet. A
 * figure keeps what it noted until it is hit again, so tests reset it before a shot that should
 * miss.
 */
#include "engine/scene/particles.h"
#include "game/shared/doors.h"
#include "game/shared/events.h"
#include "game/weapons/shot_line.h"
#include "weapon_test.h"

namespace game {
namespace {

constexpr Vec3 kAhead{0, 0, -1};

// The shooter is in team 0 and foes are placed in team 1. shoot() uses its last point for the
// direction only, so the bullet flies on past it.
struct CombatTest : WeaponTest {
    Fighter& shooter = victim({0, 0, 0}, 0);
    ShotResult shoot(std::string_view weapon, Vec3 from, Vec3 at) {
        return Combat::fire_bullet(shooter, from, normalise(at - from), bullet(weapon));
    }
};

// The bodies' capsules are 0.35 m wide; what counts is where the line passes the body inside.
TEST_F(CombatTest, TheLineOfTheShotDecidesTheZone) {
    Victim& target = victim({0, 0, -10}, 1);
    struct Case {
        Vec3 through;  // of the body's axis
        Zone zone;
    };
    // At head height the line may pass 0.13 m beside the axis and still strike the head, but at
    // 0.16 m it counts for the chest.
    for (const Case& c : {Case{{0, 1.63f, -10}, Zone::cabeca}, Case{{0.13f, 1.63f, -10}, Zone::cabeca},
                          Case{{0.16f, 1.63f, -10}, Zone::peito}, Case{{0, 1.45f, -10}, Zone::peito},
                          Case{{0.1f, 1.2f, -10}, Zone::peito}, Case{{0.25f, 1.2f, -10}, Zone::bracos},
                          Case{{0.25f, 0.7f, -10}, Zone::pernas}, Case{{0, 0.3f, -10}, Zone::pernas}}) {
        target.health = 100;
        ShotResult shot = shoot("pistola", {0, 1.6f, 0}, c.through);
        ASSERT_TRUE(shot.target);
        EXPECT_EQ(target.last_zone, c.zone) << c.through.x << " " << c.through.y;
        EXPECT_EQ(shot.result.headshot, c.zone == Zone::cabeca);
    }
    // From steeply above the bullet enters at the shoulder and would be an arm's by its point alone.
    shoot("pistola", {0, 4, -7}, {0, 1.1f, -10});
    EXPECT_EQ(target.last_zone, Zone::peito);
}

TEST_F(CombatTest, WithoutABulletOnlyTheHeightOfThePointCounts) {
    const Vec3 head{0, 1.63f, 0}, feet{0};
    // The head begins 0.14 m below its centre, at 1.49 m, and the legs end at the 0.8 m passed in.
    // The 0.4 m to the side plays no part.
    EXPECT_EQ(Combat::hit_zone({0.4f, 1.491f, 0}, head, feet, 0.8f), Zone::cabeca);
    EXPECT_EQ(Combat::hit_zone({0.4f, 1.489f, 0}, head, feet, 0.8f), Zone::peito);
    EXPECT_EQ(Combat::hit_zone({0.4f, 0.79f, 0}, head, feet, 0.8f), Zone::pernas);
}

// A car that blows up while a bullet is being applied hurts the people beside it by its blast, not by that
// line.
TEST_F(CombatTest, WhatAHitSetsOffHasNoLineOfItsOwn) {
    Victim& target = victim({0, 0, -10}, 1);
    // Both start with values other than those expected, so the test fails if the callback never
    // runs.
    Vec3 in_blast{1}, after_blast{0};
    target.on_hit = [&] {
        {
            // For its lifetime this replaces the bullet's line with none; at the closing brace the
            // bullet's own direction comes back.
            ShotLine none(Vec3(0));
            in_blast = Combat::shot_dir();
        }
        after_blast = Combat::shot_dir();
    };
    shoot("pistola", {0, 1.2f, 0}, {0, 1.2f, -10});
    EXPECT_EQ(in_blast, Vec3(0));
    EXPECT_EQ(after_blast, kAhead);
    EXPECT_EQ(Combat::shot_dir(), Vec3(0));
}

TEST_F(CombatTest, ArmourTakesItsShareInOrder) {
    Damage plain;
    plain.head_mult = 2;
    // Works on a copy, so no case inherits a flag from another.
    auto with = [&](auto change) {
        Damage d = plain;
        change(d);
        return d;
    };
    struct Case {
        const char* what;
        Damage damage;
        Zone zone;
        float armor, health, total;  // of 30 armour and a maximum of 100 health
    };
    for (const Case& c : {
             Case{"chest", plain, Zone::peito, 30, 20, 50},
             Case{"head", plain, Zone::cabeca, 30, 70, 100},
             Case{"past the armour", with([](Damage& d) { d.ignore_armor = true; }), Zone::peito, 0, 50, 50},
             Case{"storm", with([](Damage& d) { d.storm = d.head_kill = true; }), Zone::cabeca, 0, 50, 50},
             Case{"head kill", with([](Damage& d) { d.head_kill = true; }), Zone::cabeca, 30, 99999, 130},
             Case{"head kill, chest", with([](Damage& d) { d.head_kill = true; }), Zone::peito, 30, 20, 50},
             Case{"bomb sniper, chest", with([](Damage& d) { d.sniper_bomb = true; }), Zone::peito, 30, 99999,
                  130},
             Case{"bomb sniper, leg", with([](Damage& d) { d.sniper_bomb = true; }), Zone::pernas, 30, 99,
                  129},
         }) {
        // A plain 50 to the chest loses 30 to the armour and leaves 20; to the head it doubles to
        // 100 and leaves 70. A sure kill passes on 99999, but the total counts no more than the
        // maximum health: 30 + 100. The bomb sniper's leg shot stops at 99, one short of death.
        // Storm ignores both the head and the armour.
        ArmorSplit split = Combat::split_damage(50, c.zone, c.damage, 30, 100);
        EXPECT_EQ(split.armor, c.armor) << c.what;
        EXPECT_EQ(split.health, c.health) << c.what;
        EXPECT_EQ(split.total, c.total) << c.what;
    }
    ArmorSplit light = Combat::split_damage(20, Zone::peito, plain, 30, 100);
    EXPECT_EQ(light.armor, 20);
    EXPECT_EQ(light.health, 0);
}

TEST_F(CombatTest, DamageFallsWithTheDistance) {
    const Damage ak = bullet("ak47");  // 14 in the chest; full to 30 m, three quarters from 70 m
    EXPECT_EQ(Combat::damage_at(ak, 30), 14);
    // 50 m is halfway between 30 and 70, so half of the quarter is lost: 14 * 0.875 = 12.25.
    EXPECT_NEAR(Combat::damage_at(ak, 50), 14 * 0.875f, 1e-4);
    EXPECT_EQ(Combat::damage_at(ak, 70), 14 * 0.75f);
    EXPECT_EQ(Combat::damage_at(ak, 400), 14 * 0.75f);
    EXPECT_EQ(Combat::damage_at(bullet("awm"), 600), 100);
    EXPECT_EQ(Combat::zone_mult(ak, Zone::cabeca), 2);
}

TEST_F(CombatTest, PassesThreeSoftLayersAndStopsAtTheFourth) {
    Victim& target = victim({0, 0, -10}, 1);
    // soft is the share of the damage that a layer lets through. The door passes 0.6 and the
    // second block 0.65, so 39 of 100 arrive.
    block({2, 3, 0.05f}, {0, 1.5f, -2}).soft = Doors::DOOR_THROUGH;
    block({2, 3, 0.2f}, {0, 1.5f, -3}).soft = 0.65f;
    shoot("awm", {0, 1.2f, 0}, {0, 1.2f, -10});
    EXPECT_NEAR(target.last_amount, 100 * 0.6f * 0.65f, 1e-3);

    // Cleared because a bullet that never arrives would leave the 39 of the last shot standing.
    target.last_amount = 0;
    block({2, 3, 0.1f}, {0, 1.5f, -4}).soft = 0.9f;
    block({2, 3, 0.1f}, {0, 1.5f, -5}).soft = 0.9f;
    ShotResult shot = shoot("awm", {0, 1.2f, 0}, {0, 1.2f, -10});
    // The fourth layer is 0.1 m thick around z = -5, so the bullet ends on its near face, however
    // soft it is.
    EXPECT_NEAR(shot.end.z, -4.95f, 1e-3);
    EXPECT_FALSE(shot.target);
    EXPECT_EQ(target.last_amount, 0);
}

TEST_F(CombatTest, AHeavyBulletWoundsASecondBodyWithoutKilling) {
    Victim &first = victim({0, 0, -5}, 1), &second = victim({0, 0, -6}, 1);
    block({4, 4, 0.2f}, {0, 2, -8});
    // The second body takes half, 50, which is more than it has, and still keeps 1 health: what
    // has passed through somebody can't kill.
    second.health = 20;
    ShotResult shot = shoot("awm", {0, 1.63f, 0}, {0, 1.63f, -5});
    EXPECT_TRUE(shot.result.killed && shot.result.headshot);
    EXPECT_EQ(first.last_amount, 100);
    EXPECT_EQ(second.last_amount, 50);
    EXPECT_TRUE(shot.pierced.headshot);
    EXPECT_FALSE(shot.pierced.killed);
    EXPECT_EQ(second.health, 1);

    first.team = 0;  // an ally in front is spared, not a shield
    second.last_amount = 0;
    shot = shoot("awm", {0, 1.2f, 0}, {0, 1.2f, -5});
    EXPECT_TRUE(shot.target);
    EXPECT_FALSE(shot.result);
    EXPECT_TRUE(shot.pierced);
    EXPECT_EQ(second.last_amount, 50);

    second.last_amount = 0;
    // A lighter bullet ends in the first body, even an ally's.
    shot = shoot("ak47", {0, 1.2f, 0}, {0, 1.2f, -5});
    EXPECT_FALSE(shot.pierced);
    EXPECT_EQ(second.last_amount, 0);
}

TEST_F(CombatTest, NobodysOwnBloodFliesBeforeTheEyes) {
    Camera& eyes = game.root().add<Camera>();
    eyes.make_current();
    eyes.set_position({0, 1.62f, 0.1f});
    shooter.make_local();
    const Fighter& other = victim({0, 0, -1}, 1);
    // The local shooter comes first because the whole tree is searched for emitters, and those of
    // the other's blood would still be there. as_const gives both pointers one type.
    for (const Fighter* struck : {&std::as_const(shooter), &other}) {
        HitEffects::spawn_blood(&game.root(), {0, 1.1f, -0.7f}, kAhead, 1, struck);
        EXPECT_EQ(game.root().find_all<Emitter>().empty(), struck == &shooter);
        game.run(0.1);
    }
}

TEST_F(CombatTest, BulletsFallOnlyWhereTheModeSaysSo) {
    Mode island;
    island.bullet_drop = true;
    const Vec3 muzzle{0, 100, 0};
    // Two points are a straight line: the mode exists but isn't current yet, so nothing falls.
    EXPECT_EQ(Combat::bullet_path(muzzle, kAhead, bullet("ak47")).size(), 2u);
    island.make_current();
    auto path = Combat::bullet_path(muzzle, kAhead, bullet("ak47"));  // 400 m at 360 m/s
    ASSERT_EQ(path.size(), 8u);
    // 400 m at 360 m/s take 1.11 s, and half of 9.8 * 1.11² is about 6.05 m.
    EXPECT_NEAR(path.back().y, 100 - 6.05f, 0.01f);
    EXPECT_EQ(path.back().z, -400);
    EXPECT_NEAR(Combat::drop_at(bullet("awm"), 600), 4.18f, 0.01f);
    EXPECT_EQ(Combat::bullet_path(muzzle, kAhead, bullet("shotgun")).size(), 2u);  // 45 m

    StaticBody& wall = block({20, 20, 1}, {0, 94, -380});  // reached only by what falls
    ShotResult shot = shoot("ak47", muzzle, muzzle + kAhead);
    EXPECT_TRUE(shot.hit);
    // The wall's near face is 379.5 m away, and the bullet must arrive as low as drop_at says for
    // that distance.
    EXPECT_NEAR(shot.end.y, 100 - Combat::drop_at(bullet("ak47"), 379.5f), 0.1f);
    wall.free_now();
}

TEST_F(CombatTest, AnybodysShotIsToldOnceWithItsFirstBullets) {
    block({20, 20, 1}, {0, 0, -10.5f});
    std::vector<size_t> told;
    Events::current().shot.connect(world, [&](const Shot& it) { told.push_back(it.ends.size()); });
    const auto shots = Combat::fire({shooter, {0, 1.2f, 0}, {8, kAhead}, {}}, bullet("shotgun"));
    ASSERT_EQ(shots.size(), 8u);
    for (const ShotResult& it : shots) EXPECT_NEAR(it.end.z, -10, 0.01f);
    // The eight pellets give eight results but a single event, which carries only three of the end
    // points.
    EXPECT_EQ(told, std::vector<size_t>{3});
}

TEST_F(CombatTest, TheKnifeFindsBodiesBesideTheLineAndTheirBacks) {
    const Damage knife = bullet("faca");
    Victim& target = victim({0, 0, -1.2f}, 1);
    auto stab = [&] {
        // Ample health, so that no stab kills and the same figure serves for all of them.
        target.health = 1000;
        return Combat::melee(shooter, {0, 1.5f, 0}, kAhead, 2.1f, 50, 100, knife);
    };
    struct Case {
        float yaw;
        bool behind;
    };
    // The blow counts as one from behind while the two look less than some angle between 1.0 and
    // 1.2 radians apart, and then deals 100 instead of 50.
    for (Case c :
         {Case{0, true}, Case{1.0f, true}, Case{1.2f, false}, Case{kPi / 2, false}, Case{kPi, false}}) {
        target.set_yaw(c.yaw);  // at 0 it looks the same way as the attacker
        MeleeResult stroke = stab();
        EXPECT_TRUE(stroke.target);
        EXPECT_EQ(stroke.backstab, c.behind) << c.yaw;
        EXPECT_EQ(target.last_amount, c.behind ? 100 : 50);
    }
    // A post straight ahead doesn't save who stands beside it.
    target.set_position({0.45f, 0, -1.6f});
    // The post stands on the line itself, nearer than the target, which is 0.45 m to the side and
    // still within reach.
    StaticBody& post = block({0.1f, 4, 0.1f}, {0, 2, -1});
    EXPECT_TRUE(stab().target);
    post.free_now();

    target.team = 0;
    target.last_amount = 0;
    MeleeResult stroke = stab();
    // An ally stops the knife, so the stroke counts as a hit, but is neither named as target nor
    // hurt.
    EXPECT_TRUE(stroke.hit);
    EXPECT_FALSE(stroke.target);
    EXPECT_EQ(target.last_amount, 0);
}

}  // namespace
}  // namespace game
