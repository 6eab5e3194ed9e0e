// What becomes of a built map: objects, marks, light, and what no match may inherit from the last one.
#include "game/worldkit/scene/built_map.h"

#include <gtest/gtest.h>

#include "engine/physics/physics.h"
#include "engine/scene/graphics.h"
#include "engine/scene/light.h"
#include "game/core/settings.h"
#include "game/shared/weather.h"

namespace game {
namespace {

// The fixture's members are built in the order they are declared, so `use` is in place before the
// settings, the match and the graphics are taken from the current game. Anything added here that
// needs a current game must come after it.
class BuiltMapTest : public testing::Test {
protected:
    Game game;
    Game::Use use{game};
    GameSettings& settings = game.root().add<GameSettings>();
    Placed& match = game.root().add<Placed>();
    Graphics& graphics = Graphics::of_current();
};

TEST_F(BuiltMapTest, WhatWasBuiltIsFoundAndCarriesItsMarks) {
    MapBuilder b;
    BuiltMap map(match, b);
    b.box({0, 1, -5}, {2, 2, 0.2f}, MapBuilder::WOOD).see_through = true;
    // Hangs nearer to the ray's start than the wooden box. Were it solid, the ray below would stop
    // at 2.9 instead of 4.9, so this also proves that a visual box gets no body.
    b.visual_box({0, 1, -3}, {2, 2, 0.2f}, MapBuilder::WOOD);
    MapBody& group = b.group_body();
    b.box_shape(group, {5, 1, -5}, {1, 2, 1}, MapBuilder::GRAY);
    map.flush();
    auto& world = PhysicsWorld::of_current();
    Hit hit = world.ray({0, 1, 0}, {0, 1, -10});
    ASSERT_TRUE(hit);
    // The box is 0.2 thick around z = -5, so its near face is at z = -4.9.
    EXPECT_NEAR(hit.distance, 4.9, 1e-3);
    EXPECT_EQ(hit.body->surface, "madeira");
    EXPECT_TRUE(hit.body->see_through);
    EXPECT_EQ(hit.body->soft, MapBuilder::WOOD_THROUGH);
    EXPECT_TRUE(world.ray({5, 1, 0}, {5, 1, -10}));

    // A flush builds what was added since the last one: a second call without news leaves the
    // object count alone, yet a box added later still appears.
    size_t before = match.find_all<Object>().size();
    map.flush();
    EXPECT_EQ(match.find_all<Object>().size(), before);
    b.box({-5, 1, -5}, Vec3(1), MapBuilder::GRAY);
    map.flush();
    EXPECT_TRUE(world.ray({-5, 1, 0}, {-5, 1, -10}));
}

TEST_F(BuiltMapTest, SpotsBelongToTheNewestBuilder) {
    MapBuilder first, second;
    BuiltMap was(match, first);
    // The zone is a centre in x and z with a radius of 4. x = 12 is 2 m from it and inside; x = 14
    // is exactly 4 m away and counts as outside.
    first.spots->tall_grass_zones.push_back({{10, -10}, 4});
    EXPECT_TRUE(BuiltMap::in_tall_grass({12, 0, -10}));
    EXPECT_FALSE(BuiltMap::in_tall_grass({14, 0, -10}));  // on its rim
    // The first map is still alive here, so it is the making of a second one that redirects the
    // static question to the second builder's empty spots.
    BuiltMap is(match, second);
    EXPECT_FALSE(BuiltMap::in_tall_grass({12, 0, -10}));
}

TEST_F(BuiltMapTest, NoMatchInheritsTheWeatherOfTheLast) {
    for (const char* value : {"weather_snow", "weather_wet", "zone_look", "water_ice", "storm_burn"})
        graphics.set_global(value, 1.0f);
    // A global that has nothing to do with weather, to show that the clean-up picks out its values
    // rather than emptying the list.
    graphics.set_global("parallax_on", 1.0f);
    MapBuilder b;
    BuiltMap map(match, b);
    map.setup_environment();
    EXPECT_EQ(graphics.globals().size(), 1u);
    EXPECT_NE(graphics.global("parallax_on"), nullptr);
    EXPECT_EQ(graphics.environment, map.environment);
    // `map` itself lives on to the end of the test; freeing the match it was placed in is enough
    // to take its environment out of the graphics.
    match.free_now();
    EXPECT_NE(graphics.environment, map.environment);
}

TEST_F(BuiltMapTest, IndoorsStaysWithoutFogAndSun) {
    MapBuilder b;
    BuiltMap map(match, b);
    map.setup_environment();
    EXPECT_GT(map.environment->fog_density, 0);
    // A y of -0.610 is a sun about 37.6 degrees above the horizon.
    EXPECT_NEAR(map.sun_light->forward().y, -0.610, 1e-3);
    b.indoor = true;
    map.flush();
    // Indoors must win over the player's setting, even when fog is switched on after the map was
    // flushed.
    GameSettings::set_value("vol_fog", true);
    GameSettings::release_vol_fog();
    EXPECT_EQ(map.environment->fog_density, 0);
    EXPECT_FALSE(map.environment->volumetric);
    EXPECT_FALSE(map.sun_light->visible_in_world());
}

TEST_F(BuiltMapTest, RoomsHaveTheSkysLightByDayAndHardlyAnyAtNight) {
    struct Sky : WeatherView {
        // 0 is day and 1 is full night; the test turns it between two calls to get one light of
        // each kind.
        float dark = 0;
        float night() const override { return dark; }
    } sky;
    sky.make_current();
    MapBuilder b;
    BuiltMap map(match, b);
    b.spots->fill_spots = {{{3, 2, 1}, 7}};
    BuiltMap::add_fill_lights(match, false);
    sky.dark = 1;
    // Adds a second light at the same spot instead of replacing the first, so day and night can be
    // compared side by side.
    BuiltMap::add_fill_lights(match, true);
    const auto lights = match.find_all<PointLight>();
    ASSERT_EQ(lights.size(), 2u);
    EXPECT_EQ(lights[0]->world_position(), Vec3(3, 2, 1));
    EXPECT_LT(lights[1]->energy, 0.4f * lights[0]->energy);
    // With this on, the third call adds nothing and the count stays at two.
    BuiltMap::set_leve(true);
    BuiltMap::add_fill_lights(match, true);
    EXPECT_EQ(match.find_all<PointLight>().size(), 2u);
}

TEST_F(BuiltMapTest, LampsFollowTheShadowsOfTheSettingsDuringAMatch) {
    MapBuilder b;
    BuiltMap map(match, b);
    b.light({0, 3, 0}, {1, 1, 1}, 2, 10, 1).shadows = true;
    b.light({9, 3, 0}, {1, 1, 1}, 2, 10, 1);
    map.flush();
    const auto lamps = match.find_all<PointLight>();
    ASSERT_EQ(lamps.size(), 2u);
    // The lamps were found before the setting changes, so these same objects have to follow it.
    // The setting can only allow shadows: the lamp that never asked for them stays without at 2 as
    // well.
    for (const int shadows : {0, 2}) {
        GameSettings::set_value("shadows", shadows);
        EXPECT_EQ(lamps[0]->shadows, shadows > 0);
        EXPECT_FALSE(lamps[1]->shadows);
    }
}

}  // namespace
}  // namespace game
