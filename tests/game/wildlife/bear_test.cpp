// The bear sleeps, hunts, gives up and dies.
#include "game/wildlife/bear.h"

#include "game/bots/bot.h"
#include "game/core/tables/weapon_data.h"
#include "game/shared/water.h"
#include "game/vehicles/vehicle.h"
#include "game/weapons/combat.h"
#include "tests/game/wildlife/yard.h"

namespace game {
namespace {

// The bear is made after the base class has laid the ground, and its lair is the origin. far()
// measures in the plane, without height.
struct BearTest : YardTest {
    Bear& bear = Bear::spawn(yard, {0, 0, 0});
    float far() const { return flat_distance(bear.world_position(), bear.lair); }
};

TEST_F(BearTest, WakesForWhoeverComesNearOnFoot) {
    BotSoldier& ana = somebody({15, 0, 0});
    seconds(1);
    // 15 m is too far to wake it and 13 m, further down, is near enough, so the limit lies between
    // the two.
    EXPECT_FALSE(bear.awake);
    EXPECT_NEAR(bear.world_position().y, 0, 0.02f);
    // Five metres off would be near enough on foot; being under the parachute is what keeps the
    // bear asleep.
    ana.set_position({5, 3, 0});
    ana.sky_state = SkyState::CHUTE;
    seconds(0.5f);
    EXPECT_FALSE(bear.awake) << "nobody hunts what is in the air";
    ana.sky_state = SkyState::NONE;
    ana.set_position({13, 0, 0});
    seconds(0.1f);
    EXPECT_TRUE(bear.awake);
}

TEST_F(BearTest, StrikesWhomItReachesEverySecond) {
    BotSoldier& ana = somebody({13, 0, 0});
    // Enough health to outlast the blows that are counted here.
    ana.health = ana.max_health = 500;
    seconds(2);
    // It has covered some 11 m and stops within reach of her, not on top of her.
    EXPECT_NEAR(flat_distance(bear.world_position(), ana.world_position()), 1.92f, 0.15f);
    const float before = ana.health;
    seconds(3.3f);
    EXPECT_EQ(before - ana.health, 3 * Bear::SWIPE_DMG);
    ana.health = 1;
    // Longer than the pause between two blows, so one is sure to fall.
    seconds(1.2f);
    EXPECT_FALSE(ana.alive);
    // With its prey dead it walks back and sleeps within 2 m of the lair.
    seconds(15);
    EXPECT_FALSE(bear.awake);
    EXPECT_LT(far(), 2);
}

TEST_F(BearTest, CannotReachWhoStandsOnARock) {
    // block() takes the foot of the box, so its top is at 5 m, where she stands. In the plane she
    // is just 6 m away, which keeps the bear awake.
    block({3, 5, 3}, {6, 0, 0});
    const BotSoldier& ana = somebody({6, 5, 0});
    seconds(6);
    EXPECT_TRUE(bear.awake);
    EXPECT_EQ(ana.health, 100);
}

TEST_F(BearTest, StrikesNobodyThroughAWallNorFollowsIntoTheSea) {
    // The near face of the wall is at x = 3.8. Striking from 1.92 m would put the bear at 5.2 -
    // 1.92 = 3.28, so distance alone would allow it and the wall has to prevent it.
    block({0.4f, 3, 8}, {4, 0, 0});
    BotSoldier& ana = somebody({5.2f, 0, 0});
    seconds(6);
    EXPECT_TRUE(bear.awake);
    EXPECT_EQ(ana.health, 100);

    Water::get().water_y = 1.5f;  // behind z = 12
    Water::get().water_test = [](Vec3 p) { return p.z > 12; };
    ana.set_position({0, 0, 14});
    seconds(1);
    // She moves out by 0.1 m every 0.1 s, and the bear must stay on dry ground at each of these
    // places, not just at the end.
    for (float z = 12; z < 30; z += 0.1f) {
        ana.set_position({0, 0, z});
        seconds(0.1f);
        ASSERT_LT(bear.world_position().z, 12);
    }
}

TEST_F(BearTest, IsHurtByACarAndPushesNone) {
    Vehicle& car = Vehicle::spawn(yard, "carro", {0, 0, 25}, 0);
    BotSoldier& driver = somebody({0, 0, 25});
    // Otherwise his own body would collide with the car he sits in.
    driver.set_collides(false);
    driver.vehicle = &car;
    car.set_driver(&driver);
    seconds(0.5f);
    // The speed rises over three single steps, so that no step sees a jump from 0 to 15 m/s.
    for (float speed : {5.0f, 10.0f, 15.0f}) car.set_velocity({0, 0, -speed}), seconds(0.02f);
    car.throttle = 1;
    seconds(2.5f);
    EXPECT_LT(bear.health, Bear::MAX_HEALTH);
    EXPECT_EQ(car.health, car.max_health) << "it is no wall";
    EXPECT_TRUE(bear.alive);

    car.throttle = 0;
    // Second part: the bear hunts the driver of a standing car 12 m away, and may not shift the
    // car while it does.
    bear.teleport_to({0, 0, 0});
    car.set_world({Mat3(1), {0, 0, 12}});
    car.set_velocity(Vec3(0));
    driver.set_position({0, 0, 12});
    seconds(5);
    EXPECT_TRUE(bear.awake);
    EXPECT_LT(flat_distance(car.world_position(), {0, 0, 12}), 0.5f);
}

TEST_F(BearTest, BotsDefendThemselves) {
    auto made = make<Bot>();
    made->set_weapon("m4a1");
    made->set_position({8, 0, 0});
    Bot& bot = yard.add(std::move(made));
    bot.health = bot.max_health = 1000;
    // somebody() does this for soldiers; a bot made by hand has to be entered among the combatants
    // here.
    yard.combatants.emplace_back(&bot);
    // Up to 20 s of fighting, cut short when the bear dies.
    for (int i = 0; i < 40 && bear.alive; ++i) seconds(0.5f);
    EXPECT_FALSE(bear.alive) << "it has " << bear.health << " left, the bot " << bot.health;
    EXPECT_EQ(yard.news, std::vector<std::string>{bot.display_name + " abateu o URSO da caverna!"});
}

TEST_F(BearTest, FollowsSoFarFromItsLairAndNoFarther) {
    BotSoldier& ana = somebody({10, 0, 0});
    // She walks away at 6 m/s, slowly enough to be followed, for about 12 s.
    for (float x = 10; x < 80; x += 6 * kStep) {
        ana.set_position({x, 0, 0});
        game.run(kStep);
    }
    EXPECT_GT(far(), 30);
    ana.set_position({120, 0, 0});
    seconds(1);
    // Giving up the hunt doesn't put it to sleep; it stays awake until it is back at the lair.
    EXPECT_TRUE(bear.awake) << "on its way home";
    seconds(60);
    EXPECT_FALSE(bear.awake);
    EXPECT_LT(far(), 2);
}

TEST_F(BearTest, FallsToWhoeverShootsLongEnoughAndThatIsTold) {
    BotSoldier& ana = somebody({0, 0, -40});
    int died = 0;
    bear.died.connect(yard, [&](Bear&) { ++died; });
    seconds(0.1f);
    const Damage rifle = damage_of(WeaponData::get_def("ak47"));
    int shots = 0;
    // Ends after 99 shots at the latest, so a bear that can't be killed fails the test instead of
    // hanging it.
    while (bear.alive && ++shots < 100) {
        const Vec3 from(0, 1.6f, -40);
        const ShotResult shot =
            Combat::fire_bullet(ana, from, normalise(*bear.get_aim_point() - from), rifle);
        EXPECT_TRUE(shot.result.hurt);
        EXPECT_EQ(shot.result.killed, !bear.alive);
        // Time passes after the first shot alone: it shows that a hit from 40 m wakes the bear.
        // The other shots follow without a step between them.
        if (shots == 1) {
            seconds(1);
            EXPECT_GT(far(), 4) << "it comes for the player";
        }
    }
    EXPECT_GT(shots, 10);
    EXPECT_EQ(died, 1);
    EXPECT_EQ(yard.news, std::vector<std::string>{"Ana abateu o URSO da caverna!"});
    seconds(2);
    // A dead bear takes no damage, and died is not sent a second time.
    EXPECT_FALSE(bear.take_damage(100, {}, &ana, rifle));
    EXPECT_EQ(died, 1);
    // Soldiers are not in this group, so it is empty once the bear has left it.
    EXPECT_TRUE(game.group(Group::damageable).empty());
}

}  // namespace
}  // namespace game
