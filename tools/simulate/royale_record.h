#pragma once
// How matches of battle royale go, over all that are played: how long they last, how many live at each circle, what they
// die of, and how long nothing happens to anybody.
#include <map>
#include <string>
#include <vector>

#include "game/shared/mode_views.h"

namespace game {

class RoyaleRecord {
public:
    void look_at(const Mode& match, float seconds);  // each time so many have passed
    void count_end(const Mode& match);
    void print() const;

private:
    struct Life {
        float landed = -1, armed = -1, met = -1;  // [s] of the match; -1: not yet
        float quiet = 0;                          // [s] since an enemy, a shot or something found
        int bag = 0;                              // number of things that the fighter carries
        std::string gun;
    };
    void look_at(const Fighter& who, float time, float seconds);

    std::map<Ref<Fighter>, Life> lives_;  // of the running match
    int phase_ = -1, unarmed_ = -1;

    int matches_ = 0;
    std::vector<float> lengths_, landed_, armed_, met_, longest_quiet_;  // [s]
    std::map<int, std::vector<float>> alive_at_;                         // by phase
    std::vector<float> unarmed_after_;                                   // of those alive after 200 s
    float quiet_now_ = 0;
    std::string quietest_;  // who, when and where
    int crates_ = 0, opened_ = 0;
};

}  // namespace game
