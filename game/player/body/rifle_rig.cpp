#include "game/player/body/rifle_rig.h"

#include <algorithm>
#include <string>

namespace game {
namespace {

struct Grip {
    Vec3 wrist, fingers, thumb;  // where it is, and the way that the fingers and the side of the thumb point
};
// The right hand is on the grip, the left one below the gun, no farther ahead than a bent arm reaches.
Grip right_grip() { return {{0.03f, -0.05f, 0.08f}, {-0.2f, 0, -1}, {0, 1, 0}}; }
Grip left_grip(float muzzle) {
    constexpr float kReach = 0.08f;  // [m]
    return {{-0.05f, -0.05f, 0.04f + std::max(0.62f * muzzle, -kReach)},
            {0.75f, 0.25f, -0.6f},
            {-0.3f, 0.1f, -1}};
}

// What the hand's bone is turned to then, whatever its axes are.
Mat3 turned(const Skeleton& skeleton, const std::string& hand, const Grip& grip) {
    auto at = [&](const char* bone) { return skeleton.in_skeleton(skeleton.find_bone(hand + bone)); };
    auto axes = [](Vec3 along, Vec3 across) {
        along = normalise(along);
        across = normalise(across - along * glm::dot(across, along));
        return Mat3(along, across, glm::cross(along, across));
    };
    const Transform wrist = at("");
    const Mat3 now = axes(at("Middle1").origin - wrist.origin, at("Index1").origin - at("Pinky1").origin);
    return axes(grip.fingers, grip.thumb) * glm::transpose(now) * wrist.basis;
}

}  // namespace

RifleRig& RifleRig::attach(Placed& body, Skeleton* skeleton, std::unique_ptr<GunModel> gun) {
    RifleRig& rig = body.add<RifleRig>();
    rig.name = "PosturaFuzil";
    rig.set_position(AIM_POS);
    rig.gun = &rig.add(std::move(gun));
    rig.gun->set_yaw(-kPi / 2);  // its barrel runs toward its own -x

    auto point = [&](const char* name, Vec3 at) -> Placed* {
        Placed& it = rig.add<Placed>();
        it.name = name;
        it.set_position(at);
        return &it;
    };
    const float muzzle = rig.gun->info.muzzle.x;
    const Grip grips[] = {right_grip(), left_grip(muzzle)};
    Placed* hands[] = {point("MaoDireita", grips[0].wrist), point("MaoEsquerda", grips[1].wrist)};
    Placed* poles[] = {point("PoloDireito", {0.45f, -0.55f, 0.25f}),
                       point("PoloEsquerdo", {-0.55f, -0.6f, -0.05f})};
    if (!skeleton) return rig;
    for (size_t i = 0; i < 2; ++i) {
        const std::string side = i == 0 ? "Right" : "Left";
        TwoBoneReach& solver = skeleton->add<TwoBoneReach>();
        solver.name = "IKFuzil";
        solver.root = skeleton->find_bone(side + "Arm");
        solver.middle = skeleton->find_bone(side + "ForeArm");
        solver.end = skeleton->find_bone(side + "Hand");
        solver.turn_end = skeleton->find_bone(side + "HandPinky1") >= 0;
        if (solver.turn_end)
            hands[i]->set_local({turned(*skeleton, side + "Hand", grips[i]), grips[i].wrist});
        solver.target = hands[i], solver.pole = poles[i];
        rig.solvers_[i] = &solver;
    }
    return rig;
}

void RifleRig::set_enabled(bool on) {
    set_visible(on);
    for (auto& solver : solvers_)
        if (solver) solver->active = on;
}

void RifleRig::frame(float dt) {
    low_now_ += (low - low_now_) * ease(10, dt);
    raise_now_ += (raise * (1 - low) - raise_now_) * ease(12, dt);
    pitch_now_ += (pitch - pitch_now_) * ease(14, dt);
    kick = toward(kick, 0, 0.6f * dt);
    set_position(lerp(AIM_POS, LOW_POS, low_now_) - Vec3(0, CROUCH_DROP * crouch, 0) +
                 Vec3(-0.03f, 0.08f, 0.03f) * raise_now_ + Vec3(0, 0, kick));
    set_rotation({lerp(std::clamp(pitch_now_, -1.0f, 1.0f), -0.55f, low_now_) + 2 * kick, 0.35f * low_now_,
                  -0.15f * low_now_});
}

}  // namespace game
