// The whole range, played by keys.
#include "game/match/training.h"

#include <gtest/gtest.h>

#include "engine/input/input.h"
#include "game/core/input_setup.h"
#include "game/core/settings.h"
#include "game/match/weapon_pickup.h"
#include "game/player/player.h"
#include "game/weapons/weapon.h"

namespace game {
namespace {

class TrainingRange : public testing::Test {
protected:
    Game game;
    Game::Use use{game};
    Player* player = nullptr;

    TrainingRange() {
        game.root().add<GameSettings>();
        game.root().add<GameInputSounds>();
        player = game.root().add<Training>().find<Player>();
        game.run(0.3);
    }
    void hold(std::string_view action, float seconds) {
        Input::of_current().press(action);
        game.run(seconds);
        Input::of_current().release(action);
    }
    void stand_at(Vec3 place, float yaw) {
        player->teleport_to(place);
        player->set_yaw(yaw);
        game.run(0.2);
    }
};

TEST_F(TrainingRange, LeaningOnTheCounterTakesTheWeapon) {
    EXPECT_EQ(player->weapon->def.id, "m4a1");
    hold("move_back", 2);
    EXPECT_LT(player->world_position().z, 10);  // before the counter, not on it
    EXPECT_EQ(player->weapon->def.id, "benelli");
    player->weapon->ammo = 1;
    hold("move_forward", 0.5f);
    hold("move_back", 1);
    EXPECT_EQ(player->weapon->ammo, player->weapon->mag_size());  // its own stand fills it up
}

TEST_F(TrainingRange, EveryStandGivesItsGunWithItsRounds) {
    std::vector<WeaponPickup*> stands = game.root().find_all<WeaponPickup>();
    ASSERT_GT(stands.size(), 10u);
    for (int round = 0; round < 2; ++round)
        for (WeaponPickup* stand : stands) {
            stand->entered(*player);
            const Weapon& held = *player->weapon;
            EXPECT_GE(held.reserve(), held.def.reserve) << stand->weapon_id;
        }
}

TEST_F(TrainingRange, OnlyASlideLeadsUnderTheBars) {
    stand_at({31, 0.1f, -4.5f}, 0);
    hold("move_forward", 4);
    EXPECT_GT(player->world_position().z, -11);
    stand_at({31, 0.1f, -5}, 0);
    Input::of_current().press("sprint");
    Input::of_current().press("move_forward");
    game.run(0.8);
    Input::of_current().press("crouch");
    game.run(0.7);
    EXPECT_LT(player->world_position().z, -11.5f);
}

TEST_F(TrainingRange, WhoDiesComesBack) {
    Damage fall;
    fall.damage = 500;
    player->take_damage(500, player->world_position(), nullptr, fall);
    EXPECT_FALSE(player->alive);
    game.run(2);
    EXPECT_TRUE(player->alive);
}

// Two minutes of somebody who presses everything: nothing breaks, nothing piles up, and the player stays in the
// building.
TEST_F(TrainingRange, BearsAnyPlayer) {
    Rng luck(7);
    Input& input = Input::of_current();
    const std::vector<std::string> actions = input.actions();
    auto objects = [this] {
        size_t count = 0;
        game.root().walk([&](Object&) { return ++count; });
        return count;
    };
    const size_t before = objects();
    for (int i = 0; i < 1200; ++i) {
        const std::string& action = actions[size_t(luck.whole(0, int(actions.size()) - 1))];
        luck.real() < 0.6 ? input.press(action) : input.release(action);
        input.push(
            InputEvent::of_motion({400, 300}, {float(luck.real(-250, 250)), float(luck.real(-90, 90))}));
        game.run(0.1);
        if (game.paused) input.push(InputEvent::of_key(key::escape, true));
        const Vec3 at = player->world_position();
        ASSERT_TRUE(Aabb({Vec3(-23, -1, -67), Vec3(41, 8, 14)}).contains(at))
            << at.x << ' ' << at.y << ' ' << at.z << " at " << i;
        ASSERT_GE(player->weapon->ammo, 0);
    }
    input.release_all();
    game.run(30);  // holes, fires and smoke are gone by then
    EXPECT_LT(objects(), before + 60);
}

}  // namespace
}  // namespace game
