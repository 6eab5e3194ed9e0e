/*
 * Steps a raid by hand over ground that covers half of its disc and collects where its bombs turn
 * up, then flies it again with other frame lengths and expects the identical list. A second test
 * draws raids for a small and a large circle and checks their radius and how far they lie from the
 * circle's centre.
 */
#include "game/battle_royale/air_raid.h"

#include <gtest/gtest.h>

#include "game/shared/bodies.h"
#include "game/weapons/grenade.h"

namespace game {
namespace {

constexpr Raid kRaid{.center = {20, -3, 5}, .dir = {1, 0, 0}, .radius = 30, .seed = 77};

// Half of the disc lies over an abyss.
std::vector<Vec3> fly(const std::vector<float>& frames) {
    Game game;
    Game::Use use{game};
    Placed& world = game.root().add<Placed>();
    auto ground = make<StaticBody>();
    ground->set_layers(collision::world, 0);
    // The box is 30 wide around x = 35, so it reaches from 20 to 50 while the disc reaches from
    // -10 to 50. Its top is at 1.5 + 0.5 = 2, the height expected of the bombs.
    ground->add_shape(box_shape({30, 1, 200}), {Mat3(1), {35, 1.5f, 0}});
    world.add(std::move(ground));
    const Ref<AirRaid> raid(&world.add<AirRaid>(kRaid));
    game.run(0);

    std::vector<Vec3> bombs;
    float time = 0;
    for (int i = 0; raid; ++i) {
        const float dt = frames[size_t(i) % frames.size()];
        EXPECT_EQ(raid->is_bombing(), time < AirRaid::WARNING + 27 * AirRaid::BOMB_GAP) << time;
        raid->frame(dt);
        time += dt;
        // A bomb may still be there in a later frame, so it is told by its exact position and
        // listed once.
        for (Grenade* bomb : world.find_all<Grenade>())
            if (std::ranges::find(bombs, bomb->world_position()) == bombs.end())
                bombs.push_back(bomb->world_position());
        if (raid->freed()) break;
    }
    // Frames last up to 1 s, so a rough flight can overshoot the end by nearly that much.
    EXPECT_NEAR(time, 34.76f, 1.1f);
    return bombs;
}

TEST(AirRaid, TheSameBombsFallWhateverTheFrames) {
    const std::vector<Vec3> smooth = fly({1 / 60.0f}), rough = fly({0.5f, 0.02f, 1});
    EXPECT_EQ(smooth, rough);
    EXPECT_GT(smooth.size(), 5u);
    EXPECT_LT(smooth.size(), 24u) << "nothing falls into an abyss";
    for (const Vec3 bomb : smooth) {
        EXPECT_NEAR(bomb.y, 2, 0.01f);
        EXPECT_LE(flat_distance(bomb, kRaid.center), kRaid.radius);
    }
}

TEST(AirRaid, LiesInTheNextCircleAndIsNeverTiny) {
    Rng rng(3);
    for (int i = 0; i < 200; ++i) {
        const Raid small = AirRaid::choose({{5, 0, 5}, 30}, rng),
                   large = AirRaid::choose({{5, 0, 5}, 448}, rng);
        EXPECT_EQ(small.radius, 28);
        EXPECT_EQ(large.radius, 60);
        EXPECT_LE(flat_distance(large.center, {5, 0, 5}), 0.7f * 448 + 0.01f);
    }
}

}  // namespace
}  // namespace game
