#pragma once
#include "game/match/yard.h"

namespace game {

// The yard with two sites, where no arena for bomb rounds stands.
class BombYard : public Yard {
public:
    BombYard();
    const BombPlan* bomb_plan() const override { return &plan_; }
    std::string_view site_at(Vec3 point) const override;

private:
    BombPlan plan_;
};

}  // namespace game
