#pragma once
// A weapon on show: a player who touches it gets one, unless they carry one already.
#include <string>

#include "engine/physics/physics.h"

namespace game {
using namespace engine;

class WeaponPickup : public Area {
public:
    std::string weapon_id = "ak47";
    void enter() override;
    void frame(float dt) override;

private:
    void touched(Body& who);
    Ref<Placed> gun_;
};

}  // namespace game
