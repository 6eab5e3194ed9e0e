// Worlds are built round the models that are there.
#include "game/content/prop_sizes.h"

#include "game/net/same_game.h"
#include "game/worldkit/builder/props.h"
#include "game/worldkit/scene/built_map.h"
#include "tests/game/content/pack.h"

namespace game {
namespace {

using PropSizes = OwnModels;

// Each case swaps the tank's model, builds a world with it and checks that the box the builder
// plans is the box that is really shown. The height must come out as the catalogue's whatever the
// file holds.
TEST_F(PropSizes, WhatTheCatalogueExpectsIsMeasuredWhereItDiffers) {
    const Vec3 tank = Prop::find("water_tank")->size;
    struct Case {
        const char* what;
        Vec3 size, center;   // of the model in its file
        Vec2 wide, aside{};  // in the world, along x and z
    };
    std::vector<std::vector<int64_t>> fingerprints;
    // A model a hundred times too large and hung at height 300 comes back to the tank's own size,
    // standing on the ground. An origin 0.7 off is centred again, but a shift of 0.2 is kept.
    for (const Case& it : {Case{"as expected", tank, {0, tank.y / 2, 0}, {tank.x, tank.z}},
                           Case{"in centimetres, in the air", tank * 100.0f, {0, 300, 0}, {tank.x, tank.z}},
                           Case{"its origin at a corner", tank, {0.7f, 0, 0.7f}, {tank.x, tank.z}},
                           Case{"wider", tank * Vec3(2, 1, 1), Vec3(0), {2 * tank.x, tank.z}},
                           Case{"a little aside", tank, {0, 0, -0.2f}, {tank.x, tank.z}, {0, -0.2f}}}) {
        SCOPED_TRACE(it.what);
        // Without this the model of the case before could still be in use.
        forget_resources();
        add("realistic/props/caixa_agua", of({{"tank", it.size, it.center}}));
        Game match;
        Game::Use use(match);
        MapBuilder b;
        BuiltMap map(match.root().add<Placed>(), b);
        const Aabb planned = b.prop_box("water_tank");
        EXPECT_NEAR(planned.size().x, it.wide.x, 1e-4);
        EXPECT_NEAR(planned.size().z, it.wide.y, 1e-4);
        EXPECT_NEAR(planned.size().y, tank.y, 1e-4);
        EXPECT_NEAR(planned.min.y, 0, 1e-4);
        EXPECT_NEAR(planned.center().x, it.aside.x, 1e-4);
        EXPECT_NEAR(planned.center().z, it.aside.y, 1e-4);
        EXPECT_EQ(b.measured.empty(), measured_fingerprint() == 0);
        fingerprints.push_back(asset_fingerprints());

        const Aabb shown = Assets::real_box("water_tank");
        EXPECT_LT(glm::distance(shown.min, planned.min) + glm::distance(shown.max, planned.max), 1e-3f);
    }
    // An origin at a corner ends in the same box as the expected model, so both machines agree;
    // twice the width must show up as a difference.
    EXPECT_EQ(assets_that_differ(fingerprints[0], fingerprints[2]), "");
    EXPECT_EQ(assets_that_differ(fingerprints[0], fingerprints[3]), "cenario");
}

}  // namespace
}  // namespace game
