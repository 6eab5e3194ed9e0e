#pragma once
// A player who stands still in a corner, and counts how long the others leave them alone there.
#include "game/shared/bot.h"

class Sitter : public game::BotSoldier {
public:
    void enter() override;
    void step(float dt) override;
    void respawn_at(game::Vec3 place) override;

    void print() const;

private:
    void hide();
    std::vector<float> times_alone_{0};  // [s] until a fighter saw this player, again and again
    bool hidden_ = false, seen_ = false;
};
