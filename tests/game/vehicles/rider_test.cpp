// Who rides in the open: on a jet-ski bots see the rider, and shots from all sides strike; on a car, mates stand.
#include "game/bots/bot.h"
#include "game/core/tables/weapon_data.h"
#include "game/shared/water.h"
#include "game/vehicles/vehicle.h"
#include "game/weapons/combat.h"
#include "tests/game/player/player_test.h"

namespace game {
namespace {

// The ski is spawned before the rider is placed, as members are initialised in order. The
// constructor then seats the rider and lets half a second pass, so each test begins with somebody
// riding.
struct RiderTest : PlayerTest {
    Mode mode;
    Vehicle& ski = Vehicle::spawn(world, "jetski", {0, 0, 0}, 0.3f);
    Player& rider = place({5, 0, 0});
    RiderTest() {
        mode.make_current();
        mode.combatants.emplace_back(&rider);
        EXPECT_TRUE(rider.enter_vehicle(ski));
        seconds(0.5f);
    }
    // Team, weapon and place are set before the bot joins the world, so it never exists there half
    // equipped. It is listed as a combatant afterwards, through the reference that add returns.
    Bot& enemy(Vec3 at) {
        auto made = make<Bot>();
        made->team = 1;
        made->weapon_id = "ak47";
        made->set_position(at);
        Bot& it = world.add(std::move(made));
        mode.combatants.emplace_back(&it);
        return it;
    }
};

TEST_F(RiderTest, IsHitFromAllSides) {
    constexpr int kSides = 24;
    Bot& shooter = enemy({30, 0, 0});
    const Damage bullet = damage_of(WeaponData::get_def("ak47"));
    const Vec3 seat = ski.seat_transform().origin;
    const struct {
        float height;  // [m] above the seat
        Zone zone;
    } parts[] = {{0.1f, Zone::peito}, {0.4f, Zone::peito}, {0.75f, Zone::cabeca}};
    for (const auto& part : parts)
        for (int side = 0; side < kSides; ++side) {
            const Vec3 way = from_yaw_forward(2 * kPi / kSides * float(side));
            // Starting 9 m back along its own direction, the line passes through the same point
            // above the seat from each of the 24 sides, 15 degrees apart.
            const Vec3 from = seat + Vec3(0, part.height, 0) - way * 9.0f;
            // Both are healed before each shot, or the damage of 72 bullets would add up and end
            // the rider or the ski midway.
            rider.health = 100, ski.health = ski.max_health;
            EXPECT_EQ(Combat::fire_bullet(shooter, from, way, bullet).result.zone, part.zone) << side;
            EXPECT_LT(rider.health, 100) << side;
        }
    rider.health = 100;
    // The stroke starts 1.5 m behind the seat with a reach of 2 m. Front and back damage are both
    // 50, so it doesn't matter which way the rider faces.
    Combat::melee(shooter, seat + Vec3(0, 0.4f, 1.5f), {0, 0, -1}, 2, 50, 50,
                  damage_of(WeaponData::get_def("faca")));
    EXPECT_LT(rider.health, 100) << "by a knife";
    rider.exit_vehicle(false);
    seconds(0.1f);
    const ShotResult through = Combat::fire_bullet(shooter, seat + Vec3(0, 0.4f, 9), {0, 0, -1}, bullet);
    EXPECT_FALSE(through.hit) << "an empty seat stops nothing";
}

// A jeep is open above its doors.
TEST_F(RiderTest, IsHitInACarFromAllSidesAndSoIsWhoeverStandsBehindIt) {
    constexpr int kSides = 24;
    Bot &shooter = enemy({30, 0, 0}), &behind = enemy({0, 0, 0});
    // enemy() puts everybody in team 1, the shooter's own, and allies are spared by bullets. He
    // has to be on the rider's side to be hurt.
    behind.team = rider.team;
    mode.freeze_bots = true;
    const Damage bullet = damage_of(WeaponData::get_def("ak47"));
    Vehicle& car = Vehicle::spawn(world, "carro", {40, 0, 0}, 0.3f);
    // The fixture has seated the rider on the ski, which must be left before the car can be
    // boarded.
    rider.exit_vehicle(false);
    ASSERT_TRUE(rider.enter_vehicle(car));
    seconds(0.5f);
    for (const bool driven : {true, false}) {
        // In the second round the rider is sent 300 m away, so that the empty car alone stands
        // between the shooter and the one behind it.
        if (!driven) rider.exit_vehicle(false), rider.teleport_to({0, 0, 300}), seconds(0.5f);
        for (int side = 0; side < kSides; ++side) {
            const Vec3 way = from_yaw_forward(2 * kPi / kSides * float(side));
            // Read anew for each side, because the car may have shifted since the last shot.
            const Vec3 head = car.seat_transform().origin + Vec3(0, 0.7f, 0);
            rider.health = behind.health = 100, car.health = car.max_health;
            // He stands 6 m beyond the driver's head on the line of the shot; the short wait lets
            // the teleport take effect before the bullet flies.
            behind.teleport_to(flat(head + way * 6.0f));
            seconds(0.05f);
            const ShotResult shot = Combat::fire_bullet(shooter, head - way * 9.0f, way, bullet);
            // Exactly one of the two is hurt: the driver shields whoever is behind, and without a
            // driver the same line runs on through the open car.
            EXPECT_EQ(rider.health < 100, driven) << side;
            EXPECT_EQ(behind.health < 100, !driven) << side;
            EXPECT_TRUE(shot.target) << side;
        }
    }
    behind.health = 100;
    const Vec3 door = car.world()({0, car.fit.box_y, car.fit.seat.z});
    EXPECT_TRUE(Combat::fire_bullet(shooter, door + Vec3(9, 0, 0), {-1, 0, 0}, bullet).result.vehicle);
    EXPECT_EQ(behind.health, 100) << "through both doors";
}

TEST_F(RiderTest, IsSeenAndShotAtByBots) {
    // The bot isn't told about the rider: within four seconds it has to notice, aim and hit by
    // itself.
    enemy({0, 0, 11});
    seconds(4);
    EXPECT_LT(rider.health, 100);
}

// The syringe saves nobody who would sink to the bottom and lie there.
TEST_F(PlayerTest, WhoIsShotOnAJetSkiDiesInDeepWaterAndLiesWoundedOnTheBeach) {
    Mode mode;
    mode.make_current();
    for (const bool deep : {true, false}) {
        Water::get() = {deep ? 8 : 0.3f, [](Vec3) { return true; }};
        Player& me = place({0, Water::get().water_y, 3});
        // The player carries the syringe in the inventory and the bot has a flag for it. Both
        // could be saved, so the depth of the water alone decides between death and a wound.
        me.weapon->inv.add("seringa", 1);
        Bot& bot = world.add<Bot>();
        bot.has_syringe = true;
        // The list's type is spelled out because Player* and Bot* differ, and the loop could not
        // deduce a common one.
        for (Fighter* rider : std::initializer_list<Fighter*>{&me, &bot}) {
            // A ski floats with its origin about 0.3 m under the surface, so it starts at rest.
            Vehicle& ski = Vehicle::spawn(world, "jetski", {0, Water::get().water_y - 0.3f, 0}, 0);
            ASSERT_TRUE(rider->enter_vehicle(ski));
            seconds(0.5f);
            const DamageResult hit =
                rider->take_damage(500, rider->world_position() + Vec3(0, 1.2f, 0), nullptr, {});
            EXPECT_EQ(hit.killed, deep);
            EXPECT_EQ(rider->downed, !deep);
            EXPECT_FALSE(rider->vehicle);
            ski.free();
        }
        // Both leave the world, and one step passes, before the next depth sets up its own pair.
        me.free(), bot.free();
        steps(1);
    }
}

// There is one seat, so the others stand on the bonnet, on the roof or behind it.
TEST_F(PlayerTest, MatesRideOnACarThatRunsOthersOver) {
    Mode mode;
    mode.make_current();
    Vehicle& car = Vehicle::spawn(world, "carro", {0, 0, 0}, 0);
    BotSoldier &driver = world.add<BotSoldier>(), &victim = world.add<BotSoldier>();
    // set_driver is called directly, without boarding, so the driver's body stays at the origin
    // where the car stands. Without collision it can't block the car.
    driver.set_collides(false);
    victim.set_position({0, 0, -14});
    car.set_driver(&driver);
    // Spots are in the car's own space, where -z is forward: the bonnet, the roof and the back.
    for (const Vec3 spot : {Vec3(0, 1.2f, -1.9f), Vec3(0, 1.9f, 0), Vec3(0, 1.2f, 2.2f)}) {
        Player& mate = place(car.world()(spot));
        // The list is replaced for each mate, so no pointer to the one freed in the last round
        // stays in it.
        mode.combatants = {&mate, &victim};
        steps(30);
        // The feet are measured in the car's space, so moved() tells how far the mate slid on the
        // car, however far the car itself has driven.
        const Vec3 stood = car.world().inverse()(feet());
        const auto moved = [&] { return glm::distance(car.world().inverse()(feet()), stood); };
        for (const Vec2 controls : {Vec2(1, 0), Vec2(-1, 0), Vec2(1, 0.6f), Vec2(1, -0.6f)}) {
            car.throttle = controls.x, car.steer = controls.y;
            seconds(2.5f);
        }
        EXPECT_TRUE(mate.alive);
        EXPECT_LT(moved(), 0.8f) << spot.z;
        car.steer = 0;
        seconds(1);
        // The jump only proves something at speed: at 12 m/s, a mate who lost the car's motion
        // would be left some 9 m behind after 0.8 s.
        EXPECT_GT(car.speed(), 12);
        tap("jump");
        seconds(0.3f);
        EXPECT_FALSE(mate.is_on_floor());
        seconds(0.5f);
        EXPECT_LT(moved(), spot.z > 0 ? 2.5f : 0.8f) << spot.z;  // from the boot onto the roof
        mate.free();
        // Pose, speed and throttle all go back, as the next mate is placed relative to the car and
        // would otherwise start on a moving one.
        car.set_world({Mat3(1), Vec3(0)});
        car.set_velocity(Vec3(0));
        car.throttle = 0;
    }
    EXPECT_FALSE(victim.alive);
}

}  // namespace
}  // namespace game
