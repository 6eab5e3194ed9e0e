#include "game/match/zone/zone_mode.h"
#include "tests/game/match/match_test.h"

namespace game {
namespace {

struct ZoneControl : MatchTest<ZoneMode> {
    void clear_zone() {
        for (const auto& one : mode->combatants) one->teleport_to({0, 0.1f, 38});
    }
    Fighter& of_team(int team) {
        for (const auto& one : mode->combatants)
            if (one->team == team && one != mode->player) return *one;
        std::abort();
    }
    float scored(float seconds = 2) {  // by all teams together
        const ZoneView before = *mode->zone_view();
        game.run(seconds);
        float sum = 0;
        for (int i = 0; i < ZoneView::TEAM_COUNT; ++i) sum += mode->zone_view()->scores[i] - before.scores[i];
        return sum;
    }
};

TEST_F(ZoneControl, ATeamAloneInTheZoneScores) {
    start();
    clear_zone();
    EXPECT_EQ(scored(), 0);
    EXPECT_EQ(mode->zone_owner, -1);
    of_team(1).teleport_to(mode->zone_pos() + Vec3(10, 0, 0));
    EXPECT_FLOAT_EQ(scored(), 1);
    EXPECT_EQ(mode->zone_owner, 1);
    of_team(1).teleport_to(mode->zone_pos() + Vec3(3, 0, 0));
    EXPECT_FLOAT_EQ(scored(), 2);
    of_team(2).teleport_to(mode->zone_pos() + Vec3(-14, 0, 0));
    EXPECT_EQ(scored(), 0);
    EXPECT_EQ(mode->zone_owner, -2);

    clear_zone();
    const int money = mode->money;
    mode->player->teleport_to(mode->zone_pos());
    EXPECT_FLOAT_EQ(scored(), 2);
    EXPECT_EQ(mode->money, money + 2 * ZoneMode::ZONE_TICK_REWARD);
}

TEST_F(ZoneControl, TheZoneMovesAndSaysWhere) {
    start();
    clear_zone();
    const std::string first(mode->zone_name());
    const int version = mode->zone_version;
    game.run(ZoneMode::ZONE_DURATION - ZoneMode::ZONE_WARNING - 1);
    EXPECT_EQ(mode->zone_view()->next_zone_name, "");
    game.run(2);
    const std::string next = mode->zone_view()->next_zone_name;
    EXPECT_NE(next, first);
    EXPECT_NE(next, "");
    game.run(ZoneMode::ZONE_WARNING);
    EXPECT_EQ(mode->zone_name(), next);
    EXPECT_EQ(mode->zone_version, version + 1);
}

TEST_F(ZoneControl, FiveHundredPointsWin) {
    start();
    mode->add_score(2, 499.5f);
    mode->add_score(2, 2);
    EXPECT_EQ(mode->state, Mode::State::ENDED);
    EXPECT_EQ(mode->winner, 2);
    EXPECT_EQ(mode->zone_view()->scores[2], 500);
}

TEST_F(ZoneControl, KillsPayAndScore) {
    start();
    const int money = mode->money;
    clear_zone();
    kill(of_team(1), mode->player);
    EXPECT_EQ(mode->money, money + ZoneMode::KILL_REWARD);
    EXPECT_FLOAT_EQ(mode->zone_view()->scores[0], ZoneMode::KILL_POINTS);
    kill(of_team(0), &fighter(1) == &of_team(0) ? &fighter(2) : &fighter(1));  // the victim's own side
    EXPECT_FLOAT_EQ(mode->zone_view()->scores[0], ZoneMode::KILL_POINTS);
}

TEST_F(ZoneControl, TheShopChargesForWhatItGives) {
    start();
    Weapon& weapon = *mode->player->weapon;
    weapon.reset_loadout();
    mode->money = 5000;
    EXPECT_TRUE(mode->buy_weapon("ak47"));
    EXPECT_EQ(mode->money, 2300);
    EXPECT_FALSE(mode->buy_weapon("ak47"));
    EXPECT_FALSE(mode->buy_weapon("m4a1"));
    weapon._equip(Weapon::KNIFE);
    EXPECT_EQ(mode->accessory_slot(), 0);
    EXPECT_TRUE(mode->buy_optic("1x"));
    EXPECT_FALSE(mode->buy_optic("1x"));
    mode->money = 1000;
    mode->player->armor = 149;
    EXPECT_TRUE(mode->buy_armor());
    EXPECT_EQ(mode->money, 0);
    EXPECT_FALSE(mode->buy_grenade("frag"));
    mode->money = 2000;
    int bought = 0;
    while (mode->buy_grenade("frag")) ++bought;
    EXPECT_EQ(bought, WeaponData::GRENADES["frag"].max - 1);  // the player had one
    EXPECT_EQ(mode->money, 2000 - bought * WeaponData::GRENADES["frag"].price);
}

}  // namespace
}  // namespace game
