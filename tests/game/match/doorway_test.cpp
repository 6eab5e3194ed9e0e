// Doors in the way of somebody who runs, and of somebody who stands there.
#include "game/match/interact_prompt.h"
#include "game/shared/hud_calls.h"
#include "game/vehicles/vehicle.h"
#include "game/worldkit/door.h"
#include "tests/game/player/player_test.h"

namespace game {
namespace {

// A wall along x at z = 0 with one door in it; the player starts at z = 5, on the +z side.
class DoorwayTest : public PlayerTest {
protected:
    static constexpr float kWide = 1.95f;
    Door& door = world.add(Door::make({0.5f, 0.4f, 0.3f}, kWide, 2.3f));
    DoorwayTest() {
        // The centres come out at x = -3 and 4.95, so the two 6 m blocks leave the gap from 0 to
        // 1.95 free for the door.
        for (float side : {-1.0f, 1.0f}) block({6, 3, 0.25f}, {kWide / 2 + side * (kWide / 2 + 3), 0, 0});
        place({0.5f, 0.01f, 5});
    }
};

TEST_F(DoorwayTest, ARunnerOpensItAndIsNotHeldUp) {
    InteractPrompt prompt;
    for (int run = 0; run < 8; ++run) {
        // Even runs go from z = 5 towards -z, odd ones the other way, while x moves from 0.4 to
        // 1.45 across the gap.
        const float way = run % 2 ? 1.0f : -1.0f;
        player->set_yaw(way < 0 ? 0 : kPi);
        player->set_position({0.4f + 0.15f * float(run), 0.01f, -5 * way});
        seconds(0.2f);
        hold("move_forward"), hold("sprint");
        float slowest = kInfinity;
        for (int i = 0; i < 100; ++i) {
            steps(1);
            prompt._process_usables(*player, kStep);
            if (HudCalls::current().interact_text == "[F] Abrir porta") door.use(*player);
            // The first 41 steps are left out, as the runner is still gaining speed.
            if (i > 40) slowest = std::min(slowest, speed());
        }
        EXPECT_GT(feet().z * way, 3) << run;
        EXPECT_GT(slowest, 4.5f) << run;
        Input::of_current().release_all();
        door.close();
        seconds(0.5f);
    }
}

TEST_F(DoorwayTest, WhoeverStandsThereWhenItClosesCanWalkOn) {
    for (float x : {0.4f, 0.9f, 1.5f})
        for (float z : {-1.0f, 0.0f, 0.5f}) {
            door.open_from({0.9f, 1, 1});
            seconds(0.5f);
            player->set_position({x, 0.01f, z});
            steps(2);
            door.close();
            seconds(0.5f);
            // Measured after the leaf has closed, since it may have shoved the player; the walk
            // must cover more than 1 m from there.
            const Vec3 pushed = feet();
            player->set_yaw(pushed.z > 0 ? kPi : 0);  // away from the leaf
            hold("move_forward");
            seconds(0.5f);
            Input::of_current().release_all();
            EXPECT_GT(glm::distance(feet(), pushed), 1) << x << ' ' << z;
        }
}

TEST_F(DoorwayTest, NobodyWrecksACarByOpeningADoor) {
    constexpr float kSpeed = 15, kAway = 20;  // [m/s], [m]
    hold("move_forward");
    // At 15 m/s from x = -19 the car is near x = -7, -4, -1 and 2 at these moments, so the leaf
    // swings out ahead of it as well as beside it.
    for (float moment : {0.8f, 1.0f, 1.2f, 1.4f}) {
        SCOPED_TRACE(moment);
        Vehicle& car = Vehicle::spawn(world, "carro", {1 - kAway, 0.1f, 2}, -kPi / 2);  // along the house
        player->set_position({1 - kAway, 0.01f, 6});
        player->enter_vehicle(car);
        steps(2);
        car.set_velocity({kSpeed, 0, 0});
        steps(5);
        const float health = car.health;
        seconds(moment);
        door.open_from({1, 1, -1});  // from inside: it swings into the street
        seconds(0.8f);
        EXPECT_EQ(car.health, health);
        EXPECT_GT(car.velocity().x, 0.6f * kSpeed);
        // The player leaves before the car is freed, and the door is shut again so that the next
        // moment starts alike.
        player->exit_vehicle(true);
        car.free();
        door.close();
        seconds(0.5f);
    }
}

TEST_F(DoorwayTest, ACarStopsAtAClosedDoorAndLeavesOneThatCloses) {
    Vehicle& car = Vehicle::spawn(world, "carro", {1, 0.1f, 8}, 0);
    player->set_position({4, 0.01f, 8});
    player->enter_vehicle(car);
    hold("move_forward");
    seconds(3);
    // The car drives towards -z from z = 8, so staying above 1 means the closed door held it.
    EXPECT_GT(car.world_position().z, 1);
    const float health = car.health;
    door.open_from({1, 1, 1});
    while (car.world_position().z > 0) steps(1);
    door.close();  // with the car in it
    seconds(1);
    EXPECT_LT(car.world_position().z, -3);
    EXPECT_EQ(car.health, health);
    // Letting the car out of the closing door is a passing exception; it must be over once the car
    // is clear.
    EXPECT_FALSE(door.ignores(car));
}

}  // namespace
}  // namespace game
