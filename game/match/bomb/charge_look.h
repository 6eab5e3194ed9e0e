#pragma once
// What is seen and heard of the charge: the box with its red light, the beeps of a burning fuse, the explosion.
#include "engine/scene/light.h"
#include "engine/scene/sound.h"

namespace game {
using namespace engine;

class ChargeLook {
public:
    void show(Object& match, Vec3 at, bool armed);
    void hide();
    void tick(Object& match, float left, float dt);  // `left`: [s] until the charge explodes
    static void blast(Object& match, Vec3 at);

private:
    Ref<Placed> model_;
    Ref<PointLight> led_;
    Ref<SoundPlayer3D> beeper_;
    float to_beep_ = 0;  // [s] until the next beep
};

}  // namespace game
