#include "game/player/body/ragdoll.h"

#include <algorithm>

#include "engine/base/prof.h"
#include "game/shared/bodies.h"
#include "game/shared/fighter.h"
#include "game/shared/mode.h"

namespace game {

struct RagdollPart {
    std::string_view bone, child;
    float radius;  // share of half the length
    float mass;    // [kg]
    float flesh;   // [m] of flesh round the bone at least, or the body would sink into the floor
};

namespace {

constexpr RagdollPart PARTS[] = {
    {"Hips", "Spine", 0.9f, 12, 0.11f},
    {"Spine", "Spine2", 0.75f, 10, 0.1f},
    {"Spine2", "Neck", 0.6f, 8, 0.11f},
    {"Head", "HeadTop_End", 0.45f, 4, 0.095f},
    {"LeftArm", "LeftForeArm", 0.22f, 2.5f, 0.045f},
    {"LeftForeArm", "LeftHand", 0.2f, 1.8f, 0.04f},
    {"RightArm", "RightForeArm", 0.22f, 2.5f, 0.045f},
    {"RightForeArm", "RightHand", 0.2f, 1.8f, 0.04f},
    {"LeftUpLeg", "LeftLeg", 0.2f, 7, 0.07f},
    {"LeftLeg", "LeftFoot", 0.16f, 4, 0.05f},
    {"RightUpLeg", "RightLeg", 0.2f, 7, 0.07f},
    {"RightLeg", "RightFoot", 0.16f, 4, 0.05f},
};
constexpr size_t kFewest = 6;             // parts of a soldier
constexpr float kNoChild = 0.25f;         // [m] of a bone without its child
constexpr float kTrunk = 40, kLimb = 70;  // degrees that joints swing to any side
constexpr float kTwist = 25, kBack = 5, kFold = 120;
constexpr float kWeight = 1.53f;  // falls as fast as the living do
constexpr float kDamping = 0.15f, kSpinDamping = 1.8f;
constexpr float kFalling = 3;   // [m/s]
constexpr float kRolls = 4;     // [s]
constexpr float kLongest = 30;  // [s] of a fall

struct Falling {  // the oldest first
    std::vector<Ref<Ragdoll>> all;
    static Falling& now() { return Game::current().scene_state<Falling>(); }
    void drop(const Ragdoll* gone) {
        std::erase_if(all, [&](const Ref<Ragdoll>& it) { return !it || it == gone; });
    }
};

Vec3 along(const RigidBody& body) { return body.world().basis[1]; }

// The way that knees and elbows bend: at rest toward the back and toward the front of the body, seen from the
// bone above.
Vec3 bend_axis(const Skeleton& skeleton, int bone, bool knee) {
    const std::vector<Transform> rest = skeleton.data().rest_in_skeleton();
    const int above = skeleton.data().bones[size_t(bone)].parent;
    const int hips = skeleton.find_bone("Hips"), spine = skeleton.find_bone("Spine"),
              left = skeleton.find_bone("LeftUpLeg"), right = skeleton.find_bone("RightUpLeg");
    Vec3 forward{0, 0, 1};
    if (spine >= 0 && left >= 0 && right >= 0)
        forward = glm::cross(rest[size_t(left)].origin - rest[size_t(right)].origin,
                             rest[size_t(spine)].origin - rest[size_t(hips)].origin);
    const Vec3 way = rest[size_t(bone)].origin - rest[size_t(above)].origin;
    const Vec3 axis = glm::cross(way, knee ? -forward : forward);
    return skeleton.in_skeleton(above).basis * (glm::inverse(rest[size_t(above)].basis) * axis);
}

}  // namespace

// --- beginning ---------------------------------------------------------------------------------------------

Ragdoll* Ragdoll::of(const Skeleton& skeleton) {
    for (Object* it : skeleton.children())
        if (auto* found = dynamic_cast<Ragdoll*>(it); found && !found->freed()) return found;
    return nullptr;
}

int Ragdoll::falling() {
    Falling::now().drop(nullptr);
    return int(Falling::now().all.size());
}

bool Ragdoll::start(Skeleton* skeleton, Vec3 push, std::optional<Vec3> hit, Vec3 carried) {
    ProfScope prof("ragdoll");
    if (!skeleton || !skeleton->inside() || skeleton->find_bone("Hips") < 0) return false;
    stop(skeleton);
    Ragdoll& it = skeleton->add<Ragdoll>();
    it.name = "Ragdoll";
    if (!it.build(*skeleton)) {
        it.end();
        return false;
    }
    it.throw_off(push, hit, carried);
    std::vector<Ref<Ragdoll>>& all = Falling::now().all;
    Falling::now().drop(nullptr);
    all.emplace_back(&it);
    while (all.size() > MAX_ACTIVE) all.front()->freeze();
    return true;
}

// One capsule for each part, as the pose shows it. They carry no size, whatever the model's is.
bool Ragdoll::build(Skeleton& skeleton) {
    const Transform place = skeleton.drawn();
    auto* fighter =
        // The soldier's own shape stands round the body for a moment longer.
        skeleton.nearest_above<CharacterBody>();
    for (size_t i = 0; i < skeleton.data().bones.size(); ++i) at_death_.push_back(skeleton.pose(int(i)));
    for (const RagdollPart& part : PARTS) {
        const int bone = skeleton.find_bone(part.bone), child = skeleton.find_bone(part.child);
        if (bone < 0) continue;
        const Transform here = place * skeleton.in_skeleton(bone);
        const Vec3 way = child < 0 ? normalise(here.basis[1]) * kNoChild
                                   : place(skeleton.in_skeleton(child).origin) - here.origin;
        const float length = std::max(glm::length(way), 0.01f);
        const float radius =
            std::max(std::clamp(length * part.radius * 0.5f, 0.08f * length, 0.6f * length), part.flesh);

        RigidBody& body = add<RigidBody>();
        body.name = "RD_" + std::string(part.bone);
        body.set_independent(true);
        body.set_layers(0, collision::world);
        body.mass = part.mass;
        body.linear_damping = kDamping, body.angular_damping = kSpinDamping;
        body.friction = 0.9f;
        body.gravity_scale = kWeight;
        body.continuous = true;
        if (fighter) body.ignore(*fighter);
        body.add_shape(capsule_shape(radius, std::max(length, 2.05f * radius)));
        const Vec3 y = normalise(way), z = normalise(glm::cross(here.basis[0], y));
        body.set_world({Mat3(glm::cross(y, z), y, z), here.origin + way * 0.5f});
        body.snap();
        Limb limb{bone, &body, body.world().inverse() * here, {}};
        hang(limb, skeleton, part);
        limbs_.push_back(std::move(limb));
    }
    return limbs_.size() >= kFewest && limbs_[0].body->name == "RD_Hips";
}

void Ragdoll::hang(Limb& limb, const Skeleton& skeleton, const RagdollPart& part) const {
    const Limb* held_by = nullptr;
    for (int up = skeleton.data().bones[size_t(limb.bone)].parent; up >= 0 && !held_by;
         up = skeleton.data().bones[size_t(up)].parent)
        for (const Limb& other : limbs_)
            if (other.bone == up) held_by = &other;
    if (!held_by) return;
    RigidBody &above = *held_by->body, &below = *limb.body;
    const Vec3 at = below.world()(limb.in_body.origin);
    const bool knee = part.bone.ends_with("Leg") && !part.bone.ends_with("UpLeg");
    if (!knee && !part.bone.ends_with("ForeArm")) {
        const bool trunk = part.bone.starts_with("Spine") || part.bone == "Head";
        limb.joint =
            Joint::ball(above, below, at, along(below), radians(trunk ? kTrunk : kLimb), radians(kTwist));
        return;
    }
    // A joint that is bent bends that way; a straight one as its rest pose tells.
    Vec3 axis = glm::cross(along(above), along(below));
    const float bent = std::atan2(glm::length(axis), glm::dot(along(above), along(below)));
    if (bent < radians(12)) axis = skeleton.drawn().basis * bend_axis(skeleton, limb.bone, knee);
    limb.joint =
        Joint::hinge(above, below, at, axis, -radians(kBack) - bent, std::max(radians(kFold) - bent, 0.0f));
}

void Ragdoll::throw_off(Vec3 push, std::optional<Vec3> hit, Vec3 carried) {
    for (const Limb& limb : limbs_) {
        const float share =
            hit ? std::clamp(1.6f - glm::distance(limb.body->world_position(), *hit), 0.4f, 1.5f) : 1;
        limb.body->set_velocity(carried + push * share);
    }
}

// --- falling -----------------------------------------------------------------------------------------------

void Ragdoll::step(float dt) {
    if (!active) return;
    age_ += dt;
    const float falls = -limbs_[0].body->velocity().y;
    soften_landing(dt);
    let_people_pass();
    // Nobody stops in mid-movement.
    const float calm = falls < kFalling ? 5 * std::max(age_ - kRolls, 0.0f) : 0;
    for (const Limb& limb : limbs_)
        limb.body->linear_damping = kDamping + calm, limb.body->angular_damping = kSpinDamping + calm;
    if (age_ >= SIM_TIME && (falls < kFalling || age_ > kLongest)) freeze();
}

// After a deep fall the body comes in faster than joints can bear: the ground takes most of its speed just before.
void Ragdoll::soften_landing(float dt) {
    constexpr float kHard = 9;  // [m/s]
    const RigidBody& hips = *limbs_[0].body;
    const Vec3 speed = hips.velocity(), at = hips.world_position();
    const float fast = glm::length(speed);
    if (fast <= kHard || !PhysicsWorld::of_current().ray(at, at + speed * (3 * dt))) return;
    for (const Limb& limb : limbs_) limb.body->set_velocity(limb.body->velocity() * (kHard / fast));
}

// Fighters who walk over the body don't kick it about.
void Ragdoll::let_people_pass() {
    constexpr float kNear = 2.5f;  // [m]
    const RigidBody& hips = *limbs_[0].body;
    for (const Ref<Fighter>& it : Mode::current().combatants)
        if (it && glm::distance(it->world_position(), hips.world_position()) < kNear && !hips.ignores(*it))
            for (const Limb& limb : limbs_) limb.body->ignore(*it);
}

void Ragdoll::modify(Skeleton& skeleton, float) { write_pose(skeleton, Vec3(0), true); }

// What has no capsule, as hands and feet, stays as it was on the bone above.
void Ragdoll::write_pose(Skeleton& skeleton, Vec3 moved, bool as_drawn) const {
    const Transform to_skeleton = (as_drawn ? skeleton.drawn() : skeleton.world()).inverse();
    for (size_t i = 0; i < at_death_.size(); ++i) {
        const auto limb = std::ranges::find(limbs_, int(i), &Limb::bone);
        if (limb == limbs_.end()) {
            skeleton.set_pose(int(i), at_death_[i]);
            continue;
        }
        Transform there = (as_drawn ? limb->body->drawn() : limb->body->world()) * limb->in_body;
        there.origin += moved;
        skeleton.set_in_skeleton(int(i), to_skeleton * there);
    }
}

// --- lying -------------------------------------------------------------------------------------------------

void Ragdoll::freeze() {
    constexpr float kLying = 0.35f, kDeepest = 400;  // [m] of the hips over the ground
    auto& skeleton = static_cast<Skeleton&>(*parent());
    const Vec3 hips = limbs_[0].body->world_position();
    const Hit ground = PhysicsWorld::of_current().ray(hips, hips - Vec3(0, kDeepest, 0));
    const float above = ground ? ground.distance : 0;  // nobody lies still in the air
    write_pose(skeleton, Vec3(0, above > 3 * kLying ? kLying - above : 0, 0), false);
    skeleton.frozen = true;
    end();
}

void Ragdoll::end() {
    Falling::now().drop(this);
    active = false;
    for (Limb& limb : limbs_) {
        limb.joint.reset();
        limb.body->set_collides(false);
    }
    free();
}

void Ragdoll::stop(Skeleton* skeleton) {
    if (!skeleton) return;
    if (Ragdoll* it = of(*skeleton)) it->end();
    if (!skeleton->frozen) return;
    skeleton->frozen = false;
    skeleton->reset();
}

}  // namespace game
