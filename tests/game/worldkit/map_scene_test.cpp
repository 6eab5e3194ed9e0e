// What becomes of a built map: objects, marks, light, and what no match may inherit from the last one.
#include <gtest/gtest.h>

#include "engine/physics/physics.h"
#include "engine/scene/light.h"
#include "engine/scene/scene.h"
#include "game/core/settings.h"
#include "game/worldkit/map_builder.h"

namespace game {
namespace {

// The order of the members matters: `use` makes the game current before `scene` asks for the
// current scene.
class MapScene : public testing::Test {
protected:
    Game game;
    Game::Use use{game};
    GameSettings& settings = game.root().add<GameSettings>();
    Placed& match = game.root().add<Placed>();
    Scene& scene = Scene::of_current();
};

TEST_F(MapScene, WhatWasBuiltIsFoundAndCarriesItsMarks) {
    MapBuilder b(match);
    // The returned record can still be marked until flush() turns it into a body.
    b.box({0, 1, -5}, {2, 2, 0.2f}, MapBuilder::WOOD).see_through = true;
    b.visual_box({0, 1, -3}, {2, 2, 0.2f}, MapBuilder::WOOD);
    MapBody& group = b.group_body();
    b.box_shape(group, {5, 1, -5}, {1, 2, 1}, MapBuilder::GRAY);
    b.flush();
    auto& world = PhysicsWorld::of_current();
    Hit hit = world.ray({0, 1, 0}, {0, 1, -10});
    ASSERT_TRUE(hit);
    // The ray passes the visual box at z = -3, which has no body, and meets the front of the solid
    // one: 5 less half of 0.2.
    EXPECT_NEAR(hit.distance, 4.9, 1e-3);
    EXPECT_EQ(hit.body->surface, "madeira");
    EXPECT_TRUE(hit.body->see_through);
    EXPECT_EQ(hit.body->soft, MapBuilder::WOOD_THROUGH);
    EXPECT_TRUE(world.ray({5, 1, 0}, {5, 1, -10}));

    size_t before = match.children().size();
    b.flush();
    // Records that were placed are not placed again, while those added later still are.
    EXPECT_EQ(match.children().size(), before);
    b.box({-5, 1, -5}, Vec3(1), MapBuilder::GRAY);
    b.flush();
    EXPECT_TRUE(world.ray({-5, 1, 0}, {-5, 1, -10}));
}

TEST_F(MapScene, SpotsBelongToTheNewestBuilder) {
    MapBuilder first(match);
    first.spots->tall_grass_zones.push_back({{10, -10}, 4});
    EXPECT_TRUE(MapBuilder::in_tall_grass({12, 0, -10}));
    // A place exactly 4 m from the middle is already outside.
    EXPECT_FALSE(MapBuilder::in_tall_grass({14, 0, -10}));  // on its rim
    MapBuilder second(match);
    // The static question goes to the builder made last, even though the first is still alive.
    EXPECT_FALSE(MapBuilder::in_tall_grass({12, 0, -10}));
}

TEST_F(MapScene, NoMatchInheritsTheWeatherOfTheLast) {
    for (const char* value : {"weather_snow", "weather_wet", "zone_look", "water_ice", "storm_burn"})
        scene.set_global(value, 1.0f);
    scene.set_global("parallax_on", 1.0f);
    MapBuilder b(match);
    b.setup_environment();
    // What one match set as globals outlives it in the scene, so setup has to clear them;
    // parallax_on alone stays.
    EXPECT_EQ(scene.globals().size(), 1u);
    EXPECT_NE(scene.global("parallax_on"), nullptr);
    EXPECT_EQ(scene.environment, b.environment);
    match.free_now();
    // The environment leaves the scene together with its match.
    EXPECT_NE(scene.environment, b.environment);
}

TEST_F(MapScene, IndoorsStaysWithoutFogAndSun) {
    MapBuilder b(match);
    b.setup_environment();
    EXPECT_GT(b.environment->fog_density, 0);
    EXPECT_NEAR(b.sun_light->forward().y, -0.610, 1e-3);
    b.indoor_environment();
    GameSettings::set_value("vol_fog", true);
    // Outdoors this could bring the fog back; indoors it must remain off whatever the setting
    // says.
    GameSettings::release_vol_fog();
    EXPECT_EQ(b.environment->fog_density, 0);
    EXPECT_FALSE(b.environment->volumetric);
    EXPECT_FALSE(b.sun_light->visible_in_world());
}

TEST_F(MapScene, HousesAreLitFromWithin) {
    MapBuilder b(match);
    b.spots->fill_spots.push_back({{3, 2, 1}, 7});
    MapBuilder::add_fill_lights(match, true);
    auto* light = match.find<PointLight>();
    ASSERT_NE(light, nullptr);
    EXPECT_EQ(light->energy, 0.12f);
    EXPECT_EQ(light->world_position(), Vec3(3, 2, 1));
    MapBuilder::set_leve(true);
    MapBuilder::add_fill_lights(match, true);
    // In light mode a second call adds nothing, so the one lamp is still that of the first.
    EXPECT_EQ(match.find_all<PointLight>().size(), 1u);
}

}  // namespace
}  // namespace game
