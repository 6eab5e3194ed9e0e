#pragma once
// Ladders: a player in a ladder's reach who walks toward the rungs climbs, and so does one who steps backward off
// the edge at its top.
#include "game/player/activity.h"

namespace game {

class LadderClimb : public Activity {
public:
    explicit LadderClimb(Player& player) : Activity(player, Turn::moving) {}
    bool step(float dt, Vec2 input) override;
    void end() override { on_ = false; }
    std::string_view name() const override { return on_ ? "Escada" : ""; }

private:
    bool on_ = false;
    bool stood_ = false;  // stood on a floor in the last step
};

}  // namespace game
