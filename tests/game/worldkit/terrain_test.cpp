#include "game/worldkit/builder/terrain.h"

#include <gtest/gtest.h>

#include <cmath>

#include "engine/physics/physics.h"
#include "game/worldkit/scene/built_map.h"

namespace game {
namespace {

// Whoever asks for the height must stand on what he sees and touches, to either side of each cell's diagonal.
TEST(Terrain, TheHeightIsThatOfTheSolidGround) {
    Game game;
    Game::Use use{game};
    MapBuilder b;
    BuiltMap map(game.root().add<Placed>(), b);
    terrain(
        b, 50, 3, 48, [](Vec3 p) { return 4 * std::sin(p.x * 0.3) + 3 * std::cos(p.z * 0.41); },
        [](Vec3, Vec3) { return Color{}; });
    map.flush();
    auto& world = PhysicsWorld::of_current();
    Rng rng(7);
    for (int i = 0; i < 2000; ++i) {
        float x = static_cast<float>(rng.real(-45, 45));
        float z = static_cast<float>(rng.real(-45, 45));
        Hit hit = world.ray({x, 30, z}, {x, -30, z});
        ASSERT_TRUE(hit);
        EXPECT_NEAR(hit.point.y, b.terrain_height({x, 0, z}), 2e-3);
        EXPECT_TRUE(hit.body->terrain);
    }
}

}  // namespace
}  // namespace game
