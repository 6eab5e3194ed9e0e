// The player at the wheel of a car, by keys.
#include "game/shared/events.h"
#include "game/shared/water.h"
#include "game/vehicles/vehicle.h"
#include "tests/game/player/player_test.h"

namespace game {
namespace {

// Puts a car into the world and the player at its door. Tests then take the seat either through
// use(), as the interact key would, or directly with enter_vehicle().
struct PlayerDriveTest : PlayerTest {
    Vehicle& car(Vec3 at = {0, 0, 0}) { return Vehicle::spawn(world, "carro", at, 0); }
    // The exit point is where a driver is set down, so it is also a spot from which the door can
    // be reached. The extra centimetre keeps the feet from starting inside the ground.
    Player& beside(Vehicle& it) { return place(it.exit_point() + Vec3(0, 0.01f, 0)); }
    // The step after the tap lets the key take effect before the caller looks at the result.
    void press(std::string_view action) {
        tap(action);
        steps(1);
    }
};

}  // namespace

TEST_F(PlayerDriveTest, DrivesAndGetsOutManyTimesInARow) {
    Vehicle& it = car();
    Player& me = beside(it);
    for (int round = 0; round < 5; ++round) {
        // The key stays down while use() takes the seat. For six steps that same press must not
        // count as the wish to get out again.
        hold("interact");
        it.use(me);
        steps(6);
        EXPECT_EQ(me.vehicle, &it) << "the press that opened the door doesn't open it again";
        // Without this release, the press further down wouldn't be a new one.
        let_go("interact");
        hold("move_forward");
        seconds(1);
        EXPECT_GT(it.forward_speed(), 5);
        EXPECT_LT(std::abs(angle_difference(me.rotation().y, it.rotation().y)), 0.1f)
            << "the driver faces ahead";
        let_go("move_forward");
        press("interact");
        EXPECT_FALSE(me.vehicle);
        EXPECT_FALSE(it.driver);
        EXPECT_GT(speed(), 0.5f) << "some of the car's speed";
        seconds(3);
        EXPECT_TRUE(me.alive) << "the player's own car rolls past";
        EXPECT_NEAR(feet().y, 0, 0.05f);
        // The car has rolled on by now, so the player is taken to its present door for the next
        // round.
        me.teleport_to(it.exit_point());
        steps(30);
    }
}

// The host's answer comes between two steps: one passes before the driver's body is out of the way.
TEST_F(PlayerDriveTest, TakingTheSeatThrowsNoCar) {
    for (int i = 0; i < 40; ++i) {  // from all along its side, close to it
        Vehicle& it = car();
        seconds(1);
        const float side = i % 2 ? 1 : -1, half = it.fit.box.x / 2;
        // Places the player 0.4 m from one side of the car, alternating sides, and moves along its
        // length from z = -2.0 to 1.9 in the car's own frame. Bodies this close would push each
        // other apart if they collided.
        Player& me = place(it.world()({side * (half + 0.4f), 0, 0.1f * float(i - 20)}));
        ASSERT_TRUE(me.enter_vehicle(it));
        float fastest = 0;
        for (int step = 0; step < 10; ++step)
            steps(1), fastest = std::max(fastest, glm::length(it.velocity()));
        EXPECT_LT(fastest, 1) << "entry " << i;
        EXPECT_TRUE(me.alive);
        me.exit_vehicle(true);
        it.free(), me.free();
        steps(2);
    }
}

TEST_F(PlayerDriveTest, NobodyTakesTheSeatThroughAWall) {
    Vehicle& it = car();
    Player& me = beside(it);
    EXPECT_LT(it.usable_dist(me), 2);
    // The door is on the -x side, so this is the middle between the feet and the car's side: with
    // feet at -2 and a car 1.8 wide, (-2 - 0.9) / 2 = -1.45.
    const float between = (feet().x - it.fit.box.x / 2) / 2;
    StaticBody& wall = block({0.1f, 0.7f, 6}, {between, 0, 0});
    steps(1);
    EXPECT_LT(it.usable_dist(me), 2) << "over a low one";
    wall.free();
    block({0.1f, 3, 6}, {between, 0, 0});
    steps(1);
    // A large distance is how the car reports that it can't be used from here. The 0.7 m wall left
    // the way open, the 3 m one closes it.
    EXPECT_GT(it.usable_dist(me), 100);
}

TEST_F(PlayerDriveTest, GetsOutWhereThereIsRoom) {
    Vehicle& it = car();
    Player& me = beside(it);
    // Each case names its surroundings and tells which final positions of the feet are right. In
    // the garage the inner wall faces are at x = -1.95 and 1.95, which gives that limit. When shut
    // in, there is no room on either side but also no roof, so the player ends up on top of the
    // car.
    struct {
        const char* what;
        std::vector<std::pair<Vec3, Vec3>> blocks;  // size, foot
        std::function<bool(Vec3)> fine;
    } const cases[] = {
        {"at the driver's door", {}, [](Vec3 p) { return p.x < -1 && p.y < 0.2f; }},
        {"a wall at the driver's door",
         {{{0.3f, 3, 20}, {-1.6f, 0, 0}}},
         [](Vec3 p) { return p.x > 1 && p.y < 0.2f; }},
        {"under a bridge", {{{30, 1, 30}, {0, 2.1f, 0}}}, [](Vec3 p) { return p.y < 0.2f; }},
        {"in a garage",
         {{{0.3f, 3, 20}, {-2.1f, 0, 0}},
          {{0.3f, 3, 20}, {2.1f, 0, 0}},
          {{20, 3, 1}, {0, 0, 3.5f}},
          {{20, 3, 1}, {0, 0, -3.5f}},
          {{20, 0.2f, 20}, {0, 3, 0}}},
         [](Vec3 p) { return p.y < 0.2f && std::abs(p.x) < 1.95f; }},
        {"shut in",
         {{{0.3f, 3, 20}, {-1.6f, 0, 0}},
          {{0.3f, 3, 20}, {1.6f, 0, 0}},
          {{20, 3, 1}, {0, 0, 3.5f}},
          {{20, 3, 1}, {0, 0, -3.5f}}},
         [](Vec3 p) { return p.y > 1 && std::abs(p.x) < 1; }},
    };
    for (const auto& one : cases) {
        std::vector<StaticBody*> made;
        // The seat is taken before the blocks are built, so they can't keep the player from
        // getting in.
        ASSERT_TRUE(me.enter_vehicle(it)) << one.what;
        for (const auto& [size, foot] : one.blocks) made.push_back(&block(size, foot));
        seconds(0.5f);
        me.exit_vehicle(false);
        seconds(1.5f);
        EXPECT_TRUE(one.fine(feet())) << one.what << ": " << feet().x << ' ' << feet().y << ' ' << feet().z;
        for (StaticBody* it : made) it->free();
        steps(2);
        // Moves the player clear of the car and of the walls that the next case puts close around
        // it.
        me.teleport_to({-6, 0, 0});
    }
}

TEST_F(PlayerDriveTest, WhoGetsOutInTheAirFalls) {
    Vehicle& it = car();
    Player& me = beside(it);
    ASSERT_TRUE(me.enter_vehicle(it));
    it.set_world({Mat3(1), {0, 20, 0}});
    steps(20);
    // Read after 20 steps of falling, because the player must leave the car where it is now and
    // not where it was set.
    const float height = it.world_position().y;
    me.exit_vehicle(false);
    steps(1);
    EXPECT_NEAR(feet().y, height, 1);
    seconds(3);
    // The remaining fall of more than 19 m takes about 2 s, so the player has landed by now and
    // lost more than half of the health.
    EXPECT_LT(me.health, 50);
}

TEST_F(PlayerDriveTest, TheCameraStaysInTheGarage) {
    constexpr float kWall = 1.2f, kRoof = 2.2f;  // [m] from the car's middle; over the floor
    Vehicle& it = car();
    Player& me = beside(it);
    ASSERT_TRUE(me.enter_vehicle(it));
    // Centred 0.1 m beyond kWall, so the inner face of the 0.2 m wall lies exactly at kWall. The
    // roof's foot, its underside, is at kRoof.
    block({0.2f, 3, 20}, {kWall + 0.1f, 0, 0});
    block({20, 0.2f, 20}, {0, kRoof, 0});
    for (int i = 0; i < 24; ++i) {  // looks all round, from the side and from above
        // Turns a little further each time and swings the view steeply up and down in turn, so the
        // camera behind the car is pressed against both wall and roof.
        Input::of_current().push(InputEvent::of_motion({400, 300}, {120, i % 2 ? 900.0f : -900.0f}));
        steps(5);
        EXPECT_LT(me.camera->world_position().x, kWall);
        EXPECT_LT(me.camera->world_position().y, kRoof);
    }
}

TEST_F(PlayerDriveTest, NobodyHidesInACarAfterLeavingIt) {
    Vehicle& it = car();
    Player& me = beside(it);
    ASSERT_TRUE(me.enter_vehicle(it));
    steps(30);
    me.exit_vehicle(false);
    // Turns toward the car and walks at it for 4 s, to show that its body is solid again for the
    // former driver.
    me.set_yaw(yaw_forward(it.world_position() - feet()));
    hold("move_forward");
    seconds(4);
    let_go("move_forward");
    seconds(1);
    // The feet are taken into the car's own frame, so the test holds wherever the car stands and
    // however it is turned. Being beyond half the size on one axis is enough to be outside.
    const Vec3 at = glm::abs(it.world().inverse()(feet())), half = it.fit.box / 2.0f;
    EXPECT_TRUE(at.x > half.x || at.z > half.z) << at.x << ' ' << at.z;
}

TEST_F(PlayerDriveTest, StepsOffAJetSkiToTheSurface) {
    // The water reaches up to 8 m and lies everywhere. The ground is far below, so a player set
    // down there would be underwater.
    Water::get() = {8, [](Vec3) { return true; }};  // over the ground
    Vehicle& it = Vehicle::spawn(world, "jetski", {0, 7.7f, 0}, 0);
    Player& me = place({0, 7, 3});
    ASSERT_TRUE(me.enter_vehicle(it));
    seconds(1);
    me.exit_vehicle(false);
    steps(2);
    EXPECT_TRUE(me.swimming);
    EXPECT_FALSE(me.underwater);
}

TEST_F(PlayerDriveTest, AGrenadeHeldReadyLeavesByTheDriversWindow) {
    Vehicle& it = car();
    Player& me = beside(it);
    Vec3 from = kNowhere;
    Events::current().thrown.connect(world, [&](const Throw& thrown) { from = thrown.from; });
    me.weapon->_equip(Weapon::NADES);
    // The grenade is readied on foot and held while the seat is taken; the release comes at the
    // wheel.
    hold("fire");
    steps(30);
    ASSERT_TRUE(me.enter_vehicle(it));
    let_go("fire");
    seconds(3);
    EXPECT_LT(glm::distance(from, it.seat_transform().origin), 1.2f) << "not by the camera behind the car";
    // The throw must also clear the car, or it would hurt its own driver.
    EXPECT_EQ(me.health, 100);
}

TEST_F(PlayerDriveTest, HitsOnTheWayAreNotFeltAfterIt) {
    Vehicle& it = car();
    Player& me = beside(it);
    ASSERT_TRUE(me.enter_vehicle(it));
    // Eight hits of 10 stay below 100, so the driver lives. Their shake of the view must be gone
    // when the camera looks straight along the body after getting out.
    for (int i = 0; i < 8; ++i) me.take_damage(10, feet(), &it, {});
    seconds(1);
    me.exit_vehicle(false);
    steps(1);
    EXPECT_LT(glm::distance(me.camera->forward(), me.forward()), 0.01f);
}

TEST_F(PlayerDriveTest, AKnifeFindsNoBackOnACar) {
    Vehicle& it = car();
    // Stands 0.8 m behind the car and faces it, the position from which a stab at a person would
    // count as one in the back. Here it must cost exactly 100.
    place({0, 0.01f, it.fit.box.z / 2 + 0.8f});
    player->weapon->_equip(Weapon::KNIFE);
    tap("ads");  // the heavy stroke, deadly from behind
    seconds(1);
    EXPECT_EQ(it.health, it.max_health - 100);
}

TEST_F(PlayerDriveTest, DeathAndADestroyedCarEndIt) {
    Vehicle& it = car();
    Player& me = beside(it);
    // Who is down can't take a seat. The flag is set by hand and cleared again to leave the player
    // otherwise unchanged.
    me.downed = true;
    EXPECT_FALSE(me.enter_vehicle(it));
    me.downed = false;
    ASSERT_TRUE(me.enter_vehicle(it));
    // Going inactive has to empty the seat as well, or the car would keep a driver who is no
    // longer there.
    me.set_inactive();
    EXPECT_FALSE(it.driver);
    me.respawn_at({-5, 0, 0});
    ASSERT_TRUE(me.enter_vehicle(it));
    it.take_damage(700, it.world()({0, 0.5f, 2}), nullptr, {});
    EXPECT_FALSE(me.vehicle);
    EXPECT_EQ(me.state, MoveState::NORMAL);

    // Stands 20 m away from the wreck. The test ends with the player at the wheel, so car and
    // driver are torn down while they still refer to each other.
    Vehicle& last = car({20, 0, 0});
    me.respawn_at({17, 0, 0});
    ASSERT_TRUE(me.enter_vehicle(last));  // and the world ends during the drive
}

}  // namespace game
