#pragma once
// Whom nobody has seen for a while. The nearest bot goes and looks for him, and another one if that one falls:
// the fight comes to everybody.
#include <vector>

#include "game/shared/bot.h"

namespace game {

class LeftAlone {
public:
    static constexpr float PATIENCE = 8, SEARCH = 15;  // [s]; then another one goes

    void look_round(const std::vector<Ref<Fighter>>& all, float dt);
    const Fighter* sought_by(const Fighter& who) const {
        return who_seeks_.get() == &who ? sought_.get() : nullptr;
    }

private:
    void send_nearest(const std::vector<Ref<Fighter>>& all);

    std::vector<float> alone_;  // [s] of each of them
    float since_ = 0;           // [s] the last look
    float searched_ = 0;        // [s]
    Ref<Fighter> sought_;
    Ref<BotSoldier> who_seeks_;
};

}  // namespace game
