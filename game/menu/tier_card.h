#pragma once
// One tier of the season pass: its reward, and whether it is locked, waits to be collected or is worn.
#include "game/core/career/battle_pass.h"
#include "game/menu/card.h"

namespace game {

struct RewardKind {
    std::string_view id, label;
    Color color;
};
const RewardKind& reward_kind(std::string_view id);  // arma, roupa, carro or xp

class TierCard : public Button {
public:
    struct State {
        bool reached = false, collectable = false, collected = false, worn = false, chosen = false;
    };
    static State state_of(int tier);  // everything but `chosen`

    TierCard(const MenuKit& kit, int tier, State state, std::string_view sample_gun);
    void paint(Painter& p) override;
    void paint_over(Painter& p) override;

private:
    MenuKit kit_;
    const int tier_;  // its number - 1
    const State state_;
};

}  // namespace game
