#pragma once
// What a damaged car shows of itself, so that its driver gets out before it explodes: smoke and flames from under the
// bonnet.
#include "engine/scene/light.h"
#include "engine/scene/particles.h"

namespace game {
using namespace engine;

class Vehicle;

class VehicleFire : public Placed {
public:
    explicit VehicleFire(const Vehicle& vehicle) : vehicle_(vehicle) {}
    void enter() override;
    void frame(float dt) override;

private:
    const Vehicle& vehicle_;
    Emitter *smoke_ = nullptr, *flames_ = nullptr;
    PointLight* light_ = nullptr;
    float time_ = 0;     // [s] of burning
    float wreck_t_ = 0;  // [s] since the end
};

}  // namespace game
