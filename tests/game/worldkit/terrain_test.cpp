#include "game/worldkit/builder/terrain.h"

#include <gtest/gtest.h>

#include <cmath>

#include "engine/physics/physics.h"
#include "engine/scene/drawable.h"
#include "game/worldkit/scene/built_map.h"

namespace game {
namespace {

// The height that is told must be that of the ground that is seen and touched, to either side of each cell's diagonal.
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

    int triangles = 0;
    for (const MeshObject* tile : game.root().find_all<MeshObject>()) {
        if (tile->look().range.begin > 0) continue;  // coarser, for far away
        const Surface& drawn = tile->mesh()->surfaces[0];
        for (size_t i = 0; i < drawn.indices.size(); i += 3, ++triangles) {
            const Vec3 a = drawn.positions[drawn.indices[i]], b2 = drawn.positions[drawn.indices[i + 1]],
                       c = drawn.positions[drawn.indices[i + 2]];
            EXPECT_LT(glm::cross(b2 - a, c - a).y, 0);  // seen from above
            const float share = float(rng.real()), rest = float(rng.real()) * (1 - share);
            const Vec3 p = tile->world_position() + a + (b2 - a) * share + (c - a) * rest;
            EXPECT_NEAR(p.y, b.terrain_height(p), 4e-3);  // the outermost rim is a trifle lower
        }
    }
    EXPECT_EQ(triangles, 2 * 34 * 34);
}

}  // namespace
}  // namespace game
