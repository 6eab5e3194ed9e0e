#pragma once
// A weapon on show: whoever touches it and does not carry one takes it.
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
