/*
 * Checks what happens to a player who is hurt: going down, dying, returning, regaining health and
 * using remedies. Tests set health, armour and items directly, strike through hit() or press keys,
 * and then let time pass. Most durations are checked from both sides, with one look shortly before
 * the expected moment and one shortly after. Tests that depend on rules of play make their own
 * Mode current first, and some override it to observe kills or to bound the map.
 */
#include "tests/game/player/player_test.h"

namespace game {
namespace {

struct PlayerDamageTest : PlayerTest {
    // Gives hits an attacker, so that a kill can be credited to someone. The initializer runs
    // after the base class is built, so `world` already exists.
    Placed& enemy = world.add<Placed>();
    // Strikes 1.2 m above wherever the feet are now, so it also works after the player has moved.
    DamageResult hit(float amount, const Damage& damage = {}) {
        return player->take_damage(amount, feet() + Vec3(0, 1.2f, 0), &enemy, damage);
    }
    void give(std::string_view item, int count = 1) { player->weapon->inv.add(item, count); }
    int has(std::string_view item) { return player->weapon->inv.count(item); }
};

TEST_F(PlayerDamageTest, ASyringeSavesThePlayerOnce) {
    place();
    give("seringa");
    player->health = 20;
    // 25 is more than the 20 health left and would kill. The syringe is used up at once, and the
    // player stays alive at 1 health.
    DamageResult result = hit(25);
    EXPECT_TRUE(result.downed && !result.killed);
    EXPECT_EQ(player->health, 1);
    EXPECT_EQ(has("seringa"), 0);
    EXPECT_EQ(player->get_state_name(), "Deitado");
    EXPECT_FALSE(hit(25));  // too soon
    hold("move_forward");
    seconds(0.5f);
    EXPECT_NEAR(speed(), 0.9f, 0.01f);
    tap("fire");
    // Getting up takes 6 s from the key press: at 5.9 s the player is still down, at 6.1 s up with
    // 30 health. The last hit then kills, since no second syringe is there.
    seconds(5.9f);
    EXPECT_TRUE(player->downed);
    seconds(0.2f);
    EXPECT_FALSE(player->downed || player->is_prone);
    EXPECT_EQ(player->health, 30);
    EXPECT_TRUE(hit(60).killed);
}

TEST_F(PlayerDamageTest, WithoutTheSyringeItEndsWithWhoeverDownedThePlayer) {
    struct Watching : Mode {
        Object* killer = nullptr;
        int kills = 0;
        void on_kill(Object* by, Fighter&, bool, std::string_view) override { killer = by, ++kills; }
    } mode;
    mode.make_current();
    place();
    give("seringa");
    hit(200);
    // Nobody helps, so the player dies 20 s after going down. No hit happens at that moment, yet
    // the kill must go to the enemy who struck 20 s earlier.
    seconds(19.9f);
    EXPECT_TRUE(player->alive);
    seconds(0.2f);
    EXPECT_FALSE(player->alive);
    EXPECT_EQ(mode.killer, &enemy);

    for (bool storm : {false, true}) {  // any hurt kills who is down, and the storm puts nobody down
        again();
        give("seringa");
        // The wait outlasts the short time after going down in which hits are refused. Without it,
        // the hit of 1 below would have no effect.
        if (!storm) hit(200), seconds(0.4f);
        Damage damage;
        damage.storm = storm;
        EXPECT_TRUE(hit(storm ? 200.0f : 1.0f, damage).killed);
    }
    // One death by waiting and one from each round. Going down must not be reported as a kill, or
    // the count would be higher.
    EXPECT_EQ(mode.kills, 3);
}

TEST_F(PlayerDamageTest, AfterDeathOnTheRangeThePlayerBeginsAgain) {
    place({3, 0.01f, 0});
    hold("move_forward"), hold("sprint");
    seconds(1);
    // Death comes in mid-air and at a run, so that any leftover motion would show in the exact
    // comparison of positions below.
    tap("jump");
    steps(10);
    player->armor = 50;
    hit(999);
    EXPECT_EQ(player->get_state_name(), "Abatido");
    const Vec3 fell = feet();
    seconds(1.4f);
    EXPECT_EQ(feet(), fell);  // nobody falls on through the world
    EXPECT_LT(player->camera->world_position().y - fell.y, 0.4f);
    EXPECT_GT(std::abs(player->camera->rotation().z), 0.4f);
    // The keys are released before the return, or the player would at once run away from the
    // starting point that is checked.
    let_go("move_forward"), let_go("sprint");
    seconds(0.3f);
    EXPECT_TRUE(player->alive);
    EXPECT_EQ(player->health, 100);
    EXPECT_NEAR(flat_distance(feet(), {3, 0, 0}), 0, 1e-3f);
    EXPECT_NEAR(player->camera->rotation().z, 0, 1e-3f);
    EXPECT_TRUE(player->taken.empty());
}

TEST_F(PlayerDamageTest, AReturnBeforeTheFallIsOverStandsUpright) {
    place();
    hit(999);
    seconds(0.2f);
    player->respawn_at({5, 0.01f, 0});
    // Dying without respawn_at() brings the player back to the start after about 1.5 s. These 2 s
    // reach past that moment, so an old return still pending would put x at 0 instead of 5.
    seconds(2);  // neither the fall nor the old return goes on
    EXPECT_NEAR(player->camera->rotation().z, 0, 1e-3f);
    EXPECT_NEAR(player->camera->world_position().y, 1.62f, 0.02f);
    EXPECT_NEAR(feet().x, 5, 1e-3f);
    EXPECT_TRUE(player->collides());
}

TEST_F(PlayerDamageTest, HealthReturnsAfterAQuietWhile) {
    Mode mode;
    mode.make_current();
    place();
    struct Case {
        bool regen;
        float delay, back_after;
    };
    // Health starts to return 4 s after the last damage, or 6 s with 2 s of extra delay.
    // `back_after` 0 stands for never and is watched for 10 s.
    for (Case it : {Case{true, 0, 4}, {true, 2, 6}, {false, 0, 0}}) {
        SCOPED_TRACE(it.back_after);
        mode.health_regen = it.regen, mode.regen_extra_delay = it.delay;
        player->health = 60;
        // Health was lowered directly and not by a hit, so the quiet time has to be restarted by
        // hand.
        player->since_damage = 0;
        seconds(it.back_after ? it.back_after - 0.1f : 10);
        EXPECT_EQ(player->health, 60);
        if (!it.regen) continue;
        // Ends 1.1 s after the return of health has begun, by which time all 40 missing points
        // must be back.
        seconds(1.2f);
        EXPECT_EQ(player->health, 100);
    }
}

TEST_F(PlayerDamageTest, TheProtectionOfAReturnEndsWithTheFirstAttack) {
    place();
    for (int held : {0, Weapon::KNIFE, Weapon::NADES}) {
        SCOPED_TRACE(held);
        player->weapon->switch_to(held);
        seconds(1);
        player->give_spawn_shield();
        seconds(1);
        // The refused hit shows that the protection still holds just before the attack.
        EXPECT_FALSE(hit(1));
        tap("fire");
        seconds(0.5f);
        EXPECT_EQ(player->shield_left(), 0);
        EXPECT_TRUE(hit(1));
    }
}

TEST_F(PlayerDamageTest, WhoFallsOutOfTheWorldComesBack) {
    struct Island : Mode {
        std::optional<Vec3> clamp_to_map(Vec3 point, float margin) const override {
            // The expected x of 92 comes from a margin of 8: 120 is clamped to 100 - 8. The height
            // passes through unchanged, so the ground must be found by the caller.
            return Vec3{std::clamp(point.x, -100 + margin, 100 - margin), point.y, point.z};
        }
    } island;
    place();
    player->set_position({120, -31, 0});
    // No mode is current yet, so the player returns to the starting point. With the island
    // current, the nearest point inside the map is taken instead.
    steps(2);
    EXPECT_NEAR(flat_distance(feet(), Vec3(0)), 0, 1e-3f);  // the range: where the player began
    island.make_current();
    player->set_position({120, -31, 0});
    seconds(1);
    EXPECT_NEAR(feet().x, 92, 0.01f);
    EXPECT_NEAR(feet().y, 0, 0.02f);
    EXPECT_EQ(player->health, 100);
}

// --- healing -----------------------------------------------------------------------------------------------

TEST_F(PlayerDamageTest, RemediesTakeTheirTimeAndWorkAtItsEnd) {
    // `seconds` 0 marks a remedy that is refused because it would change nothing. A bandage turns
    // 20 health into 50 but stops at 100 when it starts from 85; plates stop at 150 armour.
    struct Case {
        const char *item, *key;
        float seconds, health, armor, health_after, armor_after;
    };
    const Case cases[] = {
        {"bandage", "heal", 2.5f, 85, 0, 100, 0},   {"bandage", "heal", 2.5f, 20, 0, 50, 0},
        {"plate", "plate", 1.2f, 50, 120, 50, 150}, {"medkit", "medkit", 5, 1, 0, 100, 0},
        {"bandage", "heal", 0, 100, 0, 100, 0},     {"plate", "plate", 0, 50, 150, 50, 150},
    };
    Mode mode;
    // The medkit takes 5 s, long enough for health to start returning by itself and blur the
    // result.
    mode.health_regen = false;
    mode.make_current();
    place();
    for (const Case& it : cases) {
        SCOPED_TRACE(std::string(it.item) + " " + std::to_string(it.health));
        again();
        give(it.item, 2);
        player->health = it.health, player->armor = it.armor;
        tap(it.key);
        steps(1);
        EXPECT_EQ(player->is_healing(), it.seconds > 0);
        seconds(it.seconds - 0.1f);
        // Just before the end nothing has been spent or healed yet. Item and effect both change
        // when the time is up.
        EXPECT_EQ(has(it.item), 2);
        EXPECT_EQ(player->health, it.health);
        seconds(0.2f);
        EXPECT_EQ(has(it.item), it.seconds > 0 ? 1 : 2);
        EXPECT_EQ(player->health, it.health_after);
        EXPECT_EQ(player->armor, it.armor_after);
    }
}

TEST_F(PlayerDamageTest, WhateverTakesTheHandsBreaksItOff) {
    place();
    // Pressing the remedy's own key again cancels it too. Sprinting needs a direction, hence two
    // keys in the last case.
    for (std::vector<const char*> keys :
         {std::vector{"fire"}, {"ads"}, {"heal"}, {"sprint", "move_forward"}}) {
        SCOPED_TRACE(keys[0]);
        again();
        give("bandage");
        player->health = 50, player->since_damage = 0;
        tap("heal");
        steps(30);
        ASSERT_TRUE(player->is_healing());
        for (const char* key : keys) hold(key);
        steps(3);
        EXPECT_FALSE(player->is_healing());
        // The bandage is spent at the end, so breaking off costs nothing.
        EXPECT_EQ(has("bandage"), 1);
    }
}

TEST_F(PlayerDamageTest, ARemedyOnTheRunEndsTheRun) {
    place();
    give("bandage", 2);
    // Low enough that one bandage, which brings 50, still leaves a use for the second.
    player->health = 20, player->since_damage = 0;
    hold("move_forward"), hold("sprint");
    seconds(0.5f);
    ASSERT_TRUE(player->is_sprinting);
    tap("heal");
    seconds(PlayerRules::BANDAGE_TIME - 0.1f);
    EXPECT_TRUE(player->is_healing());
    seconds(0.3f);
    EXPECT_EQ(has("bandage"), 1);
    EXPECT_TRUE(player->is_sprinting);  // the key has been down all the time

    tap("heal");
    steps(5);
    EXPECT_TRUE(player->is_healing());
    // A sprint key that stays down doesn't disturb the healing, as shown above; a new press does.
    // The two steps in between let the release be noticed.
    let_go("sprint"), steps(2), hold("sprint");
    steps(3);
    EXPECT_FALSE(player->is_healing());
    EXPECT_EQ(has("bandage"), 1);
}

}  // namespace
}  // namespace game
