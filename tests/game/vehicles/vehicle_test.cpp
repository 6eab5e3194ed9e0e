// A car on a small piece of land: it settles, drives, brakes, hits walls and people, and comes back on its wheels.
#include "game/vehicles/vehicle.h"

#include <gtest/gtest.h>

#include "game/shared/bodies.h"
#include "game/shared/bot.h"
#include "game/shared/events.h"
#include "game/shared/mode.h"
#include "game/shared/network.h"
#include "game/shared/water.h"
#include "game/vehicles/vehicle_fire.h"

namespace game {
namespace {

// The root of each test's scene is also its mode, and makes itself current as it enters the game.
struct Yard : Placed, Mode {
    void enter() override { make_current(); }
};

// The order of the members matters: the game must exist before Use can take it, and both before
// the yard is added. The yard belongs to the game's tree, and the fixture only refers to it.
struct VehicleTest : testing::Test {
    Game game;
    Game::Use use{game};
    Yard& yard = game.root().add<Yard>();

    // The foot is the middle of the underside before turning. The pitch then turns the block about
    // its centre, so a slab 1 m thick with its foot at -0.5 turns about the height 0.
    StaticBody& block(Vec3 size, Vec3 foot, float pitch = 0) {
        StaticBody& body = yard.add<StaticBody>();
        body.add_shape(box_shape(size));
        body.set_position(foot + Vec3(0, size.y / 2, 0));
        body.set_rotation({pitch, 0, 0});
        return body;
    }
    // The slab is 1 m thick and starts at -1, which puts its top at exactly 0.
    void ground() { block({400, 1, 400}, {0, -1, 0}); }
    Vehicle& car(Vec3 at = {0, 0, 0}, float yaw = 0) { return Vehicle::spawn(yard, "carro", at, yaw); }
    BotSoldier& somebody(Vec3 at) {
        BotSoldier& it = yard.add<BotSoldier>();
        it.set_position(at);
        it.join(Group::damageable);
        yard.combatants.emplace_back(&it);
        return it;
    }
    // Time is rounded to whole turns, sixty to the second: 0.02 s is one turn and 1.05 s is 63.
    void seconds(float time) {
        for (int i = 0; i < round_i(time * 60); ++i) game.run(kStep);
    }
    // The y of the car's up axis is the cosine of its lean. Rounding can lift it just above 1,
    // where acos would give NaN, hence the min.
    static float tilt(const Vehicle& it) { return std::acos(std::min(it.world().basis[1].y, 1.0f)); }
};

// The driver does nothing by itself.
struct Dummy : BotSoldier {
    bool enter_vehicle(VehicleBody& it) override {
        // A refusal comes before anything is changed, so a driver who may not board keeps
        // collision and place.
        if (!it.may_board(*this)) return false;
        vehicle = &it;
        set_collides(false);
        it.set_driver(this);
        return true;
    }
    void exit_vehicle(bool) override {
        if (!vehicle) return;
        // The car is remembered before the driver's own pointer is cleared, since it is still
        // asked for the way out. With vehicle already null, a second call during set_driver would
        // return at once.
        const Ref<VehicleBody> it = vehicle;
        vehicle = nullptr;
        it->set_driver(nullptr);
        set_position(it->exit_point());
        set_collides(true);
    }
};

}  // namespace

TEST_F(VehicleTest, SettlesOnItsSpringsDrivesAndStops) {
    ground();
    Vehicle& it = car();
    // A spawned car sleeps until something wakes it; here that is the driver boarding.
    EXPECT_TRUE(it.frozen());
    Dummy& driver = yard.add<Dummy>();
    ASSERT_TRUE(driver.enter_vehicle(it));
    seconds(2);
    EXPECT_NEAR(it.world_position().y, 0, 0.03f);
    EXPECT_LT(it.speed(), 0.02f);

    it.throttle = 1;
    seconds(3);
    const float fast = it.forward_speed();
    EXPECT_GT(fast, 16);
    EXPECT_LT(std::abs(it.world_position().x), 0.3f) << "it drives straight";
    it.steer = 1;
    const float heading = it.rotation().y;
    seconds(0.6f);
    // Yaw falls when turning to the right, so steering by 1 must give a negative difference.
    EXPECT_LT(angle_difference(heading, it.rotation().y), -0.2f) << "to the right";
    EXPECT_LT(tilt(it), 0.25f);
    it.steer = 0, it.throttle = -1;
    // The loop gives up after 5 s, so a car that won't brake fails the check below instead of
    // hanging the test.
    float took = 0;
    while (it.forward_speed() > 0.5f && took < 5) seconds(0.1f), took += 0.1f;
    EXPECT_LT(took, 2.5f);

    driver.exit_vehicle(false);
    seconds(4);
    EXPECT_TRUE(it.frozen()) << "a parked one costs nothing";
}

TEST_F(VehicleTest, StandsStillOnASlope) {
    for (float degrees : {8.0f, 20.0f}) {
        const float pitch = radians(degrees), x = degrees * 10;
        // The slopes lie at x = 80 and x = 200 and are 30 m wide, so they never touch although
        // both stay in the world.
        block({30, 1, 100}, {x, -0.5f, 0}, pitch);
        for (float yaw : {0.0f, kPi / 2}) {
            // The slab's top at z = 0 is 0.5 / cos(pitch) high, so 0.6 leaves a small gap to drop:
            // at 20 degrees the car starts at 0.64 m over ground at 0.53 m. The second car stands
            // 6.3 m beside the first.
            const Vec3 at{x + yaw * 4, 0.6f / std::cos(pitch), 0};
            Vehicle& it = car(at);
            // The yaw is applied first and the pitch after it, so the car lies flat on the slope
            // whether it faces up or across it.
            it.set_world({from_euler({pitch, 0, 0}) * from_yaw(yaw), at});
            it.take_damage(61, {0, 9, 0}, nullptr, {});  // wakes it
            ASSERT_FALSE(it.frozen());
            seconds(6);
            EXPECT_TRUE(it.frozen()) << degrees << " degrees, turned by " << yaw;
            EXPECT_LT(glm::distance(it.world_position(), at), 1.0f);
        }
    }
}

TEST_F(VehicleTest, ParksAsTheGroundSlopes) {
    block({200, 1, 200}, {0, -0.5f, 0}, radians(15));
    // 0.52 m is about the height of the slab's top there, 0.5 / cos(15°). No turn is run before
    // the checks, so spawning alone must have laid both cars on the slope, asleep.
    Vehicle &along = car({0, 0.52f, 0}), &across = car({20, 0.52f, 0}, kPi / 2);
    for (const Vehicle* it : {&along, &across}) {
        EXPECT_NEAR(tilt(*it), radians(15), 0.01f);
        EXPECT_TRUE(it->frozen());
    }
    // Fitting the car to the slope must not turn it away from the heading asked for.
    EXPECT_LT(std::abs(angle_difference(across.rotation().y, kPi / 2)), 0.05f);
}

TEST_F(VehicleTest, ComesBackOnItsWheels) {
    ground();
    Vehicle& roof = car({0, 2, 0});
    // A roll of half a turn puts this one on its roof, while the other starts 40 m under the
    // ground. Both have to be rescued.
    roof.set_world({from_euler({0, 0.5f, kPi}), {0, 2, 0}});
    Vehicle& lost = car({30, -40, 0});
    for (Vehicle* it : {&roof, &lost}) it->take_damage(61, {0, 99, 0}, nullptr, {});
    seconds(7);
    for (const Vehicle* it : {&roof, &lost}) {
        EXPECT_LT(tilt(*it), 0.1f);
        EXPECT_NEAR(it->world_position().y, 0, 0.1f);
        // The bound leaves room for the blow that woke them, but not for a crash on landing.
        EXPECT_GT(it->health, 580) << "no crash by itself";
    }
}

TEST_F(VehicleTest, GetsOffARockButUpNoCliffWhileItsDriverKeepsTrying) {
    ground();
    Dummy& driver = yard.add<Dummy>();
    for (const float way : {1.0f, -1.0f})
        for (const float steep : {0.0f, 55.0f, 65.0f, 75.0f}) {
            SCOPED_TRACE(testing::Message() << way << ", " << steep << " degrees");
            // With a throttle of -1 the car also faces the other way, so it heads for -z in both
            // cases: once driving and once reversing up the slope.
            const float pitch = radians(steep), yaw = way > 0 ? 0 : kPi;
            StaticBody& before =
                steep > 0 ? block({60, 1, 80}, {0, -0.5f, 0}, pitch) : block({1, 0.9f, 1}, Vec3(0));
            // Slopes begin 5 m away, while with no slope the car is set down on top of the rock,
            // 0.9 m high, with its wheels hanging.
            Vehicle& it = steep > 0 ? car({0, 0, 5}, yaw) : car({0, 0.9f, 0});
            ASSERT_TRUE(driver.enter_vehicle(it));
            it.throttle = way;
            seconds(15);
            if (steep > 0)
                EXPECT_LT(it.world_position().y, 1);
            else
                EXPECT_GT(flat_distance(it.world_position(), Vec3(0)), 5);
            // The driver leaves before the car is freed, as the same one is used in the next
            // round, where new ground is laid in the same place.
            driver.exit_vehicle(true);
            it.free(), before.free();
            seconds(0.1f);
        }
}

TEST_F(VehicleTest, AWallDentsItAndAPersonDoesNotStopIt) {
    ground();
    block({20, 4, 1}, {0, 0, -40});
    Vehicle& it = car();
    Dummy& driver = yard.add<Dummy>();
    driver.enter_vehicle(it);
    BotSoldier& victim = somebody({0.3f, 0, -20});
    int dents = 0;
    Events::current().dented.connect(yard, [&](const Dent&) { ++dents; });
    it.wake();
    it.set_velocity({0, 0, -20});
    it.throttle = 1;
    // At about 20 m/s the car has now passed the man, 20 m away, and is still short of the wall's
    // face at 39.5 m. What it did to him can be told apart from what the wall does.
    seconds(1.05f);
    EXPECT_FALSE(victim.alive);
    EXPECT_GT(it.forward_speed(), 15);
    EXPECT_EQ(dents, 0);
    const MeshObject* panel = it.model->find<MeshObject>("Carro*");
    const MeshPtr before = panel ? panel->mesh() : nullptr;
    seconds(1.5f);
    // One crash is one dent, although the throttle stays down and the car keeps pressing against
    // the wall.
    EXPECT_EQ(dents, 1);
    EXPECT_LT(it.health, 550);
    EXPECT_TRUE(driver.alive);
    // A dent gives the panel a new mesh rather than changing the old one. A model without such a
    // panel passes as well.
    EXPECT_TRUE(!panel || panel->mesh() != before);
}

// Whether a car goes over a low wall depends on the wall alone, and not on where within a step the two meet.
TEST_F(VehicleTest, ALowWallAlwaysDoesTheSame) {
    constexpr int kStarts = 10;
    ground();
    for (const float speed : {11.0f, 24.0f})
        for (const float height : {0.3f, 0.4f, 0.6f, 0.7f, 0.8f}) {
            StaticBody& wall = block({20, height, 0.3f}, {0, 0, -20});
            int crashes = 0;
            for (int i = 0; i < kStarts; ++i) {
                // At 24 m/s a car covers 0.4 m in a step. Ten starts 0.043 m apart spread over
                // nearly that much, so the wall is met at many points within the step.
                Vehicle& it = car({0, 0, 0.043f * float(i)});
                Dummy& driver = yard.add<Dummy>();
                driver.enter_vehicle(it);
                seconds(0.5f);
                // The speed climbs by 4 m/s at a time, to 11 by way of 0, 4 and 8, because any
                // health lost on the way would count as a crash below.
                for (float now = 0; now < speed; now += 4) it.set_velocity({0, 0, -now}), seconds(0.02f);
                it.set_velocity({0, 0, -speed});
                it.throttle = 1;
                seconds(1.5f);
                crashes += it.health < it.max_health;
                it.free(), driver.free();
                seconds(0.02f);
            }
            // Either none of the ten starts crashes or all do, at both speeds. The limit lies
            // between 0.4 m and 0.6 m.
            EXPECT_EQ(crashes, height < 0.5f ? 0 : kStarts) << height << " m at " << speed << " m/s";
            wall.free();
        }
}

TEST_F(VehicleTest, OneBlastSetsOffTheNext) {
    ground();
    std::vector<Vehicle*> row;
    for (int i = 0; i < 6; ++i) row.push_back(&car({5.0f * float(i), 0, 0}));
    // Weak enough for the blast of a neighbour 5 m away to finish each of them.
    for (Vehicle* it : row) it->health = 40;
    int blasts = 0;
    Events::current().vehicle_destroyed.connect(yard, [&](VehicleBody&) { ++blasts; });
    BotSoldier& far = somebody({-20, 0, 0});
    Dummy& inside = yard.add<Dummy>();
    inside.join(Group::damageable);
    inside.enter_vehicle(*row[3]);
    row[0]->take_damage(70, {0, 5, 0}, &far, {});
    // No turn has run since the blow, so the whole chain happens inside that one take_damage call.
    EXPECT_EQ(blasts, 6);
    // The driver of the fourth car is put out of it and still dies, while the one who began it
    // survives 20 m from the nearest car.
    EXPECT_FALSE(inside.vehicle);
    EXPECT_FALSE(inside.alive);
    EXPECT_TRUE(far.alive);
    seconds(0.3f);
    EXPECT_GT(row[0]->world_position().y, 0.4f) << "it hops";
    seconds(4);
    EXPECT_LT(row[0]->world_position().y, 1.5f);
}

TEST_F(VehicleTest, HitsReachTheDriverThroughGlassAlone) {
    Vehicle& it = car();
    // Points are in the car's space, measured from the seat, with the driver's side at negative x.
    // The car is never moved, so no ground is needed.
    const Vec3 s = it.fit.seat;
    const struct {
        Vec3 at;
        Zone zone;
    } hits[] = {
        {{-1, s.y + 0.7f, s.z}, Zone::cabeca},  // the driver's side window
        {{-1, s.y + 0.5f, s.z}, Zone::peito},       {{-1, s.y + 0.2f, s.z}, Zone::none},  // the door
        {{1, s.y + 0.7f, s.z}, Zone::none},                                               // the other side
        {{s.x, s.y + 0.7f, s.z - 1}, Zone::cabeca},                                       // the windscreen
        {{-1, s.y + 0.7f, s.z + 0.8f}, Zone::none},                                       // behind the driver
    };
    for (const auto& hit : hits) EXPECT_EQ(it.driver_zone(hit.at), hit.zone) << hit.at.x << ' ' << hit.at.y;
}

TEST_F(VehicleTest, TheJetSkiFloatsAndTurnsOnWaterAlone) {
    // The bottom's top lies at -5, too deep for the ski to touch while it floats.
    block({200, 1, 200}, {0, -6, 0});
    Water::get() = {0, [](Vec3 p) { return std::abs(p.x) < 60 && std::abs(p.z) < 60; }};
    Vehicle& it = Vehicle::spawn(yard, "jetski", {0, 0.5f, 0}, 0);
    Dummy& driver = yard.add<Dummy>();
    driver.enter_vehicle(it);
    seconds(3);
    // At rest the ski's origin sits about 0.3 m below the surface.
    EXPECT_NEAR(it.world_position().y, -0.3f, 0.05f);
    EXPECT_LT(it.speed(), 0.1f);
    it.throttle = 1;
    seconds(2.5f);
    EXPECT_GT(it.forward_speed(), 9);
    it.steer = -1;
    seconds(1);
    // Steering by -1 goes to the left, where yaw grows.
    EXPECT_GT(it.rotation().y, 0.4f);
    EXPECT_LT(tilt(it), 0.5f);
}

TEST_F(VehicleTest, AJetSkiThatRanAgroundFloatsAgain) {
    block({200, 1, 200}, {0, -6, 0});
    StaticBody& beach = block({60, 1, 60}, {0, -0.5f, -50});  // rises out of the water toward -z
    // The slab turns about its centre at z = -50. Its near edge lies about 3.7 m under water at z
    // = -20, and its top breaks the surface near z = -46.
    beach.set_rotation({radians(8), 0, 0});
    Water::get() = {0, [](Vec3) { return true; }};
    Vehicle& it = Vehicle::spawn(yard, "jetski", {0, 0, 10}, 0);
    Dummy& driver = yard.add<Dummy>();
    driver.enter_vehicle(it);
    it.throttle = 1;
    seconds(8);
    it.throttle = 0;
    seconds(2);
    const float aground = it.world_position().z;
    // Past -20 the ski is over the beach, and reversing must then bring it at least 15 m back
    // toward open water.
    EXPECT_LT(aground, -20);
    it.throttle = -1;
    seconds(15);
    EXPECT_GT(it.world_position().z, aground + 15);
}

TEST_F(VehicleTest, ACarUnderWaterLosesItsDriver) {
    block({200, 1, 200}, {0, -4, 0});
    Water::get() = {0, [](Vec3 p) { return p.z < -10; }};
    // The quay's top is at 0 and ends at z = -10, just where the water begins. The car starts on
    // it and drives off into 3 m of water.
    block({20, 3, 60}, {0, -3, 20});  // a quay
    Vehicle& it = car({0, 0, 0});
    Dummy& driver = yard.add<Dummy>();
    driver.enter_vehicle(it);
    it.throttle = 1;
    seconds(6);
    EXPECT_FALSE(it.driver);
    // Nobody gets back into a sunken car, or the driver would be put out again and again.
    EXPECT_FALSE(it.may_board(driver));
}

// A machine that only watches: the car is where its owner says, a little later, and nothing else moves it.
TEST_F(VehicleTest, FollowsItsOwnerAndRefusesNonsense) {
    // Stands for a client with the id 7 that is not the host. It becomes the current network as it
    // enters, so the car must obey what others send until 7 owns it.
    struct Line : Object, Network {
        bool is_online() const override { return true; }
        bool is_host() const override { return false; }
        int my_id() const override { return 7; }
        void enter() override { make_current(); }
    };
    ground();
    game.root().add<Line>();
    Vehicle& it = car();
    it.net_push(0, {from_yaw(1), {4, 0, 0}});
    // A NaN, a basis of zeros and a place far outside the world must each be dropped. Had one been
    // taken, the car would not stand at exactly (4, 0, 0).
    it.net_push(0, {Mat3(1), {NAN, 0, 0}});
    it.net_push(0, {Mat3(0), {1, 0, 0}});
    it.net_push(0, {Mat3(1), {1e9f, 0, 0}});
    seconds(0.1f);
    EXPECT_EQ(it.world_position(), Vec3(4, 0, 0));
    EXPECT_TRUE(it.frozen());
    it.dent({NAN, 0, 0}, 1);
    // Once this machine owns the car, it wakes and runs its own physics; the full health at the
    // end shows that neither the bad dent nor settling has cost anything.
    it.set_net_owner(7);
    EXPECT_FALSE(it.frozen()) << "its own now: it settles by itself";
    seconds(3);
    EXPECT_TRUE(it.frozen());
    EXPECT_FLOAT_EQ(it.health, it.max_health);
}

// Long before it explodes, or nobody gets out in time.
TEST_F(VehicleTest, ABadlyDamagedCarSmokesAndBurns) {
    ground();
    Vehicle& it = car();
    const auto seen = [&] {
        seconds(0.1f);
        // The emitters are read by their order under the fire, which must hold at least two.
        const std::vector<Emitter*> all = it.find<VehicleFire>()->find_all<Emitter>();
        return std::pair(all[0]->active(), all[1]->active());
    };
    EXPECT_EQ(seen(), std::pair(false, false));
    it.crash(20, {0, 0, -20});
    EXPECT_EQ(seen(), std::pair(false, false)) << it.health;
    // Damage from crashes adds up: this weaker one lights both emitters only because of the one
    // before.
    it.crash(15, {0, 0, -15});
    EXPECT_EQ(seen(), std::pair(true, true)) << it.health;
    EXPECT_TRUE(it.alive);
    // The surface is now 5 m above the ground, well over the car's roof.
    Water::get() = {5, [](Vec3) { return true; }};
    EXPECT_EQ(seen(), std::pair(false, false)) << "nothing burns under water";
}

}  // namespace game
