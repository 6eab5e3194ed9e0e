/*
 * Builds small scenes in a bare MapBuilder, without a running game, and reads what `map_faults`
 * says about them. One scene is sound and must give no text at all; the others each hold one
 * mistake, recognised by a phrase in the joined messages. The ground is flat for negative x and
 * climbs eastwards, so the x of a scene decides whether it stands on level ground or on the slope.
 */
#include "tools/worlds/faults.h"

#include <gtest/gtest.h>

#include "game/worldkit/builder/building.h"
#include "game/worldkit/builder/cables.h"
#include "game/worldkit/builder/props.h"

namespace game {
namespace {

struct Faults : testing::Test {
    MapBuilder b;
    Faults() {
        // 0.3 m up for each metre east: 0 at x = -10, 3 at x = 10.
        b.ground_height = [](Vec3 p) { return 0.3 * std::max(p.x, 0.0f); };  // a slope to the east
    }
    std::string found() const {
        std::string all;
        for (const Fault& it : map_faults(b)) all += it.what + '\n';
        return all;
    }
};

TEST_F(Faults, WhatStandsOnSomethingIsLeftAlone) {
    for (float x : {-11.0f, -9.0f}) b.visual_box({x, 0.5f, 0}, {0.1f, 1, 0.1f}, MapBuilder::WOOD);
    // The legs end at y = 1, where the table top begins; its upper side at 1.1 is where the small
    // box starts. Each piece rests on the one below without a gap.
    b.box({-10, 1.05f, 0}, {2.4f, 0.1f, 1}, MapBuilder::WOOD);          // a table
    b.visual_box({-10, 1.2f, 0}, {0.2f, 0.2f, 0.2f}, MapBuilder::RED);  // and what lies on it
    b.plane({-10, 0, 20}, {8, 8}, MapBuilder::CONCRETE, 0, 0.02);
    prop(b, "ind_tanque_grande", {-20, 0, 0}, 0);
    prop(b, "blindado", {10, 3, 20}, 0.4);  // it leans with the hill
    // The plank's underside is at 0.9, just the height of the two posts near its ends, so both
    // ends are held.
    b.box({-10, 1, -20}, {0.4f, 0.2f, 10}, MapBuilder::WOOD);
    for (float z : {-24.5f, -15.5f}) b.box({-10, 0.45f, z}, {0.3f, 0.9f, 0.3f}, MapBuilder::WOOD);
    EXPECT_EQ(found(), "");
}

TEST_F(Faults, ALampOverItsPole) {
    b.visual_box({-10, 1, 0}, {0.1f, 2, 0.1f}, MapBuilder::GRAY);
    // The lamp's underside is at 2.1 and the pole ends at 2, a gap of 0.1 m.
    b.visual_box({-10, 2.3f, 0}, {0.4f, 0.4f, 0.4f}, MapBuilder::YELLOW);
    EXPECT_NE(found().find("hangs in the air"), std::string::npos);
}

TEST_F(Faults, AMachineOnOneWheel) {
    b.box({10, 4.5f, 0}, {6, 1, 2}, MapBuilder::YELLOW);
    // Both wheels reach down to y = 3.6. The ground is at 3.75 under the one at x = 12.5 but at
    // 2.25 under the one at 7.5, which hangs 1.35 m up.
    for (float x : {-2.5f, 2.5f}) b.visual_box({10 + x, 4, 0}, {0.8f, 0.8f, 2}, MapBuilder::GRAY);
    EXPECT_NE(found().find("in the air"), std::string::npos);
}

TEST_F(Faults, ATankOnASlope) {
    // The ground is at 3 under the middle and reaches 3.9 only 3 m further uphill, so the downhill
    // side has nothing beneath it.
    prop(b, "ind_tanque_grande", {10, 3.9f, 0}, 0);
    EXPECT_NE(found().find("a side of ind_tanque_grande is"), std::string::npos);
}

TEST_F(Faults, APlankThatEndsNowhere) {
    // Tilted by 0.24, each end is about 1.43 m above or below the middle: one nearly touches the
    // ground at 0.07, the other is at 2.93 with no support.
    b.box({-10, 1.5f, 0}, {0.6f, 0.2f, 12}, MapBuilder::WOOD, {0.24f, 0, 0});
    EXPECT_NE(found().find("a plank of 12 m ends in the air"), std::string::npos);
}

TEST_F(Faults, AFloorThatTheGroundCovers) {
    // The floor lies flat from x = -2 to 10, while the ground has risen to 3 at its eastern edge.
    b.plane({4, 0, 0}, {12, 12}, MapBuilder::CONCRETE, 0, 0.02);
    EXPECT_NE(found().find("under the ground"), std::string::npos);
}

TEST_F(Faults, ACableThroughARoom) {
    building(b, {-20, 0, 0}, {8, 3, 8}, MapBuilder::WALL_A);
    // The house alone must not raise the word, otherwise the last check would prove nothing.
    ASSERT_EQ(found().find("cable"), std::string::npos);
    // The house covers z from -4 to 4. The first cable passes 2 m beside it, the second at z = 1
    // between its walls.
    constexpr Cable kPast{{-30, 4, 6}, {-10, 4, 6}, 0.5f}, kThrough{{-30, 3, 1}, {-10, 3, 1}, 0.8f};
    EXPECT_FALSE(runs_through_a_house(b, kPast));
    EXPECT_TRUE(runs_through_a_house(b, kThrough));
    // `map_faults` gets no Cable, only this thin box of 4 m, turned a quarter to lie along x at
    // the cable's middle, and has to recognise it as one.
    b.visual_box(kThrough.at(0.5f), {0.02f, 0.02f, 4}, MapBuilder::GRAY, {0, kPi / 2, 0});
    EXPECT_NE(found().find("a cable runs through a house"), std::string::npos);
}

}  // namespace
}  // namespace game
