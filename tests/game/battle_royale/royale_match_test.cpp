#include "game/battle_royale/br_mode.h"
#include "game/battle_royale/visits.h"
#include "game/vehicles/vehicle.h"
#include "tests/game/match/match_test.h"

namespace game {
namespace {

struct EndView : MatchMenu {
    std::string title, text;
    void open_end(std::string with, std::string under) override { title = with, text = under; }
};

struct Royale : MatchTest<BRMode> {
    EndView end;
    Royale() { MatchOptions::current().bot_count = 3; }

    // Everybody stands on the ground, far from the others.
    BRMode& land() {
        mode = nullptr;
        BRMode& match = start();
        end.make_current();
        for (size_t i = 0; i < match.combatants.size(); ++i)
            fighter(i).respawn_at(Vec3(20 * float(i) - 30, 0.1f, 0));
        game.run(0.2);
        return match;
    }
};

TEST_F(Royale, WhoKillsTheLastOneHasWon) {
    BRMode& match = land();
    for (size_t i = 1; i <= 3; ++i) {
        EXPECT_EQ(match.state, Mode::State::PLAYING);
        kill(fighter(i), match.player);
        game.run(0.1);
    }
    game.run(8);
    EXPECT_EQ(match.placement, 1);
    EXPECT_EQ(end.title, "VITORIA ROYALE!");
    EXPECT_NE(end.text.find("Colocacao: #1 de 4\nAbates: 3"), std::string::npos) << end.text;
}

// He may have won in the sea, in his last enemy's fire, or lying on the ground.
TEST_F(Royale, NothingKillsTheChampionAfterTheEnd) {
    BRMode& match = land();
    match.player->downed = true;
    match.player->downed_wait = 0.5f;  // [s]
    for (size_t i = 1; i <= 3; ++i) kill(fighter(i), match.player);
    game.run(1);
    ASSERT_EQ(match.state, Mode::State::ENDED);
    Damage fire;
    fire.name = "Fogo";
    match.player->take_damage(500, match.player->feet(), nullptr, fire);
    EXPECT_TRUE(match.player->alive);
    EXPECT_EQ(match.player_deaths, 0);
}

TEST_F(Royale, TheOthersFightOnWhenHeHasFallen) {
    BRMode& match = land();
    kill(*match.player, &fighter(1));
    EXPECT_EQ(match.placement, 4);
    game.run(3);
    EXPECT_EQ(match.state, Mode::State::PLAYING);
    kill(fighter(2), &fighter(1));
    kill(fighter(3), &fighter(1));
    game.run(10);
    EXPECT_EQ(match.state, Mode::State::ENDED);
    EXPECT_EQ(end.title, "FIM DA PARTIDA");
    EXPECT_EQ(end.text.find("Vencedor: " + fighter(1).display_name), 0u) << end.text;
}

// One grenade for both of them.
TEST_F(Royale, WhoFallsWithTheLastOneHasWonIfHeFallsAfterHim) {
    for (const bool after : {true, false}) {
        BRMode& match = land();
        kill(fighter(1), match.player);
        kill(fighter(2), match.player);
        game.run(0.1);
        if (!after) kill(*match.player, &fighter(3));
        kill(fighter(3), match.player);
        if (after) kill(*match.player, match.player);
        game.run(10);
        EXPECT_EQ(match.state, Mode::State::ENDED);
        EXPECT_EQ(match.placement, after ? 1 : 2);
        EXPECT_EQ(end.title, after ? "VITORIA ROYALE!" : "FIM DA PARTIDA");
    }
}

TEST_F(Royale, WhoIsKilledInThePlaneComesBackOverLand) {
    MatchOptions::current().resurgence = true;
    BRMode& match = start();
    game.run(0.5);
    ASSERT_EQ(match.player->sky_state, SkyState::PLANE);
    kill(*match.player, nullptr);
    game.run(Returns::RES_WAIT - 1);  // meanwhile the planes have gone
    EXPECT_FALSE(match.player->alive);
    game.run(1.2);
    EXPECT_TRUE(match.player->alive);
    EXPECT_EQ(match.player->sky_state, SkyState::FREEFALL);
    EXPECT_LT(glm::length(flat(match.player->feet())), match.map->half);
}

// He has neither fired nor been hit for more than a minute.
TEST_F(Royale, WhoMeetsNobodyIsVisited) {
    BRMode& match = land();
    auto& bot = dynamic_cast<BotSoldier&>(fighter(3));  // the others, who are nearer, have no gun
    bot.set_weapon("ak47", "");
    bot.set_position({35, 0, 0});
    match.player->set_position({-35, 0, 0});
    match.player->time = match.match_time = 200;
    for (const bool alone : {true, false}) {
        if (!alone) match.player->last_shot_time = match.player->time;
        EXPECT_EQ(match.get_objective_spot(bot).pos.x < 0, alone);
    }
}

// Also outside the next circle, as far as there is time before the fire. In the last circles nobody leaves them for it.
TEST_F(Royale, VisitorsComeBeforeTheFire) {
    BRMode& match = land();
    auto& bot = dynamic_cast<BotSoldier&>(fighter(3));
    bot.set_weapon("ak47", "");
    match.player->time = 200;
    Rng rng(3);
    Storm storm({600, [](Vec3 p, float) { return p; }}, 960, false);
    while (storm.phase < 1) storm.step(1, 60, rng);
    // Opposite to where the fire goes first.
    const Vec3 way = normalise(storm.next.center - storm.now.center);
    match.player->set_position(storm.now.center - way * (0.9f * storm.now.radius));
    bot.set_position(match.player->feet() + 150.0f * way);
    const auto visits = [&] { return who_is_alone(bot, match.combatants, storm, rng).has_value(); };
    const auto goes_out = [&] {
        return !storm.next.holds(who_is_alone(bot, match.combatants, storm, rng).value().place);
    };
    EXPECT_FALSE(storm.next.holds(match.player->feet()));
    EXPECT_TRUE(goes_out());
    match.player->swimming = true;
    EXPECT_TRUE(who_is_alone(bot, match.combatants, storm, rng)->at_sea);
    match.player->swimming = false;
    match.player->vehicle = &Vehicle::spawn(match, "jetski", match.player->feet(), 0);
    EXPECT_TRUE(who_is_alone(bot, match.combatants, storm, rng)->at_sea);
    std::exchange(match.player->vehicle, nullptr)->free();

    Fighter& mate = fighter(1);  // beside him, and in a fight
    mate.team = match.player->team;
    mate.set_position(match.player->feet() + Vec3(5, 0, 0));
    mate.last_shot_time = mate.time;
    EXPECT_FALSE(visits());
    mate.team = 9;
    EXPECT_TRUE(visits());

    while (!storm.shrinking) storm.step(1, 60, rng);
    const float left = storm.reaches(match.player->feet());
    EXPECT_GT(left, 0);
    const Vec3 met = who_is_alone(bot, match.combatants, storm, rng).value().place;
    EXPECT_GT(storm.reaches(met), left + 10);
    for (float t = 0; t < left + 2; t += 0.5f) storm.step(0.5f, 60, rng);
    EXPECT_FALSE(storm.now.holds(match.player->feet()));  // as was told
    storm.phase = 5;
    EXPECT_FALSE(goes_out());
}

// From the plane, in the air, dead, and as the winner.
TEST_F(Royale, OneLeavesAtAnyMoment) {
    for (int moment = 0; moment < 4; ++moment) {
        BRMode& match = start();
        end.make_current();
        game.run(0.5);
        if (moment == 1) match.player->jump_from_plane(), game.run(0.5);
        if (moment == 2) kill(*match.player, &fighter(1)), game.run(1);
        if (moment == 3) {
            for (size_t i = 1; i <= 3; ++i) kill(fighter(i), match.player);
            game.run(2);
            EXPECT_EQ(match.state, Mode::State::ENDED);
        }
        game.change_scene("menu");
        game.run(10);
        EXPECT_FALSE(Mode::present());
        mode = nullptr;
    }
}

TEST_F(Royale, ATokenBringsHimBackOnce) {
    BRMode& match = land();
    match.player->has_revida = true;
    kill(*match.player, &fighter(1));
    EXPECT_EQ(match.alive_count(), 4);
    game.run(Returns::RES_WAIT + 0.2);
    EXPECT_TRUE(match.player->alive);
    EXPECT_TRUE(match.player->is_skydiving());
    kill(*match.player, &fighter(1));
    EXPECT_EQ(match.alive_count(), 3);
}

// Rounds for a gun that he has, plates and bandages; neither what others need nor what somebody has dropped.
TEST_F(Royale, PlainGoodsComeAlong) {
    BRMode& match = land();
    const Vec3 feet = match.player->feet();
    const Inventory& bag = match.player->weapon->inv;
    const int light = bag.count("ammo_leve"), bandages = match.player->bandages();
    auto lay = [&](LootItem item) { WorldItems::current().spawn(match, feet + Vec3(0.5f, 0.5f, 0), item); };
    lay({.type = "ammo", .id = "leve", .n = 20});
    lay({.type = "ammo", .id = "sniper", .n = 5});
    lay({.type = "bandage", .n = 1});
    lay({.type = "bandage", .n = 1, .largado = true});
    game.run(1);
    EXPECT_EQ(bag.count("ammo_leve"), light + 20);
    EXPECT_EQ(bag.count("ammo_sniper"), 0);
    EXPECT_EQ(match.player->bandages(), bandages + 1);
}

}  // namespace
}  // namespace game
