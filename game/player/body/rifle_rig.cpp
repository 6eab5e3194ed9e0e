#include "game/player/body/rifle_rig.h"

#include <algorithm>
#include <string>

#include "game/player/body/wrist.h"

namespace game {
namespace {

// How a hand holds a gun, in the rig's space: the middle of its palm, and where the fingers and the thumb's side point.
struct Grip {
    Vec3 palm, fingers, thumb;
};
constexpr float kPalm = 0.018f;  // [m] half its thickness
// [m] Behind the grip. What reaches no further has no stock, and what reaches beyond the second lies on the shoulder.
constexpr float kNoStock = 0.12f, kTube = 0.5f;
constexpr Grip kTrigger{{kPalm, -0.005f, 0.045f}, {-0.1f, -0.3f, -0.94f}, {0, 0.94f, -0.34f}},
    kBelow{{-0.012f, -kPalm, 0}, {0.72f, 0.3f, -0.62f}, {-0.5f, 0, -0.86f}},
    kBesidePistol{{-0.022f, -0.03f, 0.02f}, {0.3f, -0.3f, -0.9f}, {0.1f, 0.94f, -0.34f}};

Mat3 axes(Vec3 along, Vec3 across) {
    along = normalise(along);
    across = normalise(across - along * glm::dot(across, along));
    return {along, across, glm::cross(along, across)};
}

struct Rest {  // of a soldier's bones, in the skeleton's space
    const Skeleton& skeleton;
    std::vector<Transform> bones = skeleton.data().rest_in_skeleton();
    bool has(const std::string& bone) const { return skeleton.find_bone(bone) >= 0; }
    Vec3 at(const std::string& bone) const { return bones[size_t(skeleton.find_bone(bone))].origin; }
    Mat3 body() const {  // to the left, up, forward
        const Vec3 left = normalise(at("LeftArm") - at("RightArm"));
        Vec3 up = (at("LeftArm") + at("RightArm")) * 0.5f - at("Hips");
        up = normalise(up - left * glm::dot(up, left));
        return {left, up, glm::cross(left, up)};
    }
};

// Where the wrist is and how its bone is turned when the hand holds so, whatever the bone's own axes are.
Transform wrist_for(const Rest& rest, const std::string& hand, const Grip& grip, float size) {
    const Transform& wrist = rest.bones[size_t(rest.skeleton.find_bone(hand))];
    const Vec3 fingers = rest.at(hand + "Middle1") - wrist.origin;
    // Arms at rest have the thumbs ahead.
    const Vec3 thumb = rest.has(hand + "Index1") && rest.has(hand + "Pinky1")
                           ? rest.at(hand + "Index1") - rest.at(hand + "Pinky1")
                           : rest.body()[2];
    const Mat3 turn = axes(grip.fingers, grip.thumb) * glm::transpose(axes(fingers, thumb));
    return {turn * orthonormalised(wrist.basis),
            grip.palm - normalise(grip.fingers) * (0.5f * size * glm::length(fingers))};
}

class Arm : public TwoBoneReach {  // "IKFuzil"
public:
    void modify(Skeleton& skeleton, float dt) override {
        TwoBoneReach::modify(skeleton, dt);
        if (!target) return;
        const float size = glm::length(skeleton.in_skeleton(end).basis[0]);
        turn_hand(skeleton, middle, end,
                  orthonormalised((skeleton.drawn().inverse() * target->drawn()).basis) * size);
    }
};

bool has_arms(const Skeleton& skeleton) {
    for (const char* bone : {"Hips", "Spine2", "RightArm", "RightForeArm", "RightHand", "RightHandMiddle1",
                             "LeftArm", "LeftForeArm", "LeftHand", "LeftHandMiddle1"})
        if (skeleton.find_bone(bone) < 0) return false;
    return true;
}

}  // namespace

// Brings the gun to the shoulder, wherever a clip has that, before the arms reach for the gun.
class RifleRig::Shoulder : public Modifier {
public:
    Shoulder(RifleRig& rig, const Skeleton& skeleton) : rig_(&rig) {
        const Rest rest{skeleton};
        chest_ = skeleton.find_bone("Spine2"), neck_ = skeleton.find_bone("Neck");
        for (int i = 0; i < 2; ++i) arms_[i] = skeleton.find_bone(i == 0 ? "RightArm" : "LeftArm");
        const Mat3 body = rest.body();
        const Transform to_chest = rest.bones[size_t(chest_)].inverse();
        const Vec3 right = rest.at("RightArm"), between = (right + rest.at("LeftArm")) * 0.5f;
        const float wide = glm::distance(right, between);
        // Stocks stand in the hollow inside the shoulder, tubes lie on top of it, pistols are held before the face.
        const GunInfo& info = rig.gun->info;
        Vec3 place{0.3f, 0.05f, 0.6f}, from = right;
        butt_ = {-info.butt.z, info.butt.y, info.butt.x};
        if (info.back < kNoStock)
            place = {0, 0.45f, 0}, from = between, butt_ = {0, 0, 0.42f};
        else if (info.back > kTube)
            place = {-0.05f, 0.5f, 0}, butt_ = {0, info.bottom, 0.2f};
        place_ = to_chest(from + body * (place * wide));
        up_ = to_chest.basis * body[1];
    }

    void modify(Skeleton& skeleton, float) override {
        if (!rig_) return;
        const Transform body = rig_->nearest_above<Placed>()->drawn().inverse() * skeleton.drawn();
        stand_side_on(skeleton, body);
        const Vec3 shoulder = body(skeleton.in_skeleton(chest_)(place_));
        constexpr float kGives = 0.3f;  // share of the kick that goes into the shoulder
        rig_->set_position(shoulder - rig_->local().basis * butt_ + Vec3(0, 0, kGives * rig_->kick));
    }

private:
    // Who aims has the left shoulder ahead, or that arm would not reach below the barrel.
    void stand_side_on(Skeleton& skeleton, const Transform& body) const {
        constexpr float kAhead = radians(32), kMost = radians(28);
        const Transform chest = skeleton.in_skeleton(chest_);
        const Vec3 axis = normalise(chest.basis * up_);
        const float upright = smoothstep(0.5f, 0.8f, normalise(body.basis * axis).y);
        const Vec3 across =
            body.basis * (skeleton.in_skeleton(arms_[1]).origin - skeleton.in_skeleton(arms_[0]).origin);
        const float turn = std::clamp(kAhead - std::atan2(-across.z, -across.x), 0.0f, kMost) * upright;
        if (turn < 0.01f) return;
        const Transform neck = neck_ < 0 ? Transform{} : skeleton.in_skeleton(neck_);
        skeleton.set_in_skeleton(chest_, {about_axis(axis, -turn) * chest.basis, chest.origin});
        if (neck_ >= 0) skeleton.set_in_skeleton(neck_, {neck.basis, skeleton.in_skeleton(neck_).origin});
    }

    Ref<RifleRig> rig_;
    int chest_, neck_, arms_[2];
    Vec3 place_{0}, up_{0};  // in the chest bone's space
    Vec3 butt_{0};           // in the rig's
};

RifleRig& RifleRig::attach(Placed& body, Skeleton* skeleton, std::unique_ptr<GunModel> gun) {
    RifleRig& rig = body.add<RifleRig>();
    rig.name = "PosturaFuzil";
    rig.set_position(AIM_POS);
    rig.gun = &rig.add(std::move(gun));
    rig.gun->set_yaw(-kPi / 2);  // its barrel runs toward its own -x
    const GunInfo& info = rig.gun->info;
    if (info.back > kTube) rig.carried_ = -0.05f;  // or its tail would stand above the head
    if (!skeleton || !has_arms(*skeleton)) return rig;

    const bool pistol = info.back < kNoStock;
    Grip left = pistol ? kBesidePistol : kBelow;
    if (!pistol) left.palm += Vec3(-info.guard.z, info.guard.y, info.guard.x);
    const Rest rest{*skeleton};
    rig.holds_.push_back(&skeleton->add<Shoulder>(rig, *skeleton));
    const float size = glm::length(skeleton->world().basis[0]);
    for (const bool right : {true, false}) {
        const std::string side = right ? "Right" : "Left";
        Arm& reach = skeleton->add<Arm>();
        reach.name = "IKFuzil";
        reach.root = skeleton->find_bone(side + "Arm");
        reach.middle = skeleton->find_bone(side + "ForeArm");
        reach.end = skeleton->find_bone(side + "Hand");
        reach.turn_end = false;  // it does that itself
        Placed& hand = rig.add<Placed>();
        hand.name = right ? "MaoDireita" : "MaoEsquerda";
        hand.set_local(wrist_for(rest, side + "Hand", right ? kTrigger : left, size));
        Placed& pole = rig.add<Placed>();
        pole.name = right ? "PoloDireito" : "PoloEsquerdo";
        pole.set_position(right ? Vec3(0.45f, -0.55f, 0.25f) : Vec3(-0.55f, -0.6f, -0.05f));
        reach.target = &hand, reach.pole = &pole;
        rig.holds_.push_back(&reach);
    }
    return rig;
}

void RifleRig::set_enabled(bool on) {
    set_visible(on);
    for (auto& hold : holds_)
        if (hold) hold->active = on;
}

void RifleRig::let_go() {
    for (auto& hold : holds_)
        if (hold) hold->free();
    holds_.clear();
}

void RifleRig::frame(float dt) {
    low_now_ += (low - low_now_) * ease(10, dt);
    raise_now_ += (raise * (1 - low) - raise_now_) * ease(12, dt);
    pitch_now_ += (pitch - pitch_now_) * ease(14, dt);
    kick = toward(kick, 0, 0.6f * dt);
    constexpr float kLeast = 0.2f;  // [m] above the ground
    Vec3 at = lerp(AIM_POS, LOW_POS, low_now_) + away;
    at.y = std::max(at.y, kLeast);
    set_position(at + Vec3(-0.03f, 0.08f, 0.03f) * raise_now_ + Vec3(0, 0, kick));
    set_rotation({lerp(std::clamp(pitch_now_, -1.0f, 1.0f), carried_, low_now_) + 2 * kick, 0.35f * low_now_,
                  -0.15f * low_now_});
}

}  // namespace game
