// Doors in the way of somebody who runs, and of somebody who stands there.
#include "game/match/interact_prompt.h"
#include "game/shared/hud_calls.h"
#include "game/worldkit/door.h"
#include "tests/game/player/player_test.h"

namespace game {
namespace {

class DoorwayTest : public PlayerTest {
protected:
    static constexpr float kWide = 1.95f;
    Door& door = world.add(Door::make({0.5f, 0.4f, 0.3f}, kWide, 2.3f));
    DoorwayTest() {
        for (float side : {-1.0f, 1.0f}) block({6, 3, 0.25f}, {kWide / 2 + side * (kWide / 2 + 3), 0, 0});
        place({0.5f, 0.01f, 5});
    }
};

TEST_F(DoorwayTest, ARunnerOpensItAndIsNotHeldUp) {
    InteractPrompt prompt;
    for (int run = 0; run < 8; ++run) {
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
            const Vec3 pushed = feet();
            player->set_yaw(pushed.z > 0 ? kPi : 0);  // away from the leaf
            hold("move_forward");
            seconds(0.5f);
            Input::of_current().release_all();
            EXPECT_GT(glm::distance(feet(), pushed), 1) << x << ' ' << z;
        }
}

}  // namespace
}  // namespace game
