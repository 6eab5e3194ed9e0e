#pragma once
// Dust, spray and sparks of a vehicle that is seen to move, whichever machine moves it.
#include "engine/scene/particles.h"
#include "game/core/career/battle_pass.h"

namespace game {

class Vehicle;

// [m/s] from one drawn frame to the next.
class DrawnSpeed {
public:
    float of(const Placed& body, float dt) {
        const Vec3 here = body.drawn_position();
        const float moved = somewhere(before_) ? glm::distance(here, before_) : 0;
        before_ = here;
        return moved / std::max(dt, 0.001f);
    }

private:
    Vec3 before_ = kNowhere;
};

// Behind the car's wheels, off the water.
class VehicleDust : public Placed {
public:
    static constexpr float MIN_SPEED = 6;  // [m/s]
    explicit VehicleDust(Vehicle& vehicle) : vehicle_(vehicle) {}
    void enter() override;
    void frame(float dt) override;

private:
    Vehicle& vehicle_;
    Emitter* emitter_ = nullptr;
    DrawnSpeed speed_;
};

// Premium paint: bodywork that glows as it gets faster, and sparks from the exhausts.
class VehicleSkinFx : public Placed {
public:
    static constexpr float HOT_SPEED = 26, FIRE_SPEED = 11;  // [m/s]
    VehicleSkinFx(Vehicle& vehicle, const CarPaint& paint) : vehicle_(vehicle), paint_(paint) {}
    void enter() override;
    void frame(float dt) override;

private:
    Vehicle& vehicle_;
    const CarPaint& paint_;
    std::vector<MaterialPtr> mats_;
    std::vector<Emitter*> flames_;
    DrawnSpeed speed_;
    float heat_ = 0;  // 0 to 1
};

}  // namespace game
