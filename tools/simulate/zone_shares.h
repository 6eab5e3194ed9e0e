#pragma once
// What each team gets of the zones, over all matches that are played: is zone control fair?
#include <map>
#include <string>
#include <vector>

#include "game/shared/mode_views.h"

namespace game {

class ZoneShares {
public:
    void look_at(const Mode& match, float seconds);  // each time so many have passed
    void count_end(const Mode& match);
    void print() const;

private:
    static constexpr int kTeams = ZoneView::TEAM_COUNT;
    struct Share {
        std::vector<float> first;     // [s] after the zone came there
        float inside = 0, alone = 0;  // [s]
    };
    struct Place {
        int times = 0;
        Share of[kTeams];
    };
    std::map<std::string, Place> places_;
    int wins_[kTeams] = {}, deaths_[kTeams] = {}, matches_ = 0;
    float points_[kTeams] = {};

    int version_ = -1;
    float since_ = 0;  // [s] that the zone has been there
    bool came_[kTeams] = {};
};

}  // namespace game
