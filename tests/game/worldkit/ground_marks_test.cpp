/*
 * Presses footprints and tyre tracks into a tilted ground and reads them back from the instanced
 * mesh that holds them. That mesh does not exist until a first mark is accepted, so a null from
 * `marks()` means that each attempt so far was refused. Afterwards the tests look at the instances
 * themselves: their placing, their kind in `custom.x` and which slot was used.
 */
#include "game/worldkit/ground_marks.h"

#include <gtest/gtest.h>

#include "engine/scene/graphics.h"

namespace game {
namespace {

class MarksTest : public testing::Test {
protected:
    MarksTest() {
        // This switch is static and outlives the fixture's game, so the destructor has to turn it
        // off again for the tests that follow.
        Graphics::set_has_display(true);
        StaticBody& ground = game.root().add<Placed>().add<StaticBody>();
        ground.add_shape(box_shape({20, 1, 20}), {about_axis({0, 0, 1}, 0.3f), Vec3(0, -0.5f, 0)});
    }
    ~MarksTest() override { Graphics::set_has_display(false); }
    const InstancedMesh* marks() { return game.root().find<InstancedMesh>(); }

    Game game;
    Game::Use use{game};
    Placed& scene = game.root().add<Placed>();
    CharacterBody& walker = scene.add<CharacterBody>();
};

TEST_F(MarksTest, OnlySoftGroundTakesThem) {
    for (const char* hard : {"concreto", "madeira", "metal", "grama"})
        GroundMarks::foot(walker, hard, {0, 0, -1}, 1);
    EXPECT_EQ(marks(), nullptr);
    GroundMarks::foot(walker, "terra", {0, 0, -1}, 1);
    ASSERT_NE(marks(), nullptr);
    EXPECT_EQ(marks()->visible_count, 1);
    const float* rows = marks()->instances[0].rows;  // it lies on the slope and points ahead
    // The rows are those of a 3 x 4 matrix, so an axis is read down a column: 1, 5, 9 is the
    // mark's up, which must match the slope's normal, and 2, 6, 10 its length of 0.34 m.
    const Vec3 up(rows[1], rows[5], rows[9]), along(rows[2], rows[6], rows[10]);
    EXPECT_NEAR(glm::dot(up, Vec3(-std::sin(0.3f), std::cos(0.3f), 0)), 1, 1e-3f);
    EXPECT_NEAR(glm::length(along), 0.34f, 1e-3f);
    EXPECT_LT(along.z, -0.3f);
}

TEST_F(MarksTest, NothingThatMovesTakesThem) {
    AnimatedBody& lies_there = game.root().add<AnimatedBody>();
    // Covers 1 m to each side of the origin, so the first track falls on it and is refused. At x =
    // 3 there is only the ground, about 0.95 m high there.
    lies_there.add_shape(box_shape({2, 0.4f, 2}));
    GroundMarks::tyre(walker, Vec3(0), {0, 0, -1}, 0.28f, 1);
    EXPECT_EQ(marks(), nullptr);
    GroundMarks::tyre(walker, {3, 0.9f, 0}, {0, 0, -1}, 0.28f, 1);
    EXPECT_NE(marks(), nullptr);
}

TEST_F(MarksTest, TheOldestGivesWay) {
    // One more than there is room for. The last goes back to slot 0 and the count stays at MAX, so
    // the footprint that follows must land in slot 1.
    for (int i = 0; i < GroundMarks::MAX + 1; ++i)
        GroundMarks::tyre(walker, {0.01f * float(i % 100), 0, 0}, {0, 0, -1}, 0.28f, 1);
    EXPECT_EQ(marks()->visible_count, GroundMarks::MAX);
    EXPECT_EQ(marks()->instances[0].custom.x, GroundMarks::TYRE);
    GroundMarks::foot(walker, "areia", {0, 0, -1}, 1);
    EXPECT_EQ(marks()->instances[1].custom.x, GroundMarks::FOOT);
}

}  // namespace
}  // namespace game
