/*
 * Puts up houses of many sizes, places and turns, and checks that they can be entered, stay closed
 * where they should, and are fitted out sensibly. building() writes its results into a MapBuilder:
 * ladders, decals, panes, props and lights, which some tests read directly. The others need real
 * bodies, so they wrap the builder in a BuiltMap and call flush() before they send rays or shapes
 * through the physics world. Those tests also need a current game first.
 */
#include "game/worldkit/builder/building.h"

#include <gtest/gtest.h>

#include "engine/physics/physics.h"
#include "game/worldkit/scene/built_map.h"

namespace game {
namespace {

// A flat roof gets stairs if the house is large enough. The 7 m house gets a ladder on the outside
// instead, and the 8 m one gets neither. Under a pitched roof there is nothing to climb to.
TEST(Building, StairsOrALadderWhereTheyFit) {
    struct Case {
        Vec3 size;
        BuildingOptions options;
        FloorRect stair;
        bool ladder;
    } const cases[] = {
        {{12, 3.4f, 10}, {.pitched = false}, {-5.7, -2.5, -3.85, 2.328}, false},  // one flight up to the roof
        {{8, 3.4f, 7}, {.pitched = false}, {}, false},
        {{7, 6, 6}, {.pitched = false}, {}, true},
        {{7, 6, 6}, {.pitched = true}, {}, false},
    };
    for (const Case& c : cases) {
        MapBuilder b;
        BuildingResult house =
            building(b, {0, 0, 0}, c.size, MapBuilder::WALL_A, 0, Pattern::by_color, c.options);
        // Without stairs the rectangle has to be all zeros, as in the case.
        EXPECT_NEAR(house.stair.x0, c.stair.x0, 1e-3);
        EXPECT_NEAR(house.stair.z0, c.stair.z0, 1e-3);
        EXPECT_NEAR(house.stair.x1, c.stair.x1, 1e-3);
        EXPECT_NEAR(house.stair.z1, c.stair.z1, 1e-3);
        // Stops here if the ladder is missing, because it is read by index below.
        ASSERT_EQ(b.ladders.size(), c.ladder ? 1u : 0u);
        if (!c.ladder) continue;
        // The ladder goes 0.2 m above the 6 m wall and stands 0.1 m outside it: 7 / 2 + 0.1 = 3.6.
        EXPECT_NEAR(b.ladders[0].height, 6.2, 1e-5);
        EXPECT_NEAR(glm::length(b.ladders[0].foot - Vec3(3.6f, 0, -1.4f)), 0, 1e-5);
    }
}

// From outside through the front door to the middle of the room, and up from there to the roof, at every
// turn.
TEST(Building, TheFrontDoorIsOpenAndTheRoofIsClosed) {
    for (float yaw : {0.0f, 1.0f, -kPi / 2}) {
        Game game;
        Game::Use use{game};
        MapBuilder b;
        BuiltMap map(game.root().add<Placed>(), b);
        building(b, {5, 0, -3}, {9, 3, 6}, MapBuilder::WALL_A, yaw, Pattern::by_color,
                 {.pitched = false, .sem_moveis = true});
        map.flush();
        auto& world = PhysicsWorld::of_current();
        // Turns points of the house into points of the world, so the same rays serve every turn.
        Transform place{from_yaw(yaw), {5, 0, -3}};
        // The front is 3 m from the middle, so this ray passes through the doorway; a hit would
        // mean a closed door.
        EXPECT_FALSE(world.ray(place({0, 1, 8}), place({0, 1, 0})));
        EXPECT_TRUE(world.ray(place({0, 1, 0}), place({0, 8, 0})));
        // The side wall must hold low down too. It shows as well that the first ray missed because
        // of the door and not because the house has no bodies.
        EXPECT_TRUE(world.ray(place({8, 0.3f, 0}), place({0, 0.3f, 0})));
    }
}

// A body that crouches, wherever between wall and ridge it comes.
TEST(Building, NobodyGetsInUnderAPitchedRoof) {
    Game game;
    Game::Use use{game};
    MapBuilder b;
    BuiltMap map(game.root().add<Placed>(), b);
    building(b, {0, 0, 0}, {8, 3.2f, 9}, MapBuilder::WALL_A, 0, Pattern::by_color,
             {.pitched = true, .sem_moveis = true});
    map.flush();
    // A narrow, low capsule, so that a gap too small for someone upright is found as well.
    const ShapePtr body = capsule_shape(0.35f, 1.1f);
    for (float side : {-1.0f, 1.0f})
        for (float z = -4; z <= 4; z += 0.5f)
            EXPECT_TRUE(
                PhysicsWorld::of_current().sweep(*body, {Mat3(1), {6 * side, 3.85f, z}}, {-5 * side, 0, 0}))
                << side << ' ' << z;
}

TEST(Building, NothingHangsAcrossADoorway) {
    constexpr float kHalf = 1, kHigh = 2.35f;  // [m] of the doorway in the middle of the front
    int hung = 0;
    for (int i = 0; i < 40; ++i) {
        // The houses differ in their place alone, which is enough to vary what hangs on them.
        const Vec3 base(7 * i, 0, 3 * i);
        MapBuilder b;
        building(b, base, {9, 3, 6}, MapBuilder::WALL_A, 0, Pattern::by_color, {.sem_moveis = true});
        for (const MapDecal& it : b.decals) {
            // The doorway faces +z, so decals on other sides don't matter.
            if (it.normal.z < 0.9f) continue;
            ++hung;
            // Beside means that the near edge of the picture clears the doorway, and above that
            // its lower edge does, with a centimetre to spare for rounding.
            const bool beside = std::abs(it.center.x - base.x) > kHalf + glm::length(it.half_width) - 0.01f,
                       above = it.center.y - it.half_height.y > kHigh - 0.01f;
            EXPECT_TRUE(beside || above) << "picture " << it.picture << " of house " << i;
        }
    }
    // Guards against passing because no house had a picture at all.
    EXPECT_GT(hung, 20);
}

// They are shut to bodies, and one looks and shoots through them.
TEST(Building, NobodyClimbsThroughIronBars) {
    Game game;
    Game::Use use{game};
    MapBuilder b;
    BuiltMap map(game.root().add<Placed>(), b);
    building(b, {0, 0, 0}, {12, 3, 9}, MapBuilder::WALL_A, 0, Pattern::by_color,
             {.favela = true, .pitched = false, .sem_moveis = true});
    map.flush();
    // The loop below would prove nothing if the house had no windows.
    ASSERT_GT(b.panes.size(), 2u);
    for (const MapPane& window : b.panes) {
        // From a metre outside to a metre inside, straight through the middle of the window.
        const Hit hit =
            PhysicsWorld::of_current().ray(window.center + window.normal, window.center - window.normal);
        ASSERT_TRUE(hit);
        EXPECT_TRUE(hit.body->see_through);
        EXPECT_LT(hit.body->soft, 1);
    }
}

// What burns hangs in the room that it lights, and no wall stands between.
TEST(Building, EveryLightHangsFromItsLamp) {
    int lit = 0;
    for (int i = 0; i < 30; ++i) {
        MapBuilder b;
        building(b, Vec3(7 * i, 0, 3 * i), {14, 6, 11}, MapBuilder::WALL_A, 0.4 * i);
        for (const LightSpot& it : b.spots->light_spots) {
            ++lit;
            EXPECT_TRUE(std::ranges::any_of(b.props, [&](const MapProp& lamp) {
                return lamp.id == "luminaria" && glm::distance(lamp.at.origin, it.pos) < 0.1f;
            }));
            // The transpose of a rotation is its inverse, so this gives the lamp's place in the
            // frame of the room, where the walls run along the axes.
            const Vec3 in = glm::transpose(from_yaw(it.house.yaw)) * (it.pos - it.house.base);
            EXPECT_LT(std::abs(in.x), it.house.size.x / 2);
            EXPECT_LT(std::abs(in.z), it.house.size.z / 2);
            // it.house is the room that is lit, not the building: it must cover less than 80 % of
            // the 154 m² floor, about 123 m².
            EXPECT_LT(it.house.size.x * it.house.size.z, 0.8f * 14 * 11) << "it lights other rooms too";
        }
    }
    EXPECT_GT(lit, 20);
}

}  // namespace
}  // namespace game
