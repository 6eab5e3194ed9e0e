#pragma once
// A pilot for battle royale: it jumps over a town, goes for chests and guns, heals wounds and keeps out of the fire.
#include "tools/together/pilot.h"

namespace game {

class Islander : public Pilot {
public:
    Islander() { runs_about = sprints = true, leg = 80; }
    int passes = 0;           // number of towns to pass before the jump
    bool keeps_diary = true;  // on the terminal
    void step(float dt) override;

protected:
    Vec3 choose_goal(const Player& me) override;
    bool takes_what_is_offered() const override;

private:
    void note(std::string_view what);
    void note_news(const Player& me);
    void note_halts();
    void come_down(Player& me, float dt);
    void tend(const Player& me, float dt);
    void look_at_map(const Player& me, float dt);
    static bool is_armed(const Player& me);
    Placed* nearest_thing(const Player& me);

    std::string noted_;
    size_t halts_ = 0;  // noted
    Vec3 land_at_ = kNowhere;
    std::set<std::string> passed_;  // towns
    std::vector<Vec3> tried_;       // places where it has been for a thing
    std::set<float> searched_;      // places, by their x
    Vec3 shot_at_ = kNowhere;       // place of an enemy who shows on the map
    float shot_since_ = 0;          // [s]
    float calm_ = 0;                // [s] without an enemy
    bool press_ = false;
};

}  // namespace game
