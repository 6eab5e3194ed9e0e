#pragma once
// The numbers of bomb rounds: for the mode, its shop's screen and its panels.
#include "game/shared/bomb_rounds.h"

namespace game {

struct BombRules {
    // --- rounds --------------------------------------------------------------------------------------------
    static constexpr int TEAM_SIZE = BOMB_TEAM_SIZE, ROUNDS_TO_WIN = 5;
    static constexpr int MAX_ROUNDS = 8;   // as texts say; a ninth decides a draw
    static constexpr int HALF_ROUNDS = 4;  // after which the sides swap
    static constexpr float FREEZE_TIME = 12, ROUND_TIME = 115, END_DELAY = 6;  // [s]

    // --- the charge ----------------------------------------------------------------------------------------
    static constexpr float BOMB_TIME = 70, PLANT_TIME = 3.2f, DEFUSE_TIME = 10, DEFUSE_KIT_TIME = 5;  // [s]
    static constexpr float PICK_BOMB_DIST = 1.6f, DEFUSE_DIST = 2;                                    // [m]
    static constexpr float BOMB_KILL_R = 10, BOMB_R = 26;  // [m]: kills, and does nothing from there on

    // --- money ---------------------------------------------------------------------------------------------
    static constexpr int BOMB_START_MONEY = 800, MAX_MONEY = 16000;
    static constexpr int WIN_ELIM = 3250, WIN_BOMB = 3500, WIN_TIME = 3250;
    static constexpr int LOSS_BONUS[] = {1400, 1900, 2400, 2900, 3400};  // by rounds lost before in a row
    static constexpr int PLANT_TEAM_BONUS = 800;                         // for who planted and lost
    static constexpr int PLANT_REWARD = 300, DEFUSE_REWARD = 300;
    struct FamilyReward {
        std::string_view family;  // of weapons
        int money;
    };
    static constexpr FamilyReward KILL_REWARD_BY_MODEL[] = {
        {"rifle", 300},  {"smg", 600},    {"shotgun", 900}, {"sniper", 100},
        {"pistol", 300}, {"knife", 1500}, {"grenade", 300}};
    static constexpr int family_reward(std::string_view family) {
        for (const FamilyReward& it : KILL_REWARD_BY_MODEL)
            if (it.family == family) return it.money;
        return 300;
    }

    // --- the shop ------------------------------------------------------------------------------------------
    static constexpr float VEST = 100;  // armour points
    static constexpr int VEST_PRICE = 650, KIT_PRICE = 400, LANTERN_PRICE = 50, AMMO_MAG_PRICE = 50;
    static constexpr int BOMB_MAG_PRICE = 1200, BOMB_QUICK_PRICE = 1500;
    static constexpr int bomb_optic_price(std::string_view id) {
        return id == "1x" || id == "holo" ? 200 : id == "2x" ? 400 : 1000;
    }
    static constexpr float BUY_TIME = 25;                          // [s] of a live round
    static constexpr float BUY_RADIUS = 16, BUY_PER_SPAWN = 0.4f;  // [m]
};

}  // namespace game
