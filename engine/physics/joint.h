#pragma once
// Joints hold two rigid bodies together (constraints). A joint ends with its owner; when one body goes, the other is
// free. Places and angles are in the world, as both bodies stand when the joint is made, and both must be in the
// tree by then.
//
//     auto knee = Joint::hinge(thigh, shin, at, across, 0, radians(120));
#include <memory>

#include "engine/physics/physics.h"

namespace engine {

struct JointInside;

class Joint {
public:
    // `moved` turns about one axis, from `least` to `most` [rad] from its present angle; positive is
    // counter-clockwise when the axis points at the viewer.
    static Joint hinge(RigidBody& held, RigidBody& moved, Vec3 at, Vec3 axis, float least, float most);
    // `moved` swings so far [rad] to any side from its present angle, and twists so far about `along`.
    static Joint ball(RigidBody& held, RigidBody& moved, Vec3 at, Vec3 along, float swing, float twist);

    Joint(Joint&&) noexcept;
    Joint& operator=(Joint&&) noexcept;
    ~Joint();

private:
    explicit Joint(std::unique_ptr<JointInside> inside);
    std::unique_ptr<JointInside> inside_;
};

}  // namespace engine
