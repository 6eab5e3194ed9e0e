#pragma once
// Whether bots keep their heads in a fight: what they do before the eyes of an enemy instead of shooting, and whether
// they go after one upright.
#include <map>
#include <vector>

#include "game/bots/bot.h"
#include "game/match/game_mode.h"

namespace game {

class Composure {
public:
    void listen(GameMode& match);
    void look(const GameMode& match);  // after each step
    void print();                      // of all matches

private:
    struct Reload {
        bool runs = false, early = false;
        float seen = 0;  // [s] that an enemy was in sight meanwhile
    };
    void watch(const Bot& bot);
    void watch_reload(const Bot& bot);

    std::map<Ref<Fighter>, Reload> reloads_;
    std::vector<float> left_;  // share of the magazine, at each reload before an enemy
    float lived_ = 0, seen_ = 0, reloading_ = 0, runs_ = 0, askew_ = 0, hunts_ = 0, crouched_ = 0;  // [s]
    int early_ = 0, deaths_ = 0, died_early_ = 0;
};

}  // namespace game
