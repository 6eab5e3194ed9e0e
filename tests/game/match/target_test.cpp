#include "game/match/target.h"

#include <gtest/gtest.h>

#include "game/core/tables/weapon_data.h"
#include "game/weapons/combat.h"
#include "tests/support/bystander.h"

namespace game {
namespace {

class TargetRange : public testing::Test {
protected:
    Game game;
    Game::Use use{game};
    Bystander& shooter = game.root().add<Bystander>();
    Damage rifle = damage_of(WeaponData::get_def("m4a1"));

    Target& put(float sway = 0) {
        auto made = make<Target>();
        made->move_range = sway;
        made->set_position({0, 0, -10});
        return game.root().add(std::move(made));
    }
    ShotResult shoot(float height) { return Combat::fire_bullet(shooter, {0, height, 0}, {0, 0, -1}, rifle); }
};

TEST_F(TargetRange, FallsByItsWoundsAndStandsAgain) {
    Target& target = put();
    EXPECT_TRUE(shoot(1.64f).result.headshot);
    target.hp = Target::MAX_HP;
    DamageResult chest = shoot(1.2f).result;
    EXPECT_FALSE(chest.headshot);
    EXPECT_EQ(target.hp, Target::MAX_HP - rifle.dmg->peito);
    DamageResult last;
    for (int shots = 0; shots < 20 && !last.killed; ++shots) last = shoot(1.2f).result;
    EXPECT_TRUE(last.killed);
    EXPECT_FALSE(target.take_damage(50, {0, 1, -10}, &shooter, rifle));
    game.run(0.1);
    EXPECT_FALSE(shoot(1.2f).target);
    EXPECT_FALSE(target.visible());
    game.run(Target::RESPAWN_TIME);
    EXPECT_TRUE(shoot(1.2f).target);
    EXPECT_TRUE(target.visible());
}

TEST_F(TargetRange, WhatIsNotLethalLeavesOnePoint) {
    Target& target = put();
    rifle.non_lethal = true;
    for (int i = 0; i < 10; ++i) EXPECT_FALSE(shoot(1.2f).result.killed);
    EXPECT_EQ(target.hp, 1);
}

TEST_F(TargetRange, SwaysAboutItsPlace) {
    Target& target = put(2.5f);
    game.run(kStep);
    float low = 0, high = 0, fastest = 0, before = target.position().x;
    for (int i = 0; i < 380; ++i) {  // a full turn takes 2 pi seconds
        game.run(kStep);
        float x = target.position().x;
        fastest = std::max(fastest, std::abs(x - before) / kStep);
        low = std::min(low, x), high = std::max(high, x), before = x;
    }
    EXPECT_NEAR(low, -2.5f, 0.01f);
    EXPECT_NEAR(high, 2.5f, 0.01f);
    EXPECT_NEAR(fastest, 2.5f, 0.01f);
}

}  // namespace
}  // namespace game
