#pragma once
// What a fighter sees of itself: the gun and the arms before a camera that stands in place of the fighter's eyes.
// The spectator and the kill cam look through it.
#include <memory>
#include <string>

#include "engine/scene/view.h"
#include "game/cameras/spectator_proxy.h"

namespace game {

class Weapon;

float yaw_of(const Placed& who);
float aim_pitch(const Fighter& who);    // [rad], upward
Doing shown_doing(const Fighter& who);  // for bots, with what they hold only for a while

class WatchedHands {  // ends with the camera and the parent
public:
    WatchedHands(Object& parent, Camera& camera) : parent_(parent), camera_(camera) {}

    struct Look {
        Vec3 feet{0};
        float yaw = 0, pitch = 0;
        bool aims = false;
    };
    // To be called in each frame, once the camera stands where it should. True: the fighter has fired since the last
    // frame.
    bool follow(const Fighter& who, const Doing& doing, const Look& look, float dt);
    void hide();
    float fov() const;
    Vec3 muzzle() const;  // the muzzle, or a point just below the eye

private:
    void take(const Fighter& who, const Doing& doing);

    Object& parent_;
    Camera& camera_;
    Ref<SpectatorProxy> proxy_;
    Ref<Weapon> gun_;
    std::string gun_key_, whose_;
    float seen_shot_ = -10;
    bool was_reloading_ = false;
};

}  // namespace game
