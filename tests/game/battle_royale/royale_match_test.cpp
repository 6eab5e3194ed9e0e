#include "game/battle_royale/br_mode.h"
#include "game/hud/backpack_moves.h"
#include "game/loot/reach.h"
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

// The champion may have won in the sea, in the last enemy's fire, or lying on the ground.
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

TEST_F(Royale, TheOthersFightOnWhenThePlayerHasFallen) {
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
TEST_F(Royale, WhoFallsAfterTheLastEnemyHasWon) {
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

TEST_F(Royale, InThePlaneOneLooksWhereItFlies) {
    BRMode& match = start();
    game.run(0.1);
    const std::vector<RoyaleView::Flight>& planes = match.royale_view()->planes;
    const auto mine = std::ranges::find(planes, true, &RoyaleView::Flight::mine);
    ASSERT_NE(mine, planes.end());
    EXPECT_GT(glm::dot(match.player->ahead(), mine->dir), 0.99f);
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

TEST_F(Royale, WhoseLineFellInTheAirComesBackUnderAParachute) {
    BRMode& match = start();
    game.run(0.5);
    match.player->jump_from_plane();
    game.run(1);
    match.net_rejoined(match.rejoin_snapshot());
    EXPECT_EQ(match.player->sky_state, SkyState::FREEFALL);
    game.run(40);
    EXPECT_TRUE(match.player->alive);
    EXPECT_TRUE(match.player->is_on_floor());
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

TEST_F(Royale, ATokenBringsThePlayerBackOnce) {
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

// Rounds for a gun that the player has, plates and bandages; neither what others need nor what somebody has dropped.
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

TEST_F(Royale, WhatLeavesTheBackpackStaysOnTheGround) {
    Player& me = *land().player;
    me.weapon->inv.clear();
    for (const std::string_view id : {"medkit", "plate", "bandage", "ammo_leve"}) {
        me.weapon->inv.add(id, 3);
        BackpackMoves(me)._on_drop_slot(0);
        game.run(1);
        EXPECT_EQ(me.weapon->inv.count(id), 0) << id;
    }
}

TEST_F(Royale, TheKeyTakesWhatThePlayerLooksAtAndElseWhatAddsSomething) {
    BRMode& match = land();
    Player& me = *match.player;
    me.weapon->take_weapon({.type = "weapon", .id = "ak47"});
    me.respawn_at({-20, 0.1f, 15});  // where no chest stands
    auto lay = [&](const LootItem& item, float ahead) {
        return WorldItems::current().spawn(match, me.feet() + ahead * me.ahead() + kUp, item);
    };
    WorldItem *gun = lay({.type = "weapon", .id = "m4a1"}, 0.8f), *token = lay({.type = "revida"}, 1.6f);
    game.run(0.1);
    EXPECT_EQ(nearest_interactable(me), token);
    const Vec3 there = gun->world_position() - me.camera->world_position();
    me.turn(0, std::atan2(there.y, glm::length(flat(there))));
    game.run(0.1);
    EXPECT_EQ(nearest_interactable(me), gun);
}

}  // namespace
}  // namespace game
