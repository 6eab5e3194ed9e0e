#pragma once
// A gun at a soldier's shoulder, with both hands on it. Its owner writes the values that it follows.
#include <memory>

#include "engine/anim/anim.h"
#include "game/content/assets.h"

namespace game {
using namespace engine;

class RifleRig : public Placed {  // "PosturaFuzil"
public:
    // Of the grip, in the body's space, where no shoulder tells it.
    static constexpr Vec3 AIM_POS{0.19f, 1.25f, -0.3f};
    static constexpr Vec3 LOW_POS{0.13f, 1.06f, -0.32f};

    // Without a skeleton only the gun hangs in the air.
    static RifleRig& attach(Placed& body, Skeleton* skeleton, std::unique_ptr<GunModel> gun);
    void set_enabled(bool on);
    void let_go();  // for good: the arms do as the clips say

    float pitch = 0;  // [rad] up
    Vec3 away{0};     // [m] of the head from where a standing soldier has it, in the body's space
    float low = 0;    // 0: the soldier aims; 1: carries the gun low
    float raise = 0;  // 0 to 1, while firing
    float kick = 0;   // [m] that each shot adds
    GunModel* gun = nullptr;

    void frame(float dt) override;

private:
    class Shoulder;
    std::vector<Ref<Modifier>> holds_;
    float carried_ = -0.55f;  // [rad] up, while it is carried low
    float low_now_ = 0, raise_now_ = 0, pitch_now_ = 0;
};

}  // namespace game
