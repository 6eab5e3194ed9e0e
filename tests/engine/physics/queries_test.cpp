/*
 * Checks what rays, sweeps, overlaps and areas report, partly against numbers worked out by hand
 * and partly against a plain search. The questions go to the world of a Course, usually with no
 * turn in between, so they also show which changes count at once and which wait for the queue.
 * Layers and masks pick who can be found, and so keep groups of bodies apart in one world. Areas
 * work differently: they report through signals while the game turns, so those are collected in a
 * log.
 */
#include <gtest/gtest.h>

#include "engine/base/log.h"
#include "engine/base/rng.h"
#include "tests/engine/physics/course.h"

namespace engine {
namespace {

constexpr Transform at(Vec3 place) { return {Mat3(1), place}; }

TEST(Rays, FindTheNearestFaceOfEveryKindOfShape) {
    Course c;
    struct Case {
        const char* name;
        ShapePtr shape;
        Transform place;
        Vec3 from, to, point, normal;
    };
    // A roof with its ridge along z at a height of 1 and both sides at 45 degrees. It is hit from
    // above and from below.
    auto tent = triangle_shape({{-1, 0, 1}, {1, 0, 1}, {0, 1, 1}, {0, 1, -1}, {-1, 0, -1}, {1, 0, -1}},
                               {0, 2, 3, 0, 3, 4, 1, 3, 2, 1, 5, 3});
    float slant = std::sqrt(0.5f);
    const Case cases[] = {
        {"box", box_shape({2, 2, 2}), at({0, 0, 0}), {0, 5, 0}, {0, -5, 0}, {0, 1, 0}, {0, 1, 0}},
        {"box, turned",
         box_shape({2, 2, 2}),
         {from_yaw(kPi / 4), Vec3(0)},
         {0.1f, 0, 5},
         {0.1f, 0, -5},
         {0.1f, 0, 1.31421f},
         {slant, 0, slant}},
        {"box, doubled",
         box_shape({2, 2, 2}),
         {Mat3(2), Vec3(0, 1, 0)},
         {-9, 0, 0},
         {9, 0, 0},
         {-2, 0, 0},
         {-1, 0, 0}},
        {"sphere", sphere_shape(1), at({0, 2, 0}), {0, 2, 9}, {0, 2, -9}, {0, 2, 1}, {0, 0, 1}},
        {"capsule, side",
         capsule_shape(0.5f, 3),
         at({0, 0, 0}),
         {9, 0.9f, 0},
         {-9, 0.9f, 0},
         {0.5f, 0.9f, 0},
         {1, 0, 0}},
        {"capsule, cap",
         capsule_shape(0.5f, 3),
         at({0, 0, 0}),
         {0, 9, 0},
         {0, -9, 0},
         {0, 1.5f, 0},
         {0, 1, 0}},
        {"hull",
         cylinder_shape(1, 2, 4),
         at({0, 0, 0}),
         {0.2f, 9, 0.1f},
         {0.2f, 0, 0.1f},
         {0.2f, 1, 0.1f},
         {0, 1, 0}},
        {"mesh, outside",
         tent,
         at({0, 0, 0}),
         {0.5f, 9, 0},
         {0.5f, -9, 0},
         {0.5f, 0.5f, 0},
         {slant, slant, 0}},
        {"mesh, inside",
         tent,
         at({0, 0, 0}),
         {0.5f, 0, 0},
         {0.5f, 9, 0},
         {0.5f, 0.5f, 0},
         {-slant, -slant, 0}},
    };
    for (const Case& it : cases) {
        SCOPED_TRACE(it.name);
        StaticBody& body = c.game.root().add<StaticBody>();
        // Another one, so that the index says something.
        body.add_shape(box_shape({1, 1, 1}), at({50, 0, 0}));
        body.add_shape(it.shape, it.place);
        Hit hit = c.world.ray(it.from, it.to);
        EXPECT_EQ(hit.body, &body);
        EXPECT_EQ(hit.shape, 1);
        EXPECT_LT(glm::distance(hit.point, it.point), 1e-4f);
        EXPECT_LT(glm::distance(hit.normal, it.normal), 1e-4f);
        EXPECT_NEAR(hit.distance, glm::distance(it.from, it.point), 1e-4f);
        // Stopping at 99 % of the way must find nothing, so no other part of the shape lies before
        // the expected point.
        EXPECT_FALSE(c.world.ray(it.from, lerp(it.from, it.point, 0.99f)));
        // All cases sit around the origin, so each has to be gone before the next ray.
        body.free_now();
    }
}

// Many shapes in trees, moved, turned and scaled, against one shape at a time.
TEST(Rays, FindWhatASearchThroughAllFinds) {
    Course c;
    Rng rng(5);
    auto real = [&](double a, double b) { return float(rng.real(a, b)); };
    auto place = [&](float reach) {
        // Drawn one by one, since the order in which the arguments of a call are evaluated is not
        // fixed.
        float x = real(-reach, reach), y = real(-reach, reach);
        return Vec3(x, y, real(-reach, reach));
    };
    std::vector<StaticBody*> single;
    for (int b = 0; b < 20; ++b) {
        StaticBody& merged = c.game.root().add<StaticBody>();
        merged.set_layers(2, 0);
        // One factor for all axes, so that spheres remain spheres.
        merged.set_local({from_euler(place(3)) * real(0.5, 2), place(20)});
        for (int s = 0; s < 30; ++s) {
            Transform there{from_euler(place(3)), place(10)};
            ShapePtr shape =
                s % 3 ? box_shape({real(0.1, 3), real(0.1, 3), real(0.1, 3)}) : sphere_shape(real(0.1, 2));
            merged.add_shape(shape, there);
            StaticBody& alone = c.game.root().add<StaticBody>();
            // On no layer at first. The search below raises one body at a time to layer 4, while
            // the merged ones stay on 2, so neither ray can meet the other group.
            alone.set_layers(0, 0);
            // The body's own transform is applied here, so this one stands exactly where its twin
            // in the merged body does.
            alone.add_shape(shape, merged.world() * there);
            single.push_back(&alone);
        }
    }
    int hits = 0;
    for (int i = 0; i < 60; ++i) {
        Vec3 from = place(40), to = place(40);
        Hit hit = c.world.ray(from, to, {.mask = 2});
        Hit nearest;
        for (StaticBody* body : single) {
            body->set_layers(4, 0);
            Hit one = c.world.ray(from, to, {.mask = 4});
            body->set_layers(0, 0);
            if (one && (!nearest || one.distance < nearest.distance)) nearest = one;
        }
        ASSERT_EQ(bool(hit), bool(nearest));
        if (!hit) continue;
        ++hits;
        EXPECT_NEAR(hit.distance, nearest.distance, 1e-3f);
        EXPECT_LT(glm::distance(hit.normal, nearest.normal), 1e-2f);
    }
    // Two rays that miss agree as well, so enough of the sixty have to hit something.
    EXPECT_GT(hits, 20);
}

TEST(Queries, KnowWhatHasJustHappened) {
    Course c;
    // No turn is run in this test: each change must show in the very next ray.
    auto seen = [&] { return bool(c.world.ray({0, 5, 0}, {0, -5, 0})); };
    StaticBody& body = c.box({1, 1, 1}, {0, 0, 0});
    EXPECT_TRUE(seen());
    body.set_position({3, 0, 0});
    EXPECT_FALSE(seen());
    body.set_position({0, 0, 0});
    body.set_shape_enabled(0, false);
    EXPECT_FALSE(seen());
    body.set_shape_enabled(0, true);
    EXPECT_TRUE(seen());
    body.set_layers(2, 0);
    EXPECT_FALSE(seen());
    body.set_layers(1, 0);
    body.free_now();
    EXPECT_FALSE(seen());
    EXPECT_EQ(c.world.bodies(), 0u);
}

TEST(Queries, SeeTheOldStateUntilCollisionSwitches) {
    Course c;
    StaticBody& body = c.box({1, 1, 1}, {0, 0, 0});
    auto seen = [&] { return bool(c.world.ray({0, 5, 0}, {0, -5, 0})); };
    body.set_collides(false);
    // Unlike moving or changing layers, this takes effect when the queue runs. With two calls
    // before that, the last one counts.
    EXPECT_TRUE(seen());
    body.set_collides(true);
    body.set_collides(false);
    c.game.run_queue();
    EXPECT_FALSE(seen());
    body.set_collides(false);
    body.set_collides(true);
    c.game.run_queue();
    EXPECT_TRUE(seen());
}

TEST(Queries, LeaveOutAFighterWithAllThatIsPartOfIt) {
    Course c;
    StaticBody& fighter = c.box({1, 1, 1}, {0, 0, 0});
    StaticBody& head = c.box({1, 1, 1}, {0, 0, -2});
    // This makes the head part of the fighter: leaving out the fighter leaves out the head too.
    head.owner_body = &fighter;
    StaticBody& wall = c.box({5, 5, 1}, {0, 0, -5});
    Area& area = c.game.root().add<Area>();
    area.add_shape(box_shape({1, 1, 1}), at({0, 0, 2}));

    Vec3 from{0, 0, 9}, to{0, 0, -9};
    EXPECT_EQ(c.world.ray(from, to).body, &fighter);
    // In the ray's way lie the area, the fighter, the head and the wall, in this order. Without
    // the head's owner this would find the head.
    EXPECT_EQ(c.world.ray(from, to, {.self = &fighter}).body, &wall);
    EXPECT_EQ(c.world.ray(from, to, {.areas = true}).body, &area);
    const Body* both[] = {&fighter, &wall};
    // The head is not in the list, yet nothing is found, so the list also covers what belongs to
    // its members.
    EXPECT_FALSE(c.world.ray(from, to, {.without = both}));
}

TEST(Queries, SweepsStopAtContactAndOverlapsNeedMoreThanATouch) {
    Course c;
    c.box({2, 2, 2}, {0, 0, 0});
    c.game.root().add<StaticBody>().add_shape(
        triangle_shape({{-5, -3, -5}, {5, -3, -5}, {0, -3, 9}}, {0, 1, 2}));
    // The result is a share of the way: the sphere touches at z = 1.5, after 4.5 of 10 m. A free
    // way gives 1.
    EXPECT_NEAR(c.world.sweep_sphere({0, 0, 6}, {0, 0, -4}, 0.5f), 0.45f, 1e-3f);
    EXPECT_EQ(c.world.sweep_sphere({0, 0, 6}, {0, 0, 2}, 0.5f), 1);
    // The sphere's lowest point passes 1 cm above the box.
    EXPECT_EQ(c.world.sweep_sphere({0, 1.51f, 6}, {0, 1.51f, -6}, 0.5f), 1);

    struct Case {
        const char* name;
        ShapePtr shape;
        float reach;  // from its middle down
    };
    for (const Case& it :
         {Case{"sphere", sphere_shape(0.5f), 0.5f}, Case{"capsule", capsule_shape(0.25f, 2), 1},
          Case{"box", box_shape({1, 3, 1}), 1.5f}, Case{"hull", cylinder_shape(0.5f, 1), 0.5f}}) {
        SCOPED_TRACE(it.name);
        Hit on_box = c.world.sweep(*it.shape, at({0, 5, 0}), {0, -10, 0});
        // A general sweep gives metres. The box's top is at 1, so from 5 the middle travels 4 less
        // its reach; the mesh at -3 makes that 8.
        EXPECT_NEAR(on_box.distance, 4 - it.reach, 1e-3f);
        EXPECT_NEAR(on_box.normal.y, 1, 1e-3f);
        Hit on_mesh = c.world.sweep(*it.shape, at({3, 5, -3}), {0, -10, 0});
        EXPECT_NEAR(on_mesh.distance, 8 - it.reach, 1e-3f);
        // Resting exactly on the top is no overlap, while a centimetre deeper is one.
        EXPECT_FALSE(c.world.overlaps(*it.shape, at({0, 1 + it.reach, 0})));
        EXPECT_TRUE(c.world.overlaps(*it.shape, at({0, 0.99f + it.reach, 0})));
        EXPECT_TRUE(c.world.overlaps(*it.shape, at({0, 0, 0})));
        EXPECT_EQ(c.world.overlapping(*it.shape, at({3, -3, -3})).size(), 1u);
        Hit out = c.world.sweep(*it.shape, at({0, 0.9f + it.reach, 0}), {0, 3, 0});
        EXPECT_FALSE(out) << "something that sticks in must find its way out";
    }
}

TEST(Areas, ReportWhoComesAndGoes) {
    Course c;
    Area& area = c.game.root().add<Area>();
    area.add_shape(box_shape({2, 2, 2}));
    std::string log;
    area.entered.connect(area, [&](Body& body) { log += "+" + body.name; });
    area.left.connect(area, [&](Body& body) { log += "-" + body.name; });
    c.box({9, 1, 9}, {0, -0.5f, 0}).name = "floor";
    AnimatedBody& door = c.game.root().add<AnimatedBody>();
    door.name = "door";
    door.set_layers(8, 0);
    door.add_shape(box_shape({1, 1, 1}));
    CharacterBody& bot = c.game.root().add<CharacterBody>();
    bot.name = "bot";
    bot.set_position({5, 0, 0});
    // Runs one turn and hands out what was logged in it, leaving the log empty for the next.
    auto step = [&] { return c.game.turn(kStep), std::exchange(log, {}); };

    // The floor touches the area and the door stands in it, but neither is reported.
    EXPECT_EQ(step(), "");
    bot.set_position({1.2f, 0, 0});
    EXPECT_EQ(step(), "+bot");
    EXPECT_EQ(step(), "");
    // The area's corner is at 1 and 1, so the bot's axis is 0.42 m away from it, more than its
    // radius.
    bot.set_position({1.3f, 0, 1.3f});  // within both boxes, but round
    EXPECT_EQ(step(), "-bot");
    bot.set_position({0, 0, 0});
    EXPECT_EQ(step(), "+bot");
    bot.set_collides(false);
    // Collision switches through the queue, so the report may come in either of two turns and both
    // are taken together.
    EXPECT_EQ(step() + step(), "-bot");
    bot.set_collides(true);
    EXPECT_EQ(step() + step(), "+bot");
    bot.free();
    step();
    EXPECT_TRUE(area.inside_now().empty());
}

TEST(Shapes, DamagedOnesAreReportedAndHarmless) {
    Course c;
    ErrorCatcher errors;
    float nan = std::nanf("");
    StaticBody& body = c.game.root().add<StaticBody>();
    // The first triangle is sound, the second names a point that does not exist and the third has
    // one that is not a number.
    body.add_shape(
        triangle_shape({{0, 0, 0}, {1, 0, 0}, {0, 0, 1}, {nan, 0, 0}}, {0, 1, 2, 0, 1, 99, 0, 1, 3}));
    body.add_shape(hull_shape({{0, 0, 0}, {1, 0, 0}, {0, 0, 1}}));
    body.add_shape(hull_shape({{0, 0, 0}, {1, 0, 0}, {0, 0, 1}, {1, 0, 1}}));
    body.add_shape(nullptr);
    body.add_shape(triangle_shape({}, {}));
    body.add_shape(box_shape({1, 1, 1}), {Mat3(0), Vec3(0)});
    // The ray goes through the sound triangle, which must still be found although its neighbours
    // are damaged.
    EXPECT_EQ(c.world.ray({0.2f, 1, 0.2f}, {0.2f, -1, 0.2f}).shape, 0);
    c.game.turn(kStep);
    EXPECT_EQ(errors.lines.size(), 2u) << "a flat hull is a sheet, and the rest is reported";
}

}  // namespace
}  // namespace engine
