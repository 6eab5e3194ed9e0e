/*
 * Sends walkers through small scenes of boxes, ramps and meshes and judges them by where they end
 * up and by how smoothly they got there. A test builds a Course, adds a walker, and then either
 * runs it for some seconds or turns the game step by step while it moves something else. Each step
 * leaves a record in the walker's track, sixty to the second, so an index into it is a time: 180
 * is three seconds in. Checks begin some records late to leave out landing and starting.
 * Direction, speed and jumps are changed between runs, and the same walker carries on from where
 * it stands.
 */
#include <gtest/gtest.h>

#include "engine/base/rng.h"
#include "tests/engine/physics/course.h"

namespace engine {
namespace {

// The game's tree owns the walker, so the reference holds until the walker is freed or the course
// ends. The direction may have any length but zero, since it is normalised here.
Walker& walker(Course& c, Vec3 at, Vec3 direction = {0, 0, -1}, float speed = 4) {
    Walker& w = c.game.root().add<Walker>();
    w.set_position(at);
    w.direction = normalise(direction), w.speed = speed;
    return w;
}

// What a player would see as a stutter: the height's second difference, leaving out what the view smooths.
float worst_jolt(const Walker& w, size_t from = 20) {
    float worst = 0;
    // Even climbing gives zero, whatever the slope, while heights of 0, 0 and 0.05 give 0.05. Two
    // records before the first are read, so from must be at least 2; a track that is no longer
    // than from yields 0 and would pass any upper limit.
    for (size_t i = from; i < w.track.size(); ++i) {
        if (w.track[i].lifted > 0 || w.track[i - 1].lifted > 0) continue;
        worst = std::max(worst, std::abs(w.track[i].at.y - 2 * w.track[i - 1].at.y + w.track[i - 2].at.y));
    }
    return worst;
}

// Measured in space, height included, so on a slope it is the speed along the slope. Needs i to be
// at least 1.
float speed_at(const Walker& w, size_t i) { return glm::distance(w.track[i].at, w.track[i - 1].at) / kStep; }

TEST(Mover, WalksSlopesAtConstantSpeedUpTo50Degrees) {
    // The limit lies between the last two: 49 degrees must be walked up and down, 51 must stop the
    // walker like a wall.
    for (float degrees : {20.0f, 40.0f, 49.0f, 51.0f}) {
        SCOPED_TRACE(degrees);
        Course c;
        c.floor();
        c.ramp(degrees, -2);
        Walker& up = walker(c, {0, 0, 0});
        run(c, 3.5f);
        if (degrees > 50) {
            EXPECT_LT(up.track.back().at.y, 0.02f);
            EXPECT_TRUE(up.is_on_wall());
            continue;
        }
        EXPECT_NEAR(up.track.back().at.y, 3, 0.02f);
        // The one that has arrived takes no part in the second run, so its track stays that of the
        // climb.
        up.set_steps(false);
        // The ramp begins at z = -2 and is 3 / tan(degrees) long for its 3 m of height, so this is
        // 2 m beyond its upper edge. It stands a metre to the side of the first one's path.
        Walker& down = walker(c, {1, 3, -4 - 3 / std::tan(radians(degrees))}, {0, 0, 1});
        run(c, 3.5f);
        EXPECT_NEAR(down.track.back().at.y, 0, 0.02f);
        for (const Walker* w : {&up, &down}) {
            EXPECT_LT(worst_jolt(*w), 0.07f);
            int on_slope = 0;
            for (size_t i = 20; i < w->track.size(); ++i) {
                const auto& m = w->track[i];
                EXPECT_TRUE(m.on_floor);
                // Near both ends of the ramp the path bends, which changes the distance covered in
                // a step, so the speed is compared between these heights alone.
                if (m.at.y < 0.3f || m.at.y > 2.7f) continue;
                ++on_slope;
                EXPECT_NEAR(speed_at(*w, i), 4, 0.02f);
                EXPECT_NEAR(glm::length(m.velocity), 4, 0.001f);
                // The velocity stays level with its full length of 4 while the position climbs or
                // sinks: the slope is followed by the movement and does not show in the velocity.
                EXPECT_NEAR(m.velocity.y, 0, 1e-6f);
            }
            // Guards against a loop that skipped everything. At 49 degrees the 2.4 m of height
            // between the bounds are 3.2 m of way, or about 48 steps.
            EXPECT_GT(on_slope, 20);
        }
    }
}

TEST(Mover, StaysWhereItStandsOnASlope) {
    Course c;
    c.floor();
    c.ramp(45, -2);
    // The ramp is 1.5 m high here, so the walker first drops half a metre. The first second is for
    // landing, and the five after it must not let it creep by a millimetre.
    Walker& w = walker(c, {0, 2, -3.5f}, {0, 0, -1}, 0);
    run(c, 1);
    Vec3 settled = w.track.back().at;
    run(c, 5);
    EXPECT_LT(glm::distance(w.track.back().at, settled), 1e-3f);
    EXPECT_TRUE(w.is_on_floor());
}

TEST(Mover, ClimbsStepsUpTo38CentimetresAtFullSpeed) {
    for (float speed : {1.3f, 4.0f, 6.56f})
        for (float height : {0.1f, 0.2f, 0.38f, 0.4f}) {
            SCOPED_TRACE(testing::Message() << height << " m at " << speed);
            Course c;
            c.floor();
            // The top is at height and the front at z = -2, a metre ahead. The walker meets it at
            // a slant, so its sideways motion has to survive the step as well.
            c.box({20, 2, 20}, {0, height - 1, -12});
            Walker& w = walker(c, {0.3f, 0, -1}, {0.3f, 0, -1}, speed);
            run(c, 2);
            // 0.4 m is just too much, and the walker must stay down rather than creep up part of
            // the way.
            if (height > 0.38f) {
                EXPECT_LT(w.track.back().at.y, 0.02f);
                continue;
            }
            EXPECT_NEAR(w.track.back().at.y, height, 0.01f);
            // The allowance grows with speed, as a faster walker gains more height in one step:
            // 0.05 m at 4 m/s, but 0.023 m at 1.3.
            EXPECT_LT(worst_jolt(w), 0.04f * speed / 4 + 0.01f);
            for (size_t i = 20; i < w.track.size(); ++i) EXPECT_GT(speed_at(w, i), speed * 0.6f) << i;
            EXPECT_LE(w.step_ups, 1);
        }
}

TEST(Mover, ClimbsStairsAlongTheirWalls) {
    for (float degrees : {0.0f, 5.0f, 20.0f, 45.0f})
        for (float side : {-1.0f, 1.0f}) {
            SCOPED_TRACE(testing::Message() << degrees * side << " degrees");
            constexpr int kSteps = 10;
            Course c;
            c.floor();
            for (int i = 0; i < kSteps; ++i) {
                const float top = 0.2f * float(i + 1);
                // Each box reaches down to the ground, so there are no gaps under the treads. The
                // first front is at z = -1.85 and the last back at -4.85, where the landing of the
                // same height as the top step joins on.
                c.box({2, top, 0.3f}, {0, top / 2, -2 - 0.3f * float(i)});
            }
            c.box({2, 2, 6}, {0, 1, -2 - 0.3f * kSteps - 2.85f});
            // The inner faces are at x = -1 and 1, flush with the sides of the stairs. The walker
            // heads for the nearer one and has to climb while it is pressed against it.
            for (float x : {-1.2f, 1.2f}) c.box({0.4f, 6, 12}, {x, 3, -4});
            const float angle = radians(degrees) * side;
            Walker& w = walker(c, {0.6f * side, 0, 0}, {std::sin(angle), 0, -std::cos(angle)}, 4);
            // Time for 5 m along the stairs, which takes longer the more it is turned to the wall,
            // and one second to spare. At 45 degrees that is 5 / 2.83 + 1, or about 2.8 s.
            run(c, 5 / (4 * std::cos(angle)) + 1);
            EXPECT_NEAR(w.track.back().at.y, 2, 0.01f);
        }
}

TEST(Mover, ComesDownKerbsWithoutLosingTheFloor) {
    Course c;
    c.floor();
    // The kerb is 0.28 m high and ends at z = 0. The walker begins 2 cm above it, so the first few
    // records may be without a floor.
    c.box({6, 2, 20}, {0, 0.28f - 1, 10});
    Walker& w = walker(c, {0, 0.3f, 2});
    run(c, 1.5f);
    EXPECT_NEAR(w.track.back().at.y, 0, 0.01f);
    for (size_t i = 5; i < w.track.size(); ++i) EXPECT_TRUE(w.track[i].on_floor) << i;
}

TEST(Mover, RunsDownStairsWithoutLosingTheFloor) {
    // Height and depth of a step, in metres.
    for (Vec2 step : {Vec2(0.2f, 0.3f), Vec2(0.17f, 0.29f), Vec2(0.22f, 0.28f)})
        for (float speed : {1.3f, 4.0f, 5.2f, 6.56f}) {
            SCOPED_TRACE(testing::Message() << step.x << " x " << step.y << " m at " << speed);
            constexpr int kSteps = 20;
            Course c;
            c.floor();
            for (int i = 0; i < kSteps; ++i) {
                // The topmost step is 6 m deep to give a run-up. The other treads follow from z =
                // -0.01 downwards, each flush with the one before: its middle is half a tread
                // further on than the edge above it.
                float top = step.x * float(kSteps - i), deep = i == 0 ? 6 : step.y;
                c.box({4, top, deep}, {0, top / 2, -step.y * float(i) + (i == 0 ? 3 : step.y / 2) - 0.01f});
            }
            Walker& w = walker(c, {0, step.x * kSteps + 0.01f, 3}, {0, 0, -1}, speed);
            // 12 m of way at any speed: 3 to the edge, at most 6 down the stairs, and the rest on
            // the ground.
            run(c, 12 / speed);
            for (size_t i = 5; i < w.track.size(); ++i) ASSERT_TRUE(w.track[i].on_floor) << i;
            EXPECT_NEAR(w.track.back().at.y, 0, 0.01f);
            float way = flat_distance(w.track.back().at, w.track[5].at);
            // Way over the ground against what the speed promises for the same number of steps.
            // There are size - 6 of them between record 5 and the last. On stairs the walker may
            // be 6 % off, but must neither be braked by the edges nor thrown ahead.
            EXPECT_NEAR(way / (speed * float(w.track.size() - 6) * kStep), 1, 0.06f);
        }
}

TEST(Mover, RunsOffALedgeInAnArc) {
    Course c;
    c.floor();
    c.box({6, 2, 20}, {0, 2, 10});
    Walker& w = walker(c, {0, 3, 2}, {0, 0, -1}, 5.2f);
    run(c, 1.5f);
    // At record 20 it has gone about 1.7 of the 2 m to the edge, so it is still on the ledge.
    // Neither search has a bound: the run must be long enough for it to leave and to land.
    size_t left = 20;
    while (w.track[left].on_floor) ++left;
    size_t landed = left;
    while (!w.track[landed].on_floor) ++landed;
    // A free fall from 3 m at 15 m/s² takes the root of 2 * 3 / 15, about 0.63 s. A walker pulled
    // down to the floor at the edge would land sooner.
    EXPECT_NEAR(float(landed - left) * kStep, std::sqrt(2 * 3 / 15.0f), 0.05f);
    for (size_t i = left; i < landed; ++i) EXPECT_NEAR(w.track[i].velocity.z, -5.2f, 0.01f);
}

// A corridor of boxes that stand flush, and one whose boxes are a little off: nothing may be caught on their
// seams.
TEST(Mover, GlidesAlongSeams) {
    for (float off : {0.0f, 0.002f})
        for (float degrees : {5.0f, 30.0f, 60.0f}) {
            SCOPED_TRACE(testing::Message() << degrees << " degrees, " << off * 1000 << " mm off");
            Course c;
            Rng rng(7);
            for (int i = -2; i < 60; ++i) {
                c.box({2, 1, 0.5f}, {0, -0.5f + off * float(rng.real(-1, 1)), -0.5f * float(i)});
                // The wall is two rows of boxes, so it has a level seam at 1.5 m besides the
                // upright ones. Its face is at x = 0.75.
                c.box({0.5f, 1.5f, 0.5f}, {1 + off * float(rng.real(-1, 1)), 0.75f, -0.5f * float(i)});
                c.box({0.5f, 1.5f, 0.5f}, {1 + off * float(rng.real(-1, 1)), 2.25f, -0.5f * float(i)});
            }
            Walker& w =
                walker(c, {0, 0.01f, 0}, {std::sin(radians(degrees)), 0, -std::cos(radians(degrees))});
            run(c, 4);
            float along = 4 * std::cos(radians(degrees));
            EXPECT_LT(worst_jolt(w), 0.004f);
            // By now it is sliding along the wall even at 5 degrees: it has 0.4 m to go sideways
            // at 0.35 m/s, which takes little more than a second. From then on just the part of
            // its speed along the corridor is left, 2 m/s at 60 degrees.
            for (size_t i = 120; i < w.track.size(); ++i) {
                ASSERT_TRUE(w.track[i].on_floor) << i;
                ASSERT_GT(speed_at(w, i), along * (off > 0 ? 0.9f : 0.99f)) << i;
            }
            // A seam that sticks out by millimetres must be glided over and not be climbed as a
            // step.
            EXPECT_EQ(w.step_ups, 0);
        }
}

TEST(Mover, FollowsAHillOfTriangles) {
    auto height = [](float x, float z) {
        return 1.5f * std::sin(x * 0.35f) * std::cos(z * 0.3f) + 0.3f * std::sin(z * 0.9f);
    };
    constexpr int kCells = 60;
    std::vector<Vec3> points;
    std::vector<uint32_t> indices;
    for (int z = 0; z <= kCells; ++z)
        for (int x = 0; x <= kCells; ++x)
            points.push_back({x - 30.0f, height(float(x) - 30, float(z) - 30), z - 30.0f});
    for (uint32_t z = 0; z < kCells; ++z)
        for (uint32_t x = 0; x < kCells; ++x) {
            // Points lie in rows of kCells + 1, so d and e are the points below a and b in the
            // next row. The cell is split along b to d, and both triangles go round the same way.
            uint32_t a = z * (kCells + 1) + x, b = a + 1, d = a + kCells + 1, e = d + 1;
            indices.insert(indices.end(), {a, b, d, b, e, d});
        }
    for (float angle = 0; angle < 6; angle += 0.7f) {
        SCOPED_TRACE(angle);
        Course c;
        c.game.root().add<StaticBody>().add_shape(triangle_shape(points, indices));
        // In 4 s it covers about 21 m, so it stays on the mesh, which reaches 30 m from the
        // middle.
        Walker& w = walker(c, {0, height(0, 0) + 0.2f, 0}, {std::sin(angle), 0, std::cos(angle)}, 5.2f);
        run(c, 4);
        EXPECT_LT(worst_jolt(w), 0.04f);
        for (size_t i = 20; i < w.track.size(); ++i) {
            ASSERT_TRUE(w.track[i].on_floor) << i;
            ASSERT_NEAR(speed_at(w, i), 5.2f, 0.5f) << i;
            // From a metre above its feet to a metre below them, without the walker itself. Feet
            // on the ground give a distance of 1; less means that it has sunk in, more that it
            // floats.
            Hit ground = c.world.ray(w.track[i].at + kUp, w.track[i].at - kUp, {.self = &w});
            ASSERT_NEAR(ground.distance, 1, 0.12f) << i;
        }
    }
}

TEST(Mover, JumpsAndLands) {
    Course c;
    c.floor();
    // Its underside is at 2.4 m and it begins at z = -6. The first jump is over at about -5.2, so
    // it has free air, and the second starts at -6.8 and stays below the ceiling.
    c.box({4, 0.2f, 4}, {0, 2.5f, -8});  // a ceiling further on
    Walker& w = walker(c, {0, 0, 0}, {0, 0, -1}, 4);
    run(c, 0.5f);
    size_t start = w.track.size();
    w.jumps = true;
    run(c, 0.8f);
    float top = 0, airborne = 0;
    for (size_t i = start; i < w.track.size(); ++i)
        top = std::max(top, w.track[i].at.y), airborne += w.track[i].on_floor ? 0 : kStep;
    EXPECT_NEAR(top, 0.875f, 0.01f);
    // Up and down again over 0.875 m at 15 m/s² takes 2 * sqrt(2 * 0.875 / 15), or 0.68 s.
    EXPECT_NEAR(airborne, 0.67f, 0.04f);
    EXPECT_TRUE(w.is_on_floor());
    run(c, 0.4f);
    start = w.track.size();
    w.jumps = true;
    run(c, 0.7f);
    top = 0;
    for (size_t i = start; i < w.track.size(); ++i) top = std::max(top, w.track[i].at.y);
    EXPECT_NEAR(top, 0.6f, 0.02f) << "its head meets the ceiling at 2.4 m";
    // Bumping its head takes the upward speed and must leave the forward one.
    EXPECT_NEAR(w.velocity.z, -4, 0.01f);
}

// Moves and turns by itself at a steady rate, so a test can change way and turned while it is
// under way.
struct Platform : AnimatedBody {
    Vec3 way{0}, turned{0};  // a second
    void step(float dt) override {
        set_position(position() + way * dt), set_rotation(rotation() + turned * dt);
    }
};

TEST(Mover, RidesOnWhatMovesAndIsNeverSunkInto) {
    struct Case {
        const char* name;
        Vec3 way, turned;  // a second
    };
    for (const Case& it : {Case{"up", {0, 2, 0}, {}}, Case{"down", {0, -3, 0}, {}},
                           Case{"along", {3, 0, 0}, {}}, Case{"round", {}, {0, 1, 0}}})
        for (bool platform_first : {true, false}) {
            SCOPED_TRACE(testing::Message() << it.name << platform_first);
            Course c;
            auto platform = make<Platform>();
            platform->add_shape(box_shape({4, 0.5f, 4}), {Mat3(1), {0, -0.25f, 0}});
            platform->set_position({0, 20, 0});
            // Kept because the tree takes over the ownership below and leaves the pointer empty.
            Platform* p = platform.get();
            if (platform_first) c.game.root().add(std::move(platform));
            // A metre off the middle, so that the turning platform carries it along an arc and
            // does not just spin it on the spot.
            Walker& w = walker(c, {1, 20, 0}, {0, 0, -1}, 0);
            if (!platform_first) c.game.root().add(std::move(platform));
            run(c, 0.3f);
            p->way = it.way, p->turned = it.turned;
            // Where it stands as seen from the platform. However that moves or turns, this must
            // stay the same to a centimetre in each step.
            Vec3 there = p->world().inverse()(w.world_position());
            for (int i = 0; i < 60; ++i) {
                c.game.turn(kStep);
                ASSERT_TRUE(w.is_on_floor());
                ASSERT_LT(glm::distance(p->world().inverse()(w.world_position()), there), 0.01f) << i;
            }
            w.set_position({30, 0, 0});  // placed elsewhere, it is not dragged back
            c.game.turn(kStep);
            EXPECT_GT(w.position().x, 29.9f);
        }
}

TEST(Mover, KeepsTheSpeedOfItsFloorInTheAir) {
    for (bool platform_first : {true, false}) {
        SCOPED_TRACE(platform_first);
        Course c;
        c.floor();
        auto platform = make<Platform>();
        // Raised within the body, so the top is 2 m above the platform's position and the walker
        // begins on it.
        platform->add_shape(box_shape({4, 0.5f, 4}), {Mat3(1), {0, 1.75f, 0}});
        Platform* p = platform.get();
        if (platform_first) c.game.root().add(std::move(platform));
        Walker& w = walker(c, {0, 2, 0}, {0, 0, -1}, 0);
        if (!platform_first) c.game.root().add(std::move(platform));
        run(c, 0.2f);
        p->way = {12, 0, 0};
        run(c, 0.5f);
        // Both keep moving, so the offset between them is what is compared. In the air it stays
        // the same only if the walker took the platform's 12 m/s with it.
        const Vec3 stood = w.position() - p->position();
        w.jumps = true;
        run(c, 0.4f);
        EXPECT_FALSE(w.is_on_floor());
        EXPECT_LT(flat_distance(w.position() - p->position(), stood), 0.01f);
        run(c, 0.4f);
        EXPECT_TRUE(w.is_on_floor());
        EXPECT_LT(flat_distance(w.position() - p->position(), stood), 0.02f);  // it brakes for one step
        // On a floor the velocity is its own, without that of the floor: it stands still here
        // while both move at 12 m/s. Once it has left the platform, as below, the 12 are part of
        // it.
        EXPECT_LT(glm::length(w.velocity), 0.01f);

        w.speed = 4;  // over the edge
        // The edge is 2 m away, half a second at this speed. The bound makes a walker that never
        // leaves fail below instead of looping for ever.
        for (int i = 0; i < 60 && w.is_on_floor(); ++i) c.game.turn(kStep);
        run(c, 0.2f);
        EXPECT_FALSE(w.is_on_floor());
        EXPECT_NEAR(w.velocity.x, 12, 0.01f);
    }
}

TEST(Mover, IsPushedOutOfTheWayByADoor) {
    Course c;
    c.floor();
    Walker& w = walker(c, {0, 0, 0}, {0, 0, -1}, 0);
    AnimatedBody& wall = c.game.root().add<AnimatedBody>();
    wall.set_layers(8, 0);
    wall.add_shape(box_shape({2, 2, 0.1f}), {Mat3(1), {0, 1, 0}});
    for (int i = 0; i < 60; ++i) {
        // The door comes through the walker's place at 3 cm a step and ends at z = -0.77.
        wall.set_position({0, 0, 1 - float(i) * 0.03f});
        c.game.turn(kStep);
        // Half the door and the walker's radius are 0.05 + 0.35 = 0.4 m. It may stick in by a
        // centimetre and lag behind by one stride of the door, and it must not escape upwards.
        EXPECT_LT(w.position().z, wall.position().z - 0.39f + 0.031f);
        EXPECT_LT(w.position().y, 0.01f);
    }
}

// Each of two players is moved on a machine of its own, which shows the other as of a moment ago.
TEST(Mover, TwoInTheSamePlacePartThoughEachIsMovedElsewhere) {
    constexpr int kLate = 8;  // [steps]
    struct Machine : Course {
        // Made before the constructor's body runs, which works because the Course it needs is a
        // base and so is complete by then.
        Walker& own = walker(*this, {0, 0, 0}, {0, 0, -1}, 0);
        AnimatedBody& other = game.root().add<AnimatedBody>();
        explicit Machine(uint64_t seed) {
            game.fx_rng.set_state(seed);
            floor();
            other.set_layers(8, 0);
            other.add_shape(capsule_shape(0.35f, 1.8f), {Mat3(1), {0, 0.9f, 0}});
        }
        Vec3 late() const {
            // With 10 records this is index 2, with fewer than 8 the oldest there is. It needs at
            // least one, which the turn before the first call provides.
            return own.track[own.track.size() - std::min<size_t>(own.track.size(), kLate)].at;
        }
    };
    for (uint64_t seed = 0; seed < 20; ++seed) {
        // Seeds differ within a pair: both start at the same point with the same settings, and
        // from equal states they would do the same thing and stay together.
        Machine ana(2 * seed), bia(2 * seed + 1);
        for (int i = 0; i < 240; ++i) {
            // Both are moved before either is shown the other's new place, so neither machine has
            // an advantage.
            for (Machine* it : {&ana, &bia}) it->game.turn(kStep);
            ana.other.set_position(bia.late()), bia.other.set_position(ana.late());
        }
        const Vec3 a = ana.own.position(), b = bia.own.position();
        // The two radii add up to 0.7 m, so a little overlap is let pass. The sum below catches a
        // pair that is flung apart.
        EXPECT_GT(flat_distance(a, b), 0.6f) << seed;
        EXPECT_LT(glm::length(a) + glm::length(b), 4) << seed;
    }
}

TEST(Mover, IsNotSqueezedThroughAWall) {
    Course c;
    c.floor();
    // Only 6 cm thick, less than two strides of the door. The near face is at z = 0.03, and with a
    // radius of 0.35 the walker cannot get closer than 0.38.
    c.box({6, 3, 0.06f}, {0, 1.5f, 0});
    Walker& w = walker(c, {0, 0, 0.5f}, {0, 0, 1}, 0);
    AnimatedBody& door = c.game.root().add<AnimatedBody>();
    door.set_layers(8, 0);
    door.add_shape(box_shape({3, 3, 0.1f}), {Mat3(1), {0, 1.5f, 0}});
    for (float z = 1.5f; z > 0.1f; z -= 0.03f) {
        door.set_position({0, 0, z});
        c.game.turn(kStep);
        // There is no room between door and wall, so something has to give. It must be the door
        // that passes through the walker, never the walker that goes through the wall or up.
        ASSERT_GT(w.position().z, 0.37f);
        ASSERT_LT(w.position().y, 0.01f);
    }
    w.speed = 4;  // and once the door has passed, it can go on
    run(c, 1);
    EXPECT_GT(w.position().z, 2);
}

TEST(Mover, TestsWithoutMoving) {
    Course c;
    c.floor();
    StaticBody& wall = c.box({4, 4, 1}, {0, 2, -3});
    Walker& w = walker(c, {0, 0, 0}, {0, 0, -1}, 0);
    run(c, 0.2f);
    Vec3 before = w.position();
    auto blocked = w.test({0, 0, -5});
    ASSERT_TRUE(blocked);
    // The wall's face is 2.5 m away, less the radius of 0.35. That is also why a test over 2 m
    // below finds nothing.
    EXPECT_NEAR(blocked.travelled, 2.15f, 0.01f);
    EXPECT_LT(glm::distance(blocked.normal, {0, 0, 1}), 1e-4f);
    EXPECT_EQ(blocked.body, &wall);
    EXPECT_FALSE(w.test({0, 0, -2}));
    // With two arguments the first is where the test begins and the second the motion: from 3 m up
    // it falls 3 m to the floor.
    EXPECT_NEAR(w.test({0, 3, 0}, {0, -9, 0}).travelled, 3, 0.01f);
    w.ignore(wall);
    EXPECT_FALSE(w.test({0, 0, -5}));
    EXPECT_EQ(w.position(), before);
}

TEST(Mover, ChangesItsHeightAtOnce) {
    Course c;
    c.floor();
    c.box({4, 1, 4}, {0, 1.7f, -5});  // a way below it, 1.2 m high
    Walker& w = walker(c, {0, 0, 0});
    run(c, 1.5f);
    // The low way begins at z = -3 and a standing walker is too tall for it, so it is stopped a
    // radius before it.
    EXPECT_NEAR(w.position().z, -2.65f, 0.01f);
    EXPECT_FALSE(w.fits({0, 0, -5}, 1.8f));
    EXPECT_TRUE(w.fits({0, 0, -5}, 1.15f));
    w.set_height(1.15f);
    // No turn lies between the change and this ray. At 1.5 m it would still meet the old height,
    // since the walker is not left out of it.
    EXPECT_FALSE(c.world.ray({5, 1.5f, w.position().z}, {-5, 1.5f, w.position().z}));
    run(c, 0.5f);
    EXPECT_LT(w.position().z, -4);
    EXPECT_TRUE(w.is_on_floor());
}

TEST(Mover, HasNoFloorWhileItDoesNotCollide) {
    Course c;
    c.floor();
    Walker& w = walker(c, {0, 0, 0}, {0, 0, -1}, 0);
    run(c, 0.2f);
    // From here its own steps do not run, so what it knows of its floor can change only through
    // the calls below.
    w.set_steps(false);
    w.set_position({0, 50, 0});
    EXPECT_TRUE(w.is_on_floor()) << "only placed, it keeps what it last felt";
    w.set_collides(false);
    EXPECT_TRUE(w.is_on_floor());
    run(c, kStep);
    EXPECT_FALSE(w.is_on_floor());
}

// Far bots move every 16th step by the summed time.
TEST(Mover, TakesLongStridesOverUnevenGround) {
    Course c;
    c.floor();
    c.ramp(35, -5);
    Walker& w = walker(c, {0, 0, 0});
    w.set_steps(false);
    w.velocity = {0, -1, 0};
    // One small move downwards lets it find the floor before the long ones begin.
    w.move(kStep);
    for (int i = 0; i < 12; ++i) {
        // Sixteen steps in one: about 1.07 m at a time, so twelve of them pass the ramp and end on
        // its top at 3 m. The speed must survive each bend of the ground, and the floor must be
        // found after each stride.
        w.velocity = Vec3(0, 0, -4) * 16.0f;
        w.move(kStep);
        EXPECT_TRUE(w.is_on_floor());
        EXPECT_NEAR(w.velocity.z, -64, 0.01f);
    }
    EXPECT_NEAR(w.position().y, 3, 0.02f);
}

// How often it is jolted one way and back.
int trembles(const Walker& w, size_t from) {
    int count = 0;
    auto jolt = [&](size_t i) { return w.track[i].at - 2.0f * w.track[i - 1].at + w.track[i - 2].at; };
    for (size_t i = from; i < w.track.size(); ++i)
        count += glm::dot(jolt(i), jolt(i - 1)) < 0 && glm::length(jolt(i)) > 1e-3f;
    return count;
}

TEST(Mover, StandsStillWhereACornerHoldsIt) {
    for (float angle : {30.0f, 60.0f, 90.0f, 120.0f, 150.0f})  // between the walls
        for (float overhang : {0.0f, 20.0f, 35.0f})
            for (float aside : {-0.5f, -0.1f, 0.0f, 0.4f}) {
                SCOPED_TRACE(testing::Message() << angle << ' ' << overhang << ' ' << aside);
                Course c;
                c.floor();
                for (float side : {-1.0f, 1.0f}) {
                    const float turned = side * radians(90 - angle / 2);
                    const Vec3 normal = from_euler({0, turned, 0}) * Vec3(0, 0, 1);
                    // The box is 2 m thick and its middle lies one metre behind the corner point
                    // at z = -4, so without a tilt both faces pass through that point.
                    c.box({20, 6, 2}, Vec3(0, 0, -4) - normal, {-radians(overhang), turned, 0});
                }
                // Scaled so that an aside of 1 would head straight into one wall and -1 into the
                // other. Everything between presses on both, so the corner must hold it. For 90
                // degrees and -0.5 that is 27 degrees off the middle, where the walls' own
                // directions are 45 off.
                Walker& w = walker(c, {0.1f, 0, 0}, {aside / std::tan(radians(angle / 2)), 0, -1}, 5.2f);
                run(c, 4);
                EXPECT_LT(flat_distance(w.track[180].at, w.track.back().at), 0.02f);
                EXPECT_LT(trembles(w, 180), 3);
                w.direction = {0, 0, 1};
                run(c, 0.5f);
                // Record 239 is the last one before it turned round. Half a second at 5.2 m/s is
                // 2.6 m, so it may lose little to the walls.
                EXPECT_GT(w.position().z - w.track[239].at.z, 2);  // and nothing holds it back
            }
}

TEST(Mover, StandsStillBeforeASlopeThatIsTooSteep) {
    struct Case {
        float below, above;  // degrees
    };
    for (auto [below, above] : {Case{0, 51}, {0, 65}, {30, 51}, {48, 65}}) {
        SCOPED_TRACE(testing::Message() << above << " over " << below);
        Course c;
        c.floor();
        // The gentler ramp begins a metre earlier, so the walker is already on sloping ground when
        // it meets the steep one. Without it the steep one rises from the level floor.
        if (below > 0) c.ramp(below, -1);
        c.ramp(above, -2, 6);
        Walker& w = walker(c, {0, 0, 0}, {0.05f, 0, -1}, 5.2f);
        run(c, 3);
        EXPECT_LT(w.position().y, 3);
        EXPECT_LT(trembles(w, 120), 3);
    }
}

TEST(Mover, StandsStillWhereSteepGroundMeets) {
    struct Case {
        float heights[3][3];  // at every 3.5 m, from north to south
        float yaw;
        Vec2 from;
    };
    for (const Case& it :
         {Case{{{0.144f, -3.759f, -4.843f}, {4.168f, -0.112f, -2.903f}, {7.187f, 5.216f, 2.214f}},
               2.81f,
               {-2.32f, 0.45f}},
          Case{{{3.846f, 0.952f, -1.647f}, {2.388f, -0.191f, -2.591f}, {-1.507f, -3.14f, -5}},
               0.6f,
               {1.1f, 2.1f}},
          Case{{{4.664f, -1.979f, -4.69f}, {6.431f, 0.654f, -3.727f}, {7.432f, 4.554f, -1.111f}},
               1.81f,
               {-1.9f, 2.7f}}}) {
        SCOPED_TRACE(it.yaw);
        Course c;
        std::vector<Vec3> points;
        for (int z = 0; z < 3; ++z)
            for (int x = 0; x < 3; ++x)
                points.emplace_back(3.5f * float(x - 1), it.heights[z][x], 3.5f * float(z - 1));
        std::vector<uint32_t> triangles;
        // The first corner of each of the four cells. Points 2 and 5 end their rows and begin no
        // cell.
        for (uint32_t i : {0u, 1u, 3u, 4u})
            triangles.insert(triangles.end(), {i, i + 1, i + 3, i + 1, i + 4, i + 3});
        c.game.root().add<StaticBody>().add_shape(triangle_shape(points, triangles));
        const Vec3 way = from_yaw_forward(it.yaw), start(it.from.x, 0, it.from.y);
        // The heights stay within 8 m of zero, so a ray over 40 m finds the ground wherever the
        // walker is to start.
        const Hit ground = c.world.ray(start + 20.0f * kUp, start - 20.0f * kUp);
        Walker& w = walker(c, ground.point + 0.05f * kUp, way, 5.2f);
        run(c, 3);
        EXPECT_LT(trembles(w, 90), 3);
        w.direction = -way;
        run(c, 0.5f);
        EXPECT_GT(flat_distance(w.position(), w.track[179].at), 1);  // and nothing holds it back
    }
}

TEST(Mover, CreepsAlongAWallThatItNearlyFaces) {
    Course c;
    c.floor();
    c.box({20, 6, 2}, {0, 3, -3});
    Walker& w = walker(c, {0, 0, 0}, {0.07f, 0, -1});
    run(c, 4);
    // The share of its speed along the wall is about 0.28 m/s, or 1.1 m in 4 s. Whatever keeps it
    // still in a corner must not stop this slow slide.
    EXPECT_GT(w.position().x, 0.6f);
}

TEST(Mover, GlidesAlongSteepSlopesWhereverTheGroundLeads) {
    for (float rises : {0.0f, 15.0f, 30.0f, 45.0f})  // degrees, along the slope
        for (float slope : {52.0f, 70.0f, 90.0f})
            for (float into : {20.0f, 40.0f, 60.0f}) {
                SCOPED_TRACE(testing::Message() << rises << ' ' << slope << ' ' << into);
                Course c;
                const Vec3 turned{0, 0, -radians(rises)};
                // The middle is moved with the turn, so the top passes through the origin at any
                // angle. The ground rises towards -x, the way the walker goes.
                c.box({60, 1, 60}, from_euler(turned) * Vec3(0, -0.5f, 0), turned);
                const float angle = radians(slope);
                const Vec3 out{0, std::cos(angle), std::sin(angle)};
                // out is the direction the slope faces: at 90 degrees it is +z, an upright wall.
                // The box is 2 m thick, so its face passes through z = -2 on the ground line.
                c.box({80, 80, 2}, Vec3(0, 0, -2) - out, {angle - kPi / 2, 0, 0});
                const Vec3 way{-std::cos(radians(into)), 0, -std::sin(radians(into))};
                Walker& w = walker(c, {0, 0.3f, -0.5f}, way, 5.2f);
                run(c, 2);
                EXPECT_LT(trembles(w, 60), 3);
                EXPECT_LT(w.position().x, -2);
            }
}

// Wherever it is thrown, it comes to rest on something and can walk away.
TEST(Mover, GetsOutOfEveryCorner) {
    Course c;
    c.floor();
    Rng rng(11);
    // The list braces below evaluate their parts from left to right, so a seed gives the same pile
    // of boxes each time.
    auto real = [&](double a, double b) { return float(rng.real(a, b)); };
    for (int i = 0; i < 150; ++i) {
        Vec3 center{real(-6, 6), real(0, 1.5), real(-6, 6)}, size{real(0.3, 3), real(0.3, 3), real(0.3, 3)};
        c.box(size, center, {real(0, 3), real(0, 3), real(0, 3)});
    }
    int stuck = 0;
    for (int i = 0; i < 60; ++i) {
        Walker& w = walker(c, {real(-6, 6), 6, real(-6, 6)}, {1, 0, 0}, 0);
        run(c, 2);
        EXPECT_TRUE(w.is_on_floor()) << i;
        EXPECT_GT(w.position().y, -0.01f);
        w.speed = 4;
        Vec3 from = w.position();
        float furthest = 0;
        for (int way = 0; way < 8; ++way) {
            // Eight directions, 45 degrees apart, with a jump in each. The furthest point counts,
            // as a later direction may lead back to the start.
            w.direction = from_yaw_forward(float(way) * kPi / 4);
            w.jumps = true;
            run(c, 0.5f);
            furthest = std::max(furthest, flat_distance(w.position(), from));
        }
        stuck += furthest < 0.3f;
        // Gone before the next one is dropped, so no walker lands on or is blocked by an earlier
        // one.
        w.free_now();
    }
    EXPECT_EQ(stuck, 0);
}

}  // namespace
}  // namespace engine
