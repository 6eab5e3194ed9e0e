#pragma once
// Finds fighters whom nobody has seen for a while. The nearest bot goes after them, and another one if that one
// falls or does not come through: the fight comes to everybody.
#include <vector>

#include "game/shared/bot.h"

namespace game {

class LeftAlone {
public:
    static constexpr float PATIENCE = 8, SEARCH = 25;  // [s] until a bot is sent, and until another one is

    void look_round(const std::vector<Ref<Fighter>>& all, float dt);

private:
    void count(const std::vector<Ref<Fighter>>& all);
    void choose_nearest(const std::vector<Ref<Fighter>>& all);

    std::vector<float> alone_;  // [s] that each fighter has been alone
    float since_ = 0;           // [s] since the last look
    float searched_ = 0;        // [s] that the bot has been on its way
    Ref<Fighter> sought_;
    Ref<BotSoldier> who_seeks_;
};

}  // namespace game
