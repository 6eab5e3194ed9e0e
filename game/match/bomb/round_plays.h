#pragma once
// What each fighter did in a round, and which of them did most.
#include <string>
#include <vector>

#include "game/shared/mode_events.h"

namespace game {

class RoundPlays {
public:
    struct Play {
        Ref<Fighter> who;
        std::string name;
        int team = 0;
        int kills = 0, heads = 0;
        std::string weapon;  // weapon of the latest kill
        bool plant = false, defuse = false;
    };
    void clear() { plays_.clear(); }
    Play& of(Fighter& who);
    void count(const Kill& kill);
    // As the banner tells it; empty: nobody stood out.
    std::string _best_play(int winner, int winners_alive) const;

private:
    static bool _is_clutch(const Play& play, int winner, int winners_alive);
    std::vector<Play> plays_;  // in the order of their first deeds
};

}  // namespace game
