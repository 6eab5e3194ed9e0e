/*
 * Drops, throws and pushes bodies in small made-up worlds and compares where they end up with
 * figures worked out by hand. A test builds a Course, puts bodies into its scene through a shared
 * helper, lets time pass with run(), and then reads positions, speeds and the state of rest.
 * Bodies belong to the scene, so the references held here are good only until the body is freed or
 * the Course ends. Expected values carry tolerances, since the simulation goes in steps of 1/60 s
 * and contacts give a little.
 */
#include <gtest/gtest.h>

#include "tests/engine/physics/course.h"

namespace engine {
namespace {

// The shape is moved into the body, so a caller that wants to use it again must pass a copy of the
// pointer. Sizes are whole edge lengths: a box of 1 m rests with its centre at 0.5.
RigidBody& rigid(Course& c, ShapePtr shape, Vec3 at, float mass = 1) {
    RigidBody& body = c.game.root().add<RigidBody>();
    body.mass = mass;
    body.add_shape(std::move(shape));
    body.set_position(at);
    return body;
}

// The table of who stops whom: two simulated bodies touch when either side's mask holds the other's layer.
TEST(Rigid, TouchesByEitherMask) {
    struct Side {
        BodyLayers layer, mask;
    };
    struct Case {
        const char* name;
        Side falling, below;
        bool touch;
        Body::Kind kind = Body::Kind::still;
        bool only_static = false;
    };
    // Layers and masks are bits. The car falling on the ball has mask 9, which lacks the ball's
    // layer 4, yet the ball's mask 9 holds the car's layer 1, so they touch. Two grenades have
    // layer 0, which no mask can hold. The wreck's mask 9 does hold the soldier's layer 1, and
    // only_static alone keeps them apart.
    const Case cases[] = {
        {"grenade on the world", {0, 1}, {1, 0}, true},
        {"grenade through foliage", {0, 1}, {2, 0}, false},
        {"grenade through a door", {0, 1}, {8, 0}, false, Body::Kind::animated},
        {"grenade on a soldier", {0, 1}, {1, 9}, true, Body::Kind::character},
        {"grenade on a grenade", {0, 1}, {0, 1}, false, Body::Kind::rigid},
        {"car on a door", {1, 9}, {8, 0}, true, Body::Kind::animated},
        {"car on a car", {1, 9}, {1, 9}, true, Body::Kind::rigid},
        {"ball on a car", {4, 9}, {1, 9}, true, Body::Kind::rigid},
        {"car on the ball", {1, 9}, {4, 9}, true, Body::Kind::rigid},
        {"car through tree cores", {1, 9}, {4, 0}, false},
        {"wreck on the world", {0, 9}, {1, 0}, true, Body::Kind::still, true},
        {"wreck through a soldier", {0, 9}, {1, 9}, false, Body::Kind::character, true},
        {"wreck through a car", {0, 9}, {1, 9}, false, Body::Kind::rigid, true},
    };
    for (const Case& it : cases) {
        SCOPED_TRACE(it.name);
        Course c;
        Body* below = nullptr;
        if (it.kind == Body::Kind::still) below = &c.game.root().add<StaticBody>();
        if (it.kind == Body::Kind::animated) below = &c.game.root().add<AnimatedBody>();
        if (it.kind == Body::Kind::character) below = &c.game.root().add<CharacterBody>();
        if (it.kind == Body::Kind::rigid) below = &c.game.root().add<RigidBody>();
        // Whatever the kind brings along goes first, so that the same box lies below in each case.
        below->clear_shapes();
        below->add_shape(box_shape({3, 1, 3}));
        below->set_layers(it.below.layer, it.below.mask);
        // A simulated body below would fall along with the upper one; without gravity and a
        // thousand times heavier it holds its place.
        if (auto* held = dynamic_cast<RigidBody*>(below)) held->gravity_scale = 0, held->mass = 1000;
        // Its underside starts 0.5 m above the lower box. Stopped, its centre rests near 1;
        // unstopped it falls about 4.9 m in the second, so 0.9 tells the two apart.
        RigidBody& body = rigid(c, box_shape({1, 1, 1}), {0, 1.5f, 0});
        body.only_static = it.only_static;
        body.set_layers(it.falling.layer, it.falling.mask);
        run(c, 1);
        EXPECT_EQ(body.position().y > 0.9f, it.touch) << body.position().y;
    }
}

TEST(Rigid, FallsBouncesRollsAndSleeps) {
    Course c;
    c.floor();
    // The ball's underside is 5 m above the floor, which takes about 1.01 s to fall.
    RigidBody& ball = rigid(c, sphere_shape(0.1f), {0, 5.1f, 0}, 0.4f);
    ball.linear_damping = 0, ball.bounce = 0.5f;
    run(c, 0.5f);
    EXPECT_NEAR(ball.velocity().y, -4.9f, 0.01f);
    EXPECT_NEAR(ball.position().y, 5.1f - 4.9f * 0.25f, 0.1f);
    // Now 1.1 s have passed and the ball is already on its way up, so the highest point found
    // below is that of the bounce and not of the first fall.
    run(c, 0.6f);
    float top = 0;
    for (int i = 0; i < 60; ++i) run(c, kStep), top = std::max(top, ball.position().y);
    // Half the speed gives a quarter of the height: 5 m become 1.25 m, plus the radius.
    EXPECT_NEAR(top, 0.1f + 5 * 0.25f, 0.15f);
    run(c, 8);
    EXPECT_TRUE(ball.at_rest());
    EXPECT_NEAR(ball.position().y, 0.1f, 0.005f) << "no margin to be seen";
    // 0.4 on a mass of 0.4 gives 1 m/s, and must also wake the ball.
    ball.impulse({0.4f, 0, 0});
    EXPECT_FALSE(ball.at_rest());
    EXPECT_NEAR(ball.velocity().x, 1, 1e-4f);
    run(c, 1);
    EXPECT_GT(ball.position().x, 0.5f);
    // Rolling towards +x turns it negatively about z; at 1 m/s without slip it would be -10 rad/s.
    EXPECT_LT(ball.angular_velocity().z, -3) << "it rolls";
}

TEST(Rigid, StacksRest) {
    Course c;
    c.floor();
    std::vector<RigidBody*> boxes;
    // The boxes are 0.4 high and start with gaps of 1 cm, so the pile first has to settle; box 7
    // goes from 3.08 to 3.0.
    for (int i = 0; i < 8; ++i)
        boxes.push_back(&rigid(c, box_shape({0.6f, 0.4f, 0.6f}), {0, 0.21f + 0.41f * float(i), 0}, 10));
    for (RigidBody* box : boxes) box->set_layers(1, 1);
    run(c, 4);
    for (size_t i = 0; i < boxes.size(); ++i) {
        EXPECT_NEAR(boxes[i]->position().y, 0.2f + 0.4f * float(i), 0.02f);
        EXPECT_LT(flat_distance(boxes[i]->position(), Vec3(0)), 0.05f);
        EXPECT_TRUE(boxes[i]->at_rest());
    }
    // The others are asleep by now, so taking away the lowest must wake them. Box 1 then drops
    // from 0.6 to 0.2.
    boxes[0]->free();
    run(c, 2);
    EXPECT_NEAR(boxes[1]->position().y, 0.2f, 0.02f) << "what lay on it falls";
}

TEST(Rigid, HullsAndMeshesHaveNoVisibleMargin) {
    Course c;
    c.game.root().add<StaticBody>().add_shape(
        triangle_shape({{-9, 0, -9}, {9, 0, -9}, {9, 0, 9}, {-9, 0, 9}}, {0, 1, 2, 0, 2, 3}));
    // A disc 6 cm high with its middle at 0.03, so its top is at 0.06.
    c.game.root().add<StaticBody>().add_shape(cylinder_shape(2, 0.06f), {Mat3(1), {20, 0.03f, 0}});
    for (float x : {0.0f, 20.0f})
        for (ShapePtr shape :
             {box_shape({0.3f, 0.2f, 0.3f}), cylinder_shape(0.2f, 0.2f), sphere_shape(0.1f)}) {
            RigidBody& body = rigid(c, shape, {x, 0.3f, 0});
            run(c, 2);
            // The three shapes are each 0.2 high, so one height fits them all: 0.1 on the mesh and
            // 0.16 on the disc.
            EXPECT_NEAR(body.position().y, 0.1f + (x > 0 ? 0.06f : 0), 0.004f)
                << int(shape->kind) << " at " << x;
            // It has to be gone at once, because the next shape is put in the same place before
            // another step runs.
            body.free_now();
        }
}

// A grenade thrown hard at a panel of 6 cm, from all distances: none may come out behind it.
TEST(Rigid, ThrownGrenadesDoNotPassThroughPanels) {
    for (float speed : {15.0f, 30.0f, 75.0f}) {
        Course c;
        c.floor();
        c.box({20, 6, 0.06f}, {0, 3, -5});
        std::vector<RigidBody*> all;
        for (int i = 0; i < 40; ++i) {
            // Each starts 3.7 cm farther back than the last. At 75 m/s a step covers 1.25 m, so
            // the steps end at many different distances from the panel, before, in and beyond its
            // 6 cm.
            RigidBody& grenade =
                rigid(c, sphere_shape(0.07f), {-8 + 0.4f * float(i), 1.5f, 0.037f * float(i)}, 0.45f);
            grenade.continuous = true, grenade.bounce = 0.3f;
            grenade.set_velocity({0, 1, -speed});
            all.push_back(&grenade);
        }
        run(c, 2);
        int through = 0;
        for (RigidBody* grenade : all) through += grenade->position().z < -5;
        EXPECT_EQ(through, 0) << speed;
    }
}

// Bodies that are far from all rigid ones take no part in the simulation until one of them comes to the other.
TEST(Rigid, MeetsWhateverComesFromAfar) {
    for (const bool leaf_moves : {false, true}) {
        SCOPED_TRACE(leaf_moves ? "a leaf pushes a sleeping ball" : "a ball flies against a leaf");
        Course c;
        c.floor();
        AnimatedBody& leaf = c.game.root().add<AnimatedBody>();
        leaf.add_shape(box_shape({0.1f, 2, 4}), {Mat3(1), {0, 1, 0}});
        leaf.set_position({-10, 0, 0});
        RigidBody& ball = rigid(c, sphere_shape(0.25f), {0, 0.25f, 0});
        run(c, 4);
        ASSERT_TRUE(ball.at_rest());
        if (!leaf_moves) ball.set_velocity({-15, 3, 0});
        for (int i = 0; i < 240; ++i) {
            // The leaf goes 5 cm a step, from -10 to 1.95, and so passes the place where the ball
            // sleeps.
            if (leaf_moves) leaf.set_position({-10 + 0.05f * float(i), 0, 0});
            run(c, kStep);
        }
        // Pushed along or bounced back, the ball must still be on the side where it began.
        EXPECT_GT(ball.position().x, leaf.position().x);
    }
}

TEST(Rigid, ReportsTheFirstTouchAfterTheStep) {
    Course c;
    c.floor().name = "floor";
    RigidBody& grenade = rigid(c, sphere_shape(0.07f), {0, 1, 0}, 0.45f);
    grenade.reports_contacts = true, grenade.bounce = 0.5f, grenade.linear_damping = 0;
    std::vector<std::string> others;
    grenade.touched.connect(grenade, [&](Body& other, Vec3 point, Vec3 normal) {
        others.push_back(other.name);
        EXPECT_NEAR(point.y, 0, 0.01f);
        EXPECT_NEAR(normal.y, 1, 0.01f);
        // Freeing the grenade at the third touch also ends the list, so exactly three names are
        // expected. That touch comes after about 1.1 s, well within the 3 s.
        if (others.size() == 3) {  // making and freeing bodies in it is safe
            rigid(c, sphere_shape(1), {5, 5, 5});
            grenade.free();
        }
    });
    run(c, 3);
    EXPECT_EQ(others, std::vector<std::string>(3, "floor")) << "once for each bounce";
}

TEST(Rigid, FrozenOnesStayMoveByPlacementAndForgetTheirSpeed) {
    Course c;
    RigidBody& body = rigid(c, box_shape({1, 1, 1}), {0, 5, 0});
    body.set_layers(1, 1);
    // Given before freezing, so that the zero speed read after the thaw shows it was forgotten.
    body.set_velocity({3, 0, 0});
    body.set_frozen(true);
    run(c, 0.5f);
    EXPECT_EQ(body.position(), Vec3(0, 5, 0));
    RigidBody& passenger = rigid(c, box_shape({0.5f, 0.5f, 0.5f}), {0, 5.8f, 0});
    for (int i = 0; i < 60; ++i) {
        // After 60 steps the body is at x 0.6 and y 5.6, and the passenger's centre belongs 0.5 +
        // 0.25 above that.
        body.set_position(body.position() + Vec3(0.01f, 0.01f, 0));
        run(c, kStep);
    }
    EXPECT_NEAR(passenger.position().y, 5.6f + 0.75f, 0.05f);
    EXPECT_NEAR(passenger.position().x, 0.6f, 0.15f) << "carried, but for the slip at the start";
    body.set_frozen(false);
    EXPECT_EQ(body.velocity(), Vec3(0));
    run(c, 0.5f);
    EXPECT_LT(body.position().y, 5);
}

TEST(Rigid, TurnsAboutItsOwnCentreOfMass) {
    Course c;
    c.world.set_gravity(0);
    RigidBody& body = rigid(c, box_shape({2, 1, 4}), {10, 0, 0}, 100);
    body.center_of_mass = {0, -0.4f, 1}, body.angular_damping = 0, body.linear_damping = 0;
    run(c, kStep);
    // The centre of mass is at (10, -0.4, 1), and this upward force passes straight through it.
    // 6000 on 100 kg for 1/60 s gives 1 m/s.
    body.push({0, 6000, 0}, {10, 0, 1});
    run(c, kStep);
    EXPECT_NEAR(body.velocity().y, 1, 1e-3f);
    EXPECT_LT(glm::length(body.angular_velocity()), 1e-3f) << "a push through the centre turns nothing";
    run(c, kStep);
    EXPECT_NEAR(body.velocity().y, 1, 1e-3f) << "a force acts for one step";
    body.set_velocity(Vec3(0));
    // Half a turn in the second. The body's origin lies 1 m behind the centre of mass in z and
    // must come out 1 m before it, at z 2.
    body.set_angular_velocity({0, kPi, 0});
    body.set_position({10, 0, 0});
    run(c, 1);
    EXPECT_LT(glm::distance(body.world()(body.center_of_mass), {10, -0.4f, 1}), 0.02f);
    EXPECT_LT(glm::distance(body.position(), {10, 0, 2}), 0.05f) << "half a turn";
    EXPECT_LT(glm::distance(body.velocity_at({10, 0, 2}), {kPi, 0, 0}), 0.05f);
}

TEST(Rigid, ExceptionsComeAndGo) {
    Course c;
    StaticBody& floor = c.floor();
    RigidBody& body = rigid(c, box_shape({1, 1, 1}), {0, 0.5f, 0});
    run(c, 0.5f);
    body.ignore(floor);
    // A resting body may be asleep and would not notice that its floor no longer counts.
    body.wake();
    run(c, 0.2f);
    EXPECT_LT(body.position().y, 0.4f);
    // Lifted out of the floor and stopped before the floor counts again; otherwise it would start
    // deep inside it.
    body.set_position({0, 0.5f, 0});
    body.set_velocity(Vec3(0));
    body.ignore(floor, false);
    run(c, 0.5f);
    EXPECT_NEAR(body.position().y, 0.5f, 0.02f);
}

}  // namespace
}  // namespace engine
