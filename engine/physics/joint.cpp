#include "engine/physics/joint.h"

#include "engine/physics/world.h"

namespace engine {

JointInside::JointInside(BodyData& a, BodyData& b, std::unique_ptr<btTypedConstraint> made)
    : ends{&a, &b}, constraint(std::move(made)) {
    for (BodyData* end : ends) end->joints.push_back(this);
    attach();
}

JointInside::~JointInside() {
    for (BodyData* end : ends) release(end);
}

void JointInside::attach() {
    if (attached || !constraint || !ends[0]->simulated || !ends[1]->simulated) return;
    ends[0]->world->simulation.addConstraint(constraint.get(), true);
    attached = true;
}

void JointInside::detach() {
    if (!attached) return;
    ends[0]->world->simulation.removeConstraint(constraint.get());
    attached = false;
}

void JointInside::release(BodyData* end) {
    detach();
    constraint.reset();
    for (BodyData*& it : ends)
        if (it && it == end) std::erase(std::exchange(it, nullptr)->joints, this);
}

namespace {

// The joint's place in a body's own space, as the library counts it: from the centre of mass.
btTransform within(const RigidBody& body, Vec3 at, const Mat3& axes) {
    const Transform place = body.world();
    const btTransform there(to_bullet(orthonormalised(place.basis)), to_bullet(place(body.center_of_mass)));
    return there.inverse() * btTransform(to_bullet(axes), to_bullet(at));
}

Mat3 with_first(Vec3 x) {  // a basis whose x axis is this one
    x = normalise(x);
    const Vec3 y = normalise(glm::cross(std::abs(x.y) < 0.9f ? kUp : Vec3(1, 0, 0), x));
    return {x, y, glm::cross(x, y)};
}

}  // namespace

Joint Joint::hinge(RigidBody& held, RigidBody& moved, Vec3 at, Vec3 axis, float least, float most) {
    const Mat3 x = with_first(axis);
    const Mat3 axes(x[1], x[2], x[0]);  // it turns about z
    BodyData &a = BodyData::of(held), &b = BodyData::of(moved);
    auto made = std::make_unique<btHingeConstraint>(a.made_rigid(), b.made_rigid(), within(held, at, axes),
                                                    within(moved, at, axes), true);
    made->setLimit(least, most);
    return Joint(std::make_unique<JointInside>(a, b, std::move(made)));
}

Joint Joint::ball(RigidBody& held, RigidBody& moved, Vec3 at, Vec3 along, float swing, float twist) {
    const Mat3 axes = with_first(along);  // it twists about x
    BodyData &a = BodyData::of(held), &b = BodyData::of(moved);
    auto made = std::make_unique<btConeTwistConstraint>(a.made_rigid(), b.made_rigid(),
                                                        within(held, at, axes), within(moved, at, axes));
    made->setLimit(swing, swing, twist);
    return Joint(std::make_unique<JointInside>(a, b, std::move(made)));
}

Joint::Joint(std::unique_ptr<JointInside> inside) : inside_(std::move(inside)) {}
Joint::Joint(Joint&&) noexcept = default;
Joint& Joint::operator=(Joint&&) noexcept = default;
Joint::~Joint() = default;

}  // namespace engine
