#pragma once
// The numbers of bomb rounds.
#include "game/shared/bomb_rounds.h"
#include "game/shared/shop.h"

namespace game {

struct BombRules : BombGoods {
    // --- rounds --------------------------------------------------------------------------------------------
    static constexpr int TEAM_SIZE = BOMB_TEAM_SIZE, ROUNDS_TO_WIN = 5;
    static constexpr int MAX_ROUNDS = 8;   // as texts say; a ninth round decides a draw
    static constexpr int HALF_ROUNDS = 4;  // after which the sides swap
    static constexpr float FREEZE_TIME = 12, ROUND_TIME = 115, END_DELAY = 6;  // [s]

    // --- the charge ----------------------------------------------------------------------------------------
    static constexpr float BOMB_TIME = 70, PLANT_TIME = 3.2f;       // [s]
    static constexpr float PICK_BOMB_DIST = 1.6f, DEFUSE_DIST = 2;  // [m]
    // [m] within which the charge kills, and from which on it does nothing
    static constexpr float BOMB_KILL_R = 10, BOMB_R = 26;

    // --- money ---------------------------------------------------------------------------------------------
    static constexpr int BOMB_START_MONEY = 800, MAX_MONEY = 16000;
    static constexpr int WIN_ELIM = 3250, WIN_BOMB = 3500, WIN_TIME = 3250;
    // By the number of rounds lost in a row before.
    static constexpr int LOSS_BONUS[] = {1400, 1900, 2400, 2900, 3400};
    // For the side that planted the charge and lost all the same.
    static constexpr int PLANT_TEAM_BONUS = 800;
    static constexpr int PLANT_REWARD = 300, DEFUSE_REWARD = 300;

    // --- the shop ------------------------------------------------------------------------------------------
    static constexpr int BOMB_MAG_PRICE = 1200;
    static constexpr int bomb_optic_price(std::string_view id) {
        return id == "1x" || id == "holo" ? 200 : id == "2x" ? 400 : 1000;
    }
    static constexpr float BUY_RADIUS = 16, BUY_PER_SPAWN = 0.4f;  // [m]
};

}  // namespace game
