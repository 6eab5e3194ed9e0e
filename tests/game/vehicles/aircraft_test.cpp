/*
 * Measures generated hulls and wings by their signed volume, then builds whole planes in a running
 * game and looks at their lights.
 */
#include "game/vehicles/aircraft.h"

#include <gtest/gtest.h>

namespace game {
namespace {

// The volume that a mesh encloses is positive when all its triangles show outward.
float volume(const Surface& it) {
    float sum = 0;
    for (size_t i = 0; i < it.indices.size(); i += 3) {
        const Vec3 a = it.positions[it.indices[i]], b = it.positions[it.indices[i + 1]],
                   c = it.positions[it.indices[i + 2]];
        // A triangle and the origin span a tetrahedron of signed volume a·(b×c)/6. It is
        // subtracted because outward faces wind clockwise here.
        sum -= glm::dot(a, glm::cross(b, c)) / 6;
    }
    return sum;
}

TEST(Aircraft, ShapesAreClosedAndShowTheirOutside) {
    const Aircraft::Section drum[] = {{-2, 1, 1, 3}, {2, 1, 1, 3}};
    // Radius 1 and length 4 give 4π, about 12.57; the 64-sided prism holds about 0.02 less, which
    // the tolerance covers.
    EXPECT_NEAR(volume(Aircraft::loft(drum, {.segments = 64})), kPi * 4, 0.05f);
    // Mirroring a wing would turn its triangles inside out unless the winding is turned as well.
    for (const float side : {1.0f, -1.0f}) {
        const Surface wing =
            Aircraft::wing({{side, 0, 0}, 2, 0.4f}, {{5 * side, 0, 0}, 2, 0.4f}, kUp, {0, 0, 1});
        EXPECT_GT(volume(wing), 1);
    }
}

TEST(Aircraft, HasItsEnginesAndLights) {
    Game game;
    Game::Use use{game};
    for (const bool drop : {true, false}) {
        auto& plane = static_cast<Aircraft&>(game.root().add(Aircraft::make(drop ? "drop" : "carga")));
        const auto lights = plane.find_all<PointLight>();
        EXPECT_EQ(lights.size(), 3u);
        game.run(0.45);
        EXPECT_EQ(lights.back()->energy < 1, drop);  // only the beacon blinks
    }
}

}  // namespace
}  // namespace game
