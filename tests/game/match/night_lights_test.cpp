#include "game/match/night_lights.h"

#include <gtest/gtest.h>

#include "engine/scene/graphics.h"
#include "engine/scene/light.h"
#include "game/shared/weather.h"
#include "game/worldkit/scene/built_map.h"

namespace game {
namespace {

// A map has more lamps than may burn at once: whoever stands in its last village still has light.
TEST(NightLights, ThoseNearTheCameraBurn) {
    constexpr int kLamps = 60, kMost = 20;
    Game game;
    Game::Use use{game};
    Placed& match = game.root().add<Placed>();
    MapBuilder b;
    BuiltMap map(match, b);
    for (int i = 0; i < kLamps; ++i) b.spots->light_spots.push_back({Vec3(20 * i, 4, 0), "poste"});
    setup_night_lights(match, kMost);
    Camera& camera = match.add<Camera>();
    camera.make_current();
    for (int at : {0, kLamps - 1}) {
        camera.set_position(Vec3(20 * at, 2, 0));
        game.run(0.05f);
        int burning = 0;
        for (const PointLight* it : match.find_all<PointLight>()) {
            burning += it->energy > 0;
            if (glm::distance(it->world_position(), camera.world_position()) < 100) {
                EXPECT_GT(it->energy, 0);
            }
        }
        EXPECT_EQ(burning, kMost);
    }
}

// After the dawn of a match nothing of them is left: no light, no bulb.
TEST(NightLights, GoOutAtDawn) {
    Game game;
    Game::Use use{game};
    Placed& match = game.root().add<Placed>();
    MapBuilder b;
    BuiltMap map(match, b);
    b.spots->light_spots.push_back({Vec3(0, 4, 0), "poste"});
    struct Sky : WeatherView {
        float dark = 0.75f;
        float night() const override { return dark; }
    } sky;
    sky.make_current();
    setup_night_lights(match, 10);
    game.run(0.05f);
    const PointLight* lamp = match.find_all<PointLight>().at(0);
    EXPECT_TRUE(lamp->visible_in_world());
    EXPECT_GT(lamp->energy, 0);
    sky.dark = 0.3f;
    game.run(0.05f);
    for (const Drawable* it : match.find_all<Drawable>()) EXPECT_FALSE(it->visible_in_world());
    EXPECT_EQ(lamp->energy, 0);
}

}  // namespace
}  // namespace game
