#pragma once
// A fighter that walks from objective to objective and shoots enemies in sight: enough of a bot to try a mode
// without the real ones.
#include "game/shared/bot.h"

class PlainFighter : public game::BotSoldier {
public:
    void enter() override;
    void step(float dt) override;
    void respawn_at(game::Vec3 place) override;

private:
    void fall_out_of_the_world();
    void look_round();
    void shoot();
    void walk(float dt);

    engine::Ref<game::Fighter> enemy_;
    std::vector<engine::Vec3> path_;
    bool asked_ = false;  // for a path
    int zone_version_ = -1;
    float think_in_ = 0, shot_in_ = 0;  // [s]
};
