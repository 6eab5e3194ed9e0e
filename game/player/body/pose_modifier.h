#pragma once
// Bends a soldier after a clip has posed it: crouching, leaning to a side, hips that turn toward the way it walks, the chest
// that follows its aim, and sitting. So few clips serve many situations.
#include "engine/anim/anim.h"

namespace game {
using namespace engine;

class PoseModifier : public Modifier {
public:
    static constexpr float THIGH = -78, KNEE = 118, FOOT = -40, SPINE = 14;  // degrees at a full crouch

    float crouch = 0;     // 0 to 1
    float lean = 0;       // [rad] the chest to the right
    float leg_yaw = 0;    // [rad] hips and legs to the left; the chest stays
    float aim_pitch = 0;  // [rad] up
    float sit = 0;        // 0 to 1: at the controls of a vehicle
    float fall = 0;       // 0 to 1: lies on the wind, arms and legs spread
    float hang = 0;       // 0 to 1: under a parachute, hands at the lines

    bool has_legs() const { return hips_ >= 0 && legs_[0].knee >= 0; }
    void enter() override;
    void modify(Skeleton& skeleton, float dt) override;

private:
    void fold_legs(Skeleton& skeleton) const;
    void aim_and_turn(Skeleton& skeleton) const;
    void take_seat(Skeleton& skeleton) const;
    void take_to_the_air(Skeleton& skeleton) const;

    struct Leg {
        int thigh = -1, knee = -1, foot = -1;
    };
    struct Arm {
        int upper = -1, lower = -1, hand = -1;
    };
    int hips_ = -1, spine_ = -1, spine1_ = -1;
    Leg legs_[2];  // left, right
    Arm arms_[2];
    std::vector<int> chest_;  // the bones of the spine, from below
    Mat3 body_{1};            // the body's left, up and forward in the skeleton, at rest
    // The skeleton's own axes nearest to them: models lie on y or on z.
    Vec3 up_{0, 1, 0}, left_{1, 0, 0};
};

}  // namespace game
