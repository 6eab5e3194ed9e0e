#pragma once
// How bots fight: how soon after the first sight they shoot, at each difficulty, how many shots a kill takes, how
// restless they are meanwhile, and whether the dead had a chance.
#include <array>
#include <map>
#include <utility>
#include <vector>

#include "game/bots/bot.h"
#include "game/match/game_mode.h"

namespace game {

class FightRecord {
public:
    void listen(GameMode& match);
    void look(const GameMode& match);  // after each step
    void print();                      // of all matches

private:
    static constexpr size_t PERSON = 3;  // after the three difficulties
    struct Side {
        std::vector<float> waits;  // [s] from seeing an enemy to the first shot at it
        int kills = 0, deaths = 0, shots = 0, hits = 0;
        float lived = 0;  // [s]
    };
    struct Watched {
        Ref<Fighter> enemy, before;
        float seen_at = -1;                         // [s] of match_time; -1: the bot has shot since then
        float changed_at = -100, turned_at = -100;  // [s]
        Vec3 way{0};
    };
    struct Wound {
        float first = 0, last = -100;  // [s]
    };
    void note(const GameMode& match, const Kill& kill);
    void watch(const Bot& bot, float now);
    static size_t side_of(const Fighter& who);

    std::map<Ref<Fighter>, Watched> watched_;
    std::map<std::pair<Ref<Fighter>, const Object*>, Wound> wounds_;  // by victim and attacker
    std::array<Side, PERSON + 1> sides_;
    std::vector<float> dying_;  // [s] from the killer's first hit on
    int unseen_ = 0;            // of them: whose killer was not the one they fought
    int in_back_ = 0;           // who turned their backs to the killer and never shot after the first hit
    int let_be_ = 0;            // of them: who saw the killer
    float fights_ = 0;          // [s] with an enemy in sight
    int to_and_fro_ = 0, reversed_ = 0;
};

}  // namespace game
