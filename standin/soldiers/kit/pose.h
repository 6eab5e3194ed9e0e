#pragma once
// One moment of a soldier, said as an animator would: where the hips, the feet and the gun are. Bones follow
// by reaching. The model's space, degrees; a turn is (x, y, z): about x the top goes forward, about y the
// front to the left, about z the top to the right.
#include "standin/soldiers/kit/figure.h"

namespace standin {

struct Pose {
    float hips = 0.945f;  // height
    // Each against the model, not against what lies below.
    Vec3 hips_turn{0}, chest_turn{4, 0, 0}, head_turn{0};

    struct Foot {
        Vec3 ball{0.11f, 0, 0.11f};  // its ball on the ground
        float heel = 0;              // degrees that the heel is lifted; below 0 the toes are
        float yaw = 8;               // outward to the left
    };
    Foot left, right{{-0.11f, 0, 0.11f}, 0, -8};
    float knees_out = 0;  // degrees

    // The gun: its grip, seen from between the shoulders, and its direction against the chest.
    Vec3 grip{-0.10f, -0.16f, 0.30f};
    Vec3 aim{0};
    float fore = 0.34f;  // metres from the grip to the left hand
    Vec3 left_hand{0};   // where the left hand is instead, as far as
    float let_go = 0;    // it has let go, 0 to 1
    float elbows = 0;    // 0 hanging, 1 lifted
};
Pose mixed(const Pose& a, const Pose& b, float t);

// The place of every bone in the model's space, in the figure's order.
std::vector<Transform> solve(const Figure& figure, const Pose& pose);

// Samples a movement into a clip. phase runs from 0 to 1.
ClipPtr bake(const Figure& figure, const std::string& name, float length, bool loop,
             const std::function<Pose(float phase)>& at);

// A course through poses at given phases that doesn't halt at any of them.
struct Moment {
    float phase;
    Pose pose;
};
Pose along(const std::vector<Moment>& moments, float phase);

}  // namespace standin
