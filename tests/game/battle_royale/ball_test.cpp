// The football on a pitch with a wall: kicked, shot and driven into.
#include "game/battle_royale/ball.h"

#include "game/core/tables/weapon_data.h"
#include "game/shared/luck.h"
#include "game/vehicles/vehicle.h"
#include "game/weapons/combat.h"
#include "tests/game/wildlife/yard.h"

namespace game {
namespace {

// The default height lets the ball drop a little first; tests that need it on the ground at once
// pass Ball::RADIUS as y.
struct BallTest : YardTest {
    Ball& put(Vec3 at = {0, 0.6f, 0}) {
        auto made = make<Ball>();
        made->set_position(at);
        return yard.add(std::move(made));
    }
};

TEST_F(BallTest, LiesStillOnTheGroundAndSleeps) {
    Ball& ball = put();
    seconds(8);
    EXPECT_NEAR(ball.world_position().y, Ball::RADIUS, 0.02f);
    EXPECT_TRUE(ball.at_rest());
}

TEST_F(BallTest, IsKickedAsHardAsOneRunsIntoIt) {
    struct Case {
        float runs, flies, rises;  // [m/s]
    };
    // The first two cases fit 2 + 1.3 * runs: 5 m/s gives 8.5. For 12 m/s that would be 17.6, but
    // 14 is expected, so the kick has an upper limit. The rise is 0.28 of the flight, as in 8.5 *
    // 0.28 = 2.38.
    for (const Case& it : {Case{0, 2, 0.56f}, Case{5, 8.5f, 2.38f}, Case{12, 14, 3.92f}}) {
        Ball& ball = put({0, Ball::RADIUS, 0});
        BotSoldier& ana = somebody({-0.6f, 0, 0});
        ana.velocity = {it.runs, 0, 0};
        game.run(kStep);
        EXPECT_NEAR(ball.velocity().x, it.flies, 0.3f) << it.runs;
        EXPECT_NEAR(ball.velocity().y, it.rises, 0.35f) << it.runs;
        const Vec3 before = ball.velocity();
        game.run(kStep);
        EXPECT_LE(glm::length(ball.velocity()), glm::length(before)) << "one kick at a time";
        // Ball and runner are put out of play before the next case, which uses the same two spots.
        ball.free();
        ana.alive = false;
        game.run(kStep);
    }
}

// A player who is only shown here has no speed: the way tells it, even after a while beside the ball.
TEST_F(BallTest, WhoStepsAboutBesideItKicksItSoftly) {
    // The wall keeps the ball from rolling out of reach, so the feet beside it can touch it again
    // and again.
    block({0.2f, 3, 4}, {0.4f, 0, 0});
    Ball& ball = put({0.1f, Ball::RADIUS, 0});
    BotSoldier& ana = somebody({-0.4f, 0, 0});
    float fastest = 0;
    for (int i = 0; i < 300; ++i) {
        // Only the position is set, velocity stays untouched. The sine moves 0.1 / 12 m per step
        // at most, and 300 steps make about four swings; z follows the ball so that the two stay
        // side by side.
        ana.set_position({-0.4f + 0.1f * std::sin(float(i) / 12), 0, ball.world_position().z});
        game.run(kStep);
        fastest = std::max(fastest, glm::length(ball.velocity()));
    }
    EXPECT_GT(fastest, 1.5f);
    EXPECT_LT(fastest, 4);
}

TEST_F(BallTest, ABulletEndsInItAndKnocksItAway) {
    Ball& ball = put({0, Ball::RADIUS, 0});
    // The second soldier stands in the line of fire behind the ball, so a bullet that passed
    // through would show in the health checked below.
    BotSoldier &ana = somebody({0, 0, 20}), &behind = somebody({0, 0, -3});
    seconds(1);
    const Vec3 from(0, 1.6f, 20), at = ball.world_position();
    const ShotResult shot =
        Combat::fire_bullet(ana, from, normalise(at - from), damage_of(WeaponData::get_def("ak47")));
    EXPECT_FALSE(shot.target);
    EXPECT_EQ(behind.health, 100);
    EXPECT_LT(ball.velocity().z, -5);
}

TEST_F(BallTest, ACarPushesItAndNothingStopsTheCar) {
    Ball& ball = put({0, Ball::RADIUS, -20});
    Vehicle& car = Vehicle::spawn(yard, "carro", {0, 0, 0}, 0);
    BotSoldier& ana = somebody({30, 0, 0});
    // The car and its driver are linked from both sides by hand; she stands 30 m off, so she can't
    // touch the ball herself.
    ana.vehicle = &car;
    car.set_driver(&ana);
    car.throttle = 1;
    // The car drives towards negative z and the loop ends once it is past the place where the ball
    // lay, or after 600 steps if it gets stuck.
    for (int i = 0; i < 600 && car.world_position().z > -22; ++i) game.run(kStep);
    seconds(0.5f);
    EXPECT_LT(ball.world_position().z, -24);
    EXPECT_GT(ball.world_position().y, 0);
    EXPECT_GT(car.speed(), 5);
}

TEST_F(BallTest, HardShotsStayAboveTheGround) {
    block({0.2f, 3, 40}, {10, 0, 0});
    Ball& ball = put();
    for (int i = 0; i < 40; ++i) {
        // The vertical push runs from -25 to 5, so five of six shots go down into the ground. The
        // height is checked after each step, as a ball that sinks in and comes back would be
        // missed at the end.
        ball.push({luck(-20, 20), luck(-25, 5), luck(-20, 20)});
        for (int k = 0; k < 30; ++k) {
            game.run(kStep);
            ASSERT_GT(ball.world_position().y, 0) << i;
        }
    }
}

}  // namespace
}  // namespace game
