#pragma once
// Which side wins the rounds of bomb rounds, with what in its hands: are they fair?
#include <map>
#include <string>
#include <vector>

#include "game/match/game_mode.h"

namespace game {

class BombShares {
public:
    void listen(GameMode& match);
    void print() const;

private:
    enum Side { ATTACK, DEFENCE };
    struct Share {
        int rounds = 0, won = 0;  // by the attack
    };
    struct Round {
        int rifles[2] = {};
        int left[2] = {};  // alive when the charge was planted
        bool planted = false;
    };
    static void count(Share& share, bool won) { ++share.rounds, share.won += won; }
    void begin(const GameMode& match);
    void end(const GameMode& match, const BombRoundEnd& it);

    Round round_;
    std::map<std::string, Share> shares_;  // by what the sides held, and by how many were left at the plant
    std::map<std::string, int> ends_;      // by reason
    std::map<std::string, int> guns_[2];   // held when a round began, pistol rounds left out
    std::map<std::string, int> kills_[2];  // by weapon
    int armed_ = 0;                        // rounds that count for guns_
    float armor_[2] = {};
};

}  // namespace game
