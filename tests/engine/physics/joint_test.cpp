/*
 * Hangs metre-long bars from a frozen one and lets gravity find the limits of the joint between
 * them. A test places two bars end to end, joins them where they meet, runs the game for some
 * seconds and then reads the pose of the free bar. The frozen bar has to stay put, or both would
 * fall together.
 */
#include "engine/physics/joint.h"

#include <gtest/gtest.h>

namespace engine {
namespace {

struct Joints : testing::Test {
    Game game;
    Game::Use use{game};
    RigidBody& bar(Vec3 at) {  // a metre long, along x
        RigidBody& body = game.root().add<RigidBody>();
        body.add_shape(box_shape({1, 0.1f, 0.1f}));
        body.set_position(at);
        return body;
    }
    static float slope(const RigidBody& body) {  // [rad] of its outer end, upward
        const Vec3 x = body.world().basis[0];
        return std::atan2(x.y, x.x);
    }
};

TEST_F(Joints, AHingeTurnsOnlyAsFarAsItMay) {
    for (const float sign : {1.0f, -1.0f}) {
        RigidBody &held = bar({0, 5, 0}), &moved = bar({1, 5, 0});
        held.set_frozen(true);
        // Turning the axis round negates the limits and swaps them: -30 to 80 about +z is -80 to
        // 30 about -z. Both passes therefore share their expectations.
        const Joint hinge = Joint::hinge(held, moved, {0.5f, 5, 0}, {0, 0, sign},
                                         radians(sign > 0 ? -30 : -80), radians(sign > 0 ? 80 : 30));
        moved.angular_damping = 3;
        game.run(4);
        EXPECT_NEAR(degrees(slope(moved)), -30, 3);
        moved.gravity_scale = -1;
        moved.wake();
        game.run(4);
        EXPECT_NEAR(degrees(slope(moved)), 80, 3);
        EXPECT_LT(glm::distance(moved.world()(Vec3(-0.5f, 0, 0)), Vec3(0.5f, 5, 0)), 0.01f);
        held.free(), moved.free();
        game.run(0.1);
    }
}

TEST_F(Joints, EndsWithEitherBody) {
    RigidBody &held = bar({0, 5, 0}), &moved = bar({1, 5, 0});
    held.set_frozen(true);
    Joint joint = Joint::ball(held, moved, {0.5f, 5, 0}, {1, 0, 0}, radians(40), radians(20));
    game.run(2);
    // The pivot is at 5 m and half a metre from the bar's middle, so a joint that holds keeps it
    // above 4.5.
    EXPECT_GT(moved.world_position().y, 4);
    held.free();
    game.run(1);
    EXPECT_LT(moved.world_position().y, 1);  // free to fall
}

}  // namespace
}  // namespace engine
