/*
 * Drives the screen effect through a small running game and reads the parameters of the material
 * that the graphics wear as their lens. The fixture switches the effect on, sets sharpening to 0
 * and runs the game briefly, so each test starts from a calm lens. Tests then change settings,
 * fear, the watched fighter, the weather or the storm, and must run the game before reading,
 * because the values follow only as time passes.
 */
#include "game/worldkit/post_fx.h"

#include <gtest/gtest.h>

#include "engine/scene/graphics.h"
#include "game/core/settings.h"
#include "game/shared/fighter.h"
#include "game/shared/mode.h"
#include "game/shared/weather.h"
#include "game/worldkit/scene/built_map.h"
#include "tests/support/bystander.h"

namespace game {
namespace {

struct Rain : WeatherView {
    float rain() const override { return 1; }
    ColorGrade grade() const override { return {.temp = 0.3f}; }
};

struct StormyMode : Mode {
    std::optional<StormView> storm() const override { return StormView{{0, 0, 0}, 100, 1}; }
};

class Lens : public testing::Test {
protected:
    Game game;
    Game::Use use{game};
    GameSettings& settings = game.root().add<GameSettings>();
    Bystander& watcher = game.root().add<Bystander>();
    PostFX& lens = PostFX::create(watcher, watcher);

    void SetUp() override {
        GameSettings::set_value("post_fx", true);
        GameSettings::set_value("map_sharpen", 0);
        game.run(0.1);
    }
    const MaterialPtr& worn() { return Graphics::of_current().lens.material; }
    // Without a material this gives -1, so a missing lens cannot pass for an effect that stands at
    // 0.
    float value(const char* parameter) { return worn() ? worn()->real(parameter) : -1; }
};

TEST_F(Lens, FearBlursAndFades) {
    EXPECT_EQ(worn()->program, "lente_leve");
    PostFX::suppress(0.9f);
    // Two shocks of 0.9 are held at 1. Fear fades by 0.9 a second, so 0.55 is left after half a
    // second, and after 1.3 s none, which brings the lighter program back.
    PostFX::suppress(0.9f);
    game.run(0.5);
    EXPECT_EQ(worn()->program, "lente");
    EXPECT_NEAR(value("suppression"), 0.55, 0.02);
    game.run(0.8);
    EXPECT_EQ(worn()->program, "lente_leve");
}

TEST_F(Lens, SwitchedOffItKeepsTheFearForLater) {
    GameSettings::set_value("post_fx", false);
    PostFX::suppress(1);
    // Long enough for all fear to fade, had it gone on fading while switched off.
    game.run(3);
    EXPECT_EQ(worn(), nullptr);
    GameSettings::set_value("map_sharpen", 3);
    game.run(kStep);
    // Sharpening alone is enough for a lens, but it brings none of the other effects with it.
    EXPECT_EQ(value("sharpen"), 1);
    EXPECT_EQ(value("vignette"), 0);
    EXPECT_EQ(value("suppression"), 0);
    GameSettings::set_value("post_fx", true);
    game.run(kStep);
    EXPECT_GT(value("suppression"), 0.9f);
}

TEST_F(Lens, DrivenByPainAndNightVisionWhileAlive) {
    watcher.since_damage = 0;
    watcher.underwater = watcher.night_vision_on = true;
    game.run(kStep);
    EXPECT_NEAR(value("suppression"), 0.8, 1e-4);
    EXPECT_EQ(value("underwater"), 1);
    EXPECT_EQ(value("night_vision"), 1);
    watcher.alive = false;
    game.run(kStep);
    // None of these falls below 0 while a lens is worn, so a sum of 0 means that each is 0.
    EXPECT_EQ(value("suppression") + value("underwater") + value("night_vision"), 0);
}

TEST_F(Lens, RainReachesItUnderTheOpenSkyAlone) {
    Rain rain;
    rain.make_current();
    StormyMode mode;
    mode.make_current();
    // Rain and color change gradually; this is long enough for both to arrive in full.
    game.run(2.5);
    EXPECT_EQ(value("lens_rain"), 1);
    EXPECT_EQ(value("grade_amount"), 1);
    EXPECT_EQ(value("g_temp"), 0.3f);
    MapBuilder b;
    BuiltMap map(game.root().add<Placed>(), b);
    // A roof over the watcher, 5 m to each side. It is solid only after flush().
    b.box({0, 5, 0}, {10, 0.2f, 10}, MapBuilder::GRAY);
    map.flush();
    game.run(2.4);
    EXPECT_EQ(value("lens_rain"), 0);
    Camera& elsewhere = game.root().add<Camera>();  // behind a car, or with somebody whom the player watches
    // Outside the roof while the watcher is still under it: the camera decides, not the fighter.
    elsewhere.set_position({20, 2, 0});
    elsewhere.make_current();
    game.run(2.4);
    EXPECT_EQ(value("lens_rain"), 1);
    elsewhere.free();

    EXPECT_EQ(value("burn"), 0);
    // 3 m beyond the storm's radius of 100, which gives a burn of 0.4.
    watcher.set_position({103, 0, 0});
    game.run(kStep);
    EXPECT_NEAR(value("burn"), 0.4, 1e-4);
    EXPECT_EQ(std::get<Vec3>(*worn()->find("burn_mul")), Vec3(0.85f, 0.95f, 1.1f));
}

}  // namespace
}  // namespace game
