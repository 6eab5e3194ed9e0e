/*
 * Moves a camera along a row of houses and watches which of them the reflection probes serve.
 * There are more houses than probes, so the pool gives its probes to the nearest ones and hands
 * them on as the camera travels. Probes are followed as objects and not just by place, which shows
 * how many had to move.
 */
#include "game/worldkit/interior_probes.h"

#include <gtest/gtest.h>

#include <map>

#include "engine/scene/graphics.h"

namespace game {
namespace {

TEST(InteriorProbes, GoWithTheCameraAndMoveNoMoreThanTheyMust) {
    Graphics::set_has_display(true);
    Game game;
    Game::Use use(game);
    std::vector<InteriorSpot> houses;  // in a row, 5 m apart, up to x = 95
    for (int i = 0; i < 20; ++i) houses.push_back({{Mat3(1), Vec3(5 * i, 2, 0)}, {4, 4, 6}});
    Camera& eye = game.root().add<Camera>();
    const InteriorProbes& pool = InteriorProbes::create(game.root(), houses);

    std::map<const Object*, float> before;
    auto served = [&] {  // by x
        std::map<const Object*, float> now;
        for (const ReflectionProbe* probe : pool.find_all<ReflectionProbe>())
            if (probe->visible()) now[probe] = probe->world_position().x;
        return now;
    };
    auto go_to = [&](float x) {
        eye.set_position({x, 1.7f, 0});
        // A little longer than the pool waits between two looks at the camera, so that the new
        // place has been noticed.
        game.run(InteriorProbes::RECHECK + 0.05f);
        return served();
    };
    auto places = [](const std::map<const Object*, float>& all) {
        std::vector<float> it;
        for (const auto& [probe, x] : all) it.push_back(x);
        std::ranges::sort(it);
        return it;
    };
    before = go_to(52);
    EXPECT_EQ(places(before), (std::vector<float>{35, 40, 45, 50, 55, 60, 65, 70}));
    // From 52 to 57 the eight nearest lose the house at 35, now 22 m away, and gain the one at 75,
    // 18 m away.
    const auto after = go_to(57);
    EXPECT_EQ(places(after), (std::vector<float>{40, 45, 50, 55, 60, 65, 70, 75}));
    int moved = 0;
    // `at` throws for a probe that was not showing before, so the same eight objects must still
    // serve.
    for (const auto& [probe, x] : after) moved += before.at(probe) != x;
    EXPECT_EQ(moved, 1);
    // The houses at 0 and 5 are 32 and 37 m away, the one at 10 already 42 m.
    EXPECT_EQ(places(go_to(-32)), (std::vector<float>{0, 5}));  // the next one is too far away
    EXPECT_TRUE(go_to(-60).empty());
    Graphics::set_has_display(false);
}

}  // namespace
}  // namespace game
