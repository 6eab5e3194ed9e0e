#include "game/core/tables/weapon_data.h"
#include "weapon_test.h"

namespace game {
namespace {

// A magazine with the trigger held down: every gun keeps its own rate, whatever part of a step that is.
TEST_F(WeaponTest, EveryAutomaticGunKeepsItsRate) {
    arm();
    for (const WeaponDef& def : WeaponData::DEFS) {
        if (!def.automatic) continue;
        gun->give_weapon(def.id);
        gun->fire_cooldown = 0;
        const int last = round_i(float(def.mag - 1) * 3600 / def.rpm);  // steps from the first shot
        hold("fire");
        steps(last - 1);
        EXPECT_GT(gun->ammo, 0) << def.id;
        steps(3);
        EXPECT_EQ(gun->ammo, 0) << def.id;
        EXPECT_EQ(gun->shots_fired, def.mag) << def.id;
        let_go("fire");
        steps(20);
        EXPECT_EQ(gun->shots_fired, 0) << def.id;
    }
    gun->give_weapon("ak47");
    hold("fire");
    steps(60 * 2 + 1);
    EXPECT_EQ(gun->ammo, 30 - 21);  // 600 a minute
}

TEST_F(WeaponTest, OneShotForEachPressWhereTheGunWantsIt) {
    arm("ak47");
    tap("fire_mode");
    steps(2);
    EXPECT_FALSE(gun->is_auto());
    hold("fire");
    seconds(1);
    EXPECT_EQ(gun->ammo, 29);
    let_go("fire");
    steps(2);
    for (int i = 0; i < 3; ++i) tap("fire"), steps(7);  // fast enough for one burst
    EXPECT_EQ(gun->ammo, 26);
    EXPECT_EQ(gun->shots_fired, 3);
    seconds(0.3f);
    EXPECT_EQ(gun->shots_fired, 0);
}

TEST_F(WeaponTest, TheHandsHaveToBeFree) {
    arm("ak47");
    hold("fire");
    auto fires = [&] {
        seconds(0.5f);
        const int before = gun->ammo;
        steps(12);
        return gun->ammo < before;
    };
    ASSERT_TRUE(fires());
    VehicleBody& car = world.add<VehicleBody>();
    car.set_frozen(true);
    struct Hindrance {
        const char* what;
        std::function<void(bool)> set;
    };
    for (const Hindrance& h : {
             Hindrance{"menu", [&](bool on) { holder->acts = !on; }},
             Hindrance{"down", [&](bool on) { holder->downed = on; }},
             Hindrance{"swims", [&](bool on) { holder->swimming = on; }},
             Hindrance{"heals", [&](bool on) { holder->heal_timer = on ? 9 : 0; }},
             Hindrance{"falls",
                       [&](bool on) { holder->sky_state = on ? SkyState::FREEFALL : SkyState::NONE; }},
             Hindrance{"drives", [&](bool on) { holder->vehicle = on ? &car : nullptr; }},
             Hindrance{"frozen", [&](bool on) { holder->move_frozen = on; }},
             Hindrance{"sprints", [&](bool on) { holder->is_sprinting = on; }},
             Hindrance{"climbs",
                       [&](bool on) { holder->state = on ? MoveState::MANTLING : MoveState::NORMAL; }},
         }) {
        gun->refill_ammo();
        h.set(true);
        EXPECT_FALSE(fires()) << h.what;
        h.set(false);
        EXPECT_TRUE(fires()) << h.what;
    }
    gun->refill_ammo();
    gun->fire_hold = true;  // a menu closed with the button down
    EXPECT_FALSE(fires());
    let_go("fire");
    steps(2);
    hold("fire");
    EXPECT_TRUE(fires());
}

TEST_F(WeaponTest, ItTakesAMomentToRaiseTheGunAfterASprint) {
    arm("ak47");
    for (bool tactical : {false, true}) {
        holder->is_sprinting = true;
        holder->is_tac_sprinting = tactical;
        hold("fire");
        steps(5);
        holder->is_sprinting = holder->is_tac_sprinting = false;
        const int before = gun->ammo;
        const int wait = tactical ? 18 : 9;  // steps
        steps(wait - 1);
        EXPECT_EQ(gun->ammo, before);
        steps(1);
        EXPECT_EQ(gun->ammo, before - 1);
    }
}

TEST_F(WeaponTest, AnEmptyGunReloadsOrClicks) {
    arm("ak47");
    gun->ammo = 0;
    hold("fire");
    steps(1);
    EXPECT_TRUE(gun->reloading);
    gun->_equip(0);
    gun->set_reserve(0);
    gun->ammo = 0;
    seconds(1);
    EXPECT_FALSE(gun->reloading);
    EXPECT_EQ(gun->shots_fired, 0);
}

TEST_F(WeaponTest, TheKickFollowsTheGunsPattern) {
    struct Case {
        const char* id;
        int shot;
        float up, side;
    };
    for (Case c : {Case{"ak47", 1, 0.8f, 0.3f}, Case{"ak47", 2, 0.9f, 0.5333f}, Case{"ak47", 6, 1.1f, 1.1f},
                   Case{"ak47", 12, 0.9f, -0.65f}, Case{"ak47", 35, 0.9f, 0}, Case{"rambo", 55, 0.65f, -0.8f},
                   Case{"awm", 7, 1, 0}}) {
        const WeaponDef& def = WeaponData::get_def(c.id);
        const Weapon::Kick kick = Weapon::recoil_step(def, c.shot);
        EXPECT_NEAR(kick.up / def.recoil, c.up, 1e-3) << c.id << c.shot;
        EXPECT_NEAR(kick.right / def.recoil_h, c.side, 1e-3) << c.id << c.shot;
    }
    // Up, and to the right where the pattern says right: a turn to the right is a negative yaw.
    arm("ak47");
    hold("fire");
    steps(1 + 6 * 7);
    EXPECT_EQ(holder->kicks, 8);
    EXPECT_GT(holder->recoil.x, 0.2f);
    EXPECT_LT(holder->recoil.y, -0.05f);
    const float standing = holder->recoil.x;
    let_go("fire");
    seconds(0.5f);
    holder->recoil = Vec2(0);
    holder->is_prone = true;
    hold("fire");
    steps(1 + 6 * 7);
    EXPECT_NEAR(holder->recoil.x / standing, 0.4f, 0.08f);
}

TEST_F(WeaponTest, SpreadFollowsAimStanceAndMotion) {
    arm("ak47");
    const float hip = gun->current_spread();
    EXPECT_FLOAT_EQ(hip, 0.035f);
    holder->is_crouching = true;
    EXPECT_NEAR(gun->current_spread(), hip * 0.79f, 1e-6);
    holder->is_crouching = false;
    hold("ads");
    seconds(0.25f);
    EXPECT_EQ(gun->ads, 1);
    EXPECT_FLOAT_EQ(gun->current_spread(), 0.002f);
    gun->shots_fired = 15;
    EXPECT_FLOAT_EQ(gun->current_spread(), 0.016f);
    gun->shots_fired = 3;
    EXPECT_FLOAT_EQ(gun->current_spread(), 0.002f);
}

// After a hitch the gun comes to rest as it does otherwise.
TEST_F(WeaponTest, AHitchDoesNotThrowTheGunAway) {
    arm("awm");
    tap("fire");
    game.turn(kStep);
    for (int i = 0; i < 30; ++i) {
        game.turn(8 * kStep);
        EXPECT_LT(std::abs(gun->kick.value), 0.2f);
    }
    EXPECT_NEAR(gun->kick.value, 0, 1e-3);
}

TEST_F(WeaponTest, TellsWhatItHit) {
    arm("ak47");
    Victim& target = victim({0, 0, -8}, 1);
    target.health = 20;
    std::vector<std::pair<bool, bool>> told;
    gun->hit_confirmed.connect(world, [&](bool killed, bool head) { told.emplace_back(killed, head); });
    hold("ads");
    seconds(0.3f);
    holder->head().look_at({0, 1.2f, -8});
    tap("fire");
    steps(7);
    tap("fire");
    steps(7);
    EXPECT_EQ(told, (std::vector<std::pair<bool, bool>>{{false, false}, {true, false}}));
    EXPECT_EQ(gun->streak, 1);
    EXPECT_LT(holder->time - holder->last_shot_time, 0.2f);
}

// A kill may put the next gun into the hand at once; the pellets that are still to come belong to the old
// one.
TEST_F(WeaponTest, AKillMayChangeTheGun) {
    arm("shotgun");
    Victim& target = victim({0, 0, -2}, 1);
    holder->head().look_at({0, 1.2f, -2});
    steps(1);
    target.health = 10;
    target.on_hit = [&] {
        if (!target.alive && gun->def.id == "shotgun") gun->give_weapon("awm");
    };
    tap("fire");
    steps(1);
    EXPECT_EQ(gun->def.id, "awm");
    EXPECT_EQ(gun->ammo, 5);
}

}  // namespace
}  // namespace game
