// Somebody goes to the lair with a rifle, and takes what lies beside the bear.
#include "game/battle_royale/br_mode.h"
#include "game/loot/chest.h"
#include "game/wildlife/bear.h"
#include "tests/game/match/match_test.h"
#include "tools/worlds/played/small_island_map.h"

namespace game {
namespace {

// The map maker and the bot count are set before start(), which begins the match with them. The
// bot is frozen, so the hunt is between the player and the bear.
struct BearHunt : MatchTest<BRMode> {
    BearHunt() {
        Makers::current().map = [](std::string_view) { return std::make_unique<SmallIslandMap>(); };
        MatchOptions::current().bot_count = 1;
        start();
        mode->freeze_bots = true;
        game.run(1);
    }
    Player& player() { return *mode->player; }
    Vec3 on_ground(Vec3 p) { return {p.x, mode->map->terrain_height(p) + 0.05f, p.z}; }
    // turn() takes differences, so the wanted yaw and pitch are reduced by the present ones. The
    // pitch comes from the rise over the flat distance: 3 m up at 3 m away is 45 degrees. The
    // player must have a head point, since it is dereferenced unchecked.
    void aim_at(Vec3 point) {
        const Vec3 way = point - *player().get_head_point();
        player().turn(angle_difference(player().rotation().y, yaw_forward(way)),
                      std::atan2(way.y, glm::length(flat(way))) - player().aim_pitch);
    }
};

TEST_F(BearHunt, ARifleFellsItAndItsChestOpens) {
    Bear& bear = *Bear::all().at(0);
    // At 36 m the bear has to sleep on, which is checked a second later, before the first shot.
    player().respawn_at(on_ground(bear.lair + Vec3(36, 0, 0)));
    player().weapon->give_weapon("m4a1");
    player().armor = 150;
    game.run(1);
    EXPECT_FALSE(bear.awake);
    Input::of_current().press("ads");
    Input::of_current().press("fire");
    // The aim is renewed in each step because the bear may move once it is hit; 1200 steps are the
    // limit.
    for (int i = 0; i < 60 * 20 && bear.alive; ++i) {
        aim_at(*bear.get_aim_point());
        game.run(kStep);
    }
    Input::of_current().release("fire");
    Input::of_current().release("ads");
    ASSERT_FALSE(bear.alive) << "it has " << bear.health << " left, the hunter " << player().health;
    EXPECT_TRUE(player().alive);
    EXPECT_EQ(mode->kill_feed.back().message, player().display_name + " abateu o URSO da caverna!");

    game.run(1);
    // The hoard is read a second after the death, and the cast gives null if it is missing or no
    // Chest, which ends the test here.
    auto* hoard = dynamic_cast<Chest*>(bear.hoard.get());
    ASSERT_TRUE(hoard);
    const Vec3 lies = hoard->world_position();
    EXPECT_LT(glm::distance(lies, bear.world_position()), 2.5f);
    EXPECT_NEAR(lies.y, mode->map->terrain_height(lies), 0.3f);
    // From 1.4 m beside the chest and with the crosshair on it, the key should reach the chest.
    player().respawn_at(on_ground(lies + Vec3(1.4f, 0, 0)));
    aim_at(lies);
    game.run(0.3);
    press("interact");
    EXPECT_TRUE(hoard->is_open);
    game.run(1);
    EXPECT_GE(WorldItems::current().near(lies, 4).size(), 3u);
}

}  // namespace
}  // namespace game
