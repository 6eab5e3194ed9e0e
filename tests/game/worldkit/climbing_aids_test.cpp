// Ladders and ropes as a player meets them.
#include <gtest/gtest.h>

#include "game/shared/climber.h"
#include "game/worldkit/ladder.h"
#include "game/worldkit/zipline.h"
#include "tests/support/bystander.h"

namespace game {
namespace {

// Notes which cable was boarded and at which end instead of riding it; -1 means that nothing was
// boarded yet.
class Walker : public Bystander, public Climber {
public:
    void start_zipline(Zipline& zipline, int end) override { rides = &zipline, boarded = end; }
    Zipline* rides = nullptr;
    int boarded = -1;
};

class ClimbingAids : public testing::Test {
protected:
    Game game;
    Game::Use use{game};
    Walker& walker = game.root().add<Walker>();
    // Lets two steps pass after the move, so that `walker.ladder` is read once the game has dealt
    // with the new place.
    void stand_at(Vec3 place) {
        walker.set_position(place);
        game.run(2 * kStep);
    }
};

TEST_F(ClimbingAids, TheLadderInReachIsTheNewest) {
    Ladder& first = game.root().add(Ladder::make(4));
    Ladder& second = game.root().add(Ladder::make(4));
    second.set_position({0.8f, 0, 0});
    second.set_yaw(kPi / 2);
    // Called after position and yaw are set, since it takes the direction from them: a quarter
    // turn brings a forward of -z round to -x.
    second.face_as_placed();
    EXPECT_NEAR(second.forward.x, -1, 1e-5);
    EXPECT_FLOAT_EQ(first.top_y(), 4);
    stand_at({0, 0, 5});
    EXPECT_EQ(walker.ladder.get(), nullptr);
    stand_at({-0.5f, 0, 0.5f});
    EXPECT_EQ(walker.ladder.get(), &first);
    stand_at({0.6f, 0, 0.4f});  // in both
    EXPECT_EQ(walker.ladder.get(), &second);
    stand_at({1.3f, 0, 0.2f});  // out of the first
    EXPECT_EQ(walker.ladder.get(), &second);
    stand_at({0, 0, 5});
    EXPECT_EQ(walker.ladder.get(), nullptr);
}

TEST_F(ClimbingAids, CablesAreOfferedAtTheNearerEnd) {
    Zipline& cable = game.root().add(Zipline::make({0, 12, 0}, {0, 18, -48}));
    EXPECT_TRUE(cable.is_in(Group::usable));
    // The middle of the straight line is at y = 15. The cable is sqrt(6² + 48²), about 48.4 m,
    // long and sags by 3.5 % of that, about 1.7 m, which leaves it near y = 13.3.
    EXPECT_NEAR(cable.point_at(0.5f).y, 15 - glm::length(cable.b - cable.a) * 0.035f, 1e-4);
    // Distance is measured to where the feet would be when hanging from the end, HANG below the
    // cable, so standing right there gives 0.
    walker.set_position({0, 12 - Zipline::HANG, 0});
    EXPECT_NEAR(cable.usable_dist(walker), 0, 1e-5);
    EXPECT_EQ(cable.use_label(walker), "[F] Subir na tirolesa");
    // Beside the far end, which is the higher one, so the label changes from going up to going
    // down.
    walker.set_position({1, 18 - Zipline::HANG, -48});
    EXPECT_NEAR(cable.usable_dist(walker), 1, 1e-5);
    EXPECT_EQ(cable.use_label(walker), "[F] Descer na tirolesa");
    // End 1 is the cable's second point, the one the walker stands at.
    cable.use(walker);
    EXPECT_EQ(walker.rides, &cable);
    EXPECT_EQ(walker.boarded, 1);
    walker.downed = true;
    EXPECT_EQ(cable.usable_dist(walker), kInfinity);
}

TEST_F(ClimbingAids, RopesAreBoardedOnTheRoofAndOnTheGround) {
    Vec3 roof{0, 10.1f, 0};
    Zipline& rope = game.root().add(Zipline::rope({0, 12.2f, 1.5f}, 0, roof));
    struct Case {
        Vec3 at;
        float dist;
        const char* label;
    } const cases[] = {
        {{0, 10.1f, -1}, 1, "[F] Descer pela corda"},
        {{0, 0, 2.5f}, 1, "[F] Subir pela corda"},
        {{0, -2, 2.5f}, 100, "[F] Subir pela corda"},  // in a pit below it
    };
    for (const Case& c : cases) {
        walker.set_position(c.at);
        EXPECT_NEAR(rope.usable_dist(walker), c.dist, 1e-4);
        EXPECT_EQ(rope.use_label(walker), c.label);
    }
}

TEST_F(ClimbingAids, NobodyReachesThemFromInsideTheHouse) {
    // The wall fills z from 0.3 to 0.6 and the roof ends at about y = 10.03. The rope hangs
    // outside at z = 1.5, just 1.6 m from a walker indoors, so distance alone would offer it
    // through the wall.
    StaticBody& house = game.root().add<StaticBody>();
    house.add_shape(box_shape({8, 10, 0.3f}), {Mat3(1), {0, 5, 0.45f}});     // its wall
    house.add_shape(box_shape({8, 0.25f, 8}), {Mat3(1), {0, 9.9f, -3.5f}});  // and its roof
    Zipline& rope = game.root().add(Zipline::rope({0, 12.2f, 1.5f}, 0, {0, 10.1f, -1}));
    Zipline& cable = game.root().add(Zipline::make({0, 12.2f, 0}, {0, 12.2f, 50}));
    // Outside, the rope is within reach at each of these heights and not just at its foot; indoors
    // it is out of reach at the same heights.
    for (float floor : {0.0f, 3.4f, 7.0f}) {
        walker.set_position({0, floor, -0.1f});
        EXPECT_EQ(rope.usable_dist(walker), kInfinity) << floor;
        EXPECT_GT(cable.usable_dist(walker), 2.2f) << floor;
        walker.set_position({0, floor, 2});
        EXPECT_LT(rope.usable_dist(walker), 1) << floor;
    }
    // Standing on the roof there is nothing in between, and both can be boarded.
    walker.set_position({0, 10.1f, -0.5f});
    EXPECT_LT(rope.usable_dist(walker), 1);
    EXPECT_LT(cable.usable_dist(walker), 1);
}

}  // namespace
}  // namespace game
