/*
 * Lays a soldier's crouch, turns, seat or flight over the pose that the skeleton already holds.
 * enter() looks up the bones and measures the body's directions at rest; modify() then reads the
 * public amounts and picks the work. The air comes before the seat, and either leaves out the
 * rest, while turning and crouching can add up. Two kinds of helper do the work: turns and bends
 * go on top of the present pose, pointing swings a bone toward a fixed direction.
 */
#include "game/player/body/pose_modifier.h"

#include <glm/gtx/quaternion.hpp>

#include "game/content/assets.h"

namespace game {
namespace {

constexpr float kIdle = 0.001f, kIdleTurn = 0.01f;  // smaller inputs change nothing

// About an axis of the skeleton; `parent` is where the bone's parent pointed when the turns began.
void turn_about(Skeleton& skeleton, int bone, const Mat3& parent, Vec3 axis, float angle) {
    Transform pose = skeleton.pose(bone);
    // Transposing undoes the parent's rotation only because callers pass an orthonormal basis; the
    // axis then lies in the space that the bone's pose is relative to.
    pose.basis = about_axis(normalise(glm::transpose(parent) * axis), angle) * pose.basis;
    skeleton.set_pose(bone, pose);
}

// About the bone's own x axis.
void bend(Skeleton& skeleton, int bone, float angle) {
    if (bone < 0 || std::abs(angle) < 0.01f) return;
    Transform pose = skeleton.pose(bone);
    // Multiplied on the right, the turn goes about the bone's own axis; on the left it would go
    // about the parent's.
    pose.basis = pose.basis * about_axis({1, 0, 0}, radians(angle));
    skeleton.set_pose(bone, pose);
}

// Turns a bone so that its child lies in a direction of the skeleton, or part of the way there.
void point(Skeleton& skeleton, int bone, int child, Vec3 direction, float share) {
    if (bone < 0 || child < 0) return;
    Transform pose = skeleton.in_skeleton(bone);
    Vec3 now = normalise(pose.basis * skeleton.pose(child).origin);
    Quat whole = glm::rotation(now, normalise(direction));
    // A share of 0 gives no turn and 1 the whole one, so a half-grown amount stops halfway along
    // the shortest arc.
    pose.basis = glm::mat3_cast(slerp(Quat(1, 0, 0, 0), whole, share)) * pose.basis;
    skeleton.set_in_skeleton(bone, pose);
}

// Which of the skeleton's axes a direction is nearest to: backs are bent a little, and bodies face the world by whole
// quarters of a turn.
Vec3 nearest_axis(Vec3 v) {
    const Vec3 size = glm::abs(v);
    // For example (0.1, 0.9, -0.4) gives (0, 1, 0). Ties fall to the later axis.
    const int axis = size.x > size.y && size.x > size.z ? 0 : size.y > size.z ? 1 : 2;
    Vec3 out(0);
    out[axis] = v[axis] < 0 ? -1 : 1;
    return out;
}

}  // namespace

void PoseModifier::enter() {
    auto* skeleton = dynamic_cast<Skeleton*>(parent());
    if (!skeleton) return;
    auto bone = [&](const std::string& name) { return skeleton->find_bone(name); };
    hips_ = bone("Hips"), spine_ = bone("Spine"), spine1_ = bone("Spine1");
    // Entering again must not list the same bones twice: aim_and_turn() has room for three.
    chest_.clear();
    for (int it : {spine_, spine1_, bone("Spine2")})
        if (it >= 0) chest_.push_back(it);
    for (int i = 0; i < 2; ++i) {
        std::string side = i == 0 ? "Left" : "Right";
        legs_[i] = {bone(side + "UpLeg"), bone(side + "Leg"), bone(side + "Foot")};
        arms_[i] = {bone(side + "Arm"), bone(side + "ForeArm"), bone(side + "Hand")};
    }
    if (hips_ < 0 || legs_[0].thigh < 0 || legs_[1].thigh < 0) return;
    std::vector<Transform> rest = skeleton->data().rest_in_skeleton();
    auto at = [&](int it) { return rest[size_t(it)].origin; };
    Vec3 left = normalise(at(legs_[0].thigh) - at(legs_[1].thigh)),
         up = spine_ < 0 ? kUp : at(spine_) - at(hips_);
    // Without its part along the left, up stands square to it, and the three directions make a
    // pure rotation.
    up = normalise(up - left * glm::dot(up, left));
    body_ = Mat3(left, up, glm::cross(left, up));
    up_ = nearest_axis(up), left_ = nearest_axis(left);
}

void PoseModifier::modify(Skeleton& skeleton, float) {
    const bool turns =
        std::abs(leg_yaw) >= kIdleTurn || std::abs(aim_pitch) >= kIdleTurn || std::abs(lean) >= kIdleTurn;
    const bool flies = fall >= kIdle || hang >= kIdle;
    if (!has_legs() || (crouch < kIdle && sit < kIdle && !flies && !turns)) return;
    if (flies) return take_to_the_air(skeleton);
    if (sit >= kIdle) return take_seat(skeleton);
    // A found spine also means that the chest list is not empty, so the share in there never
    // divides by zero.
    if (turns && spine_ >= 0) aim_and_turn(skeleton);

    if (crouch >= kIdle) fold_legs(skeleton);
    bend(skeleton, spine_, SPINE * crouch);
}

// The hips come down by as much as the legs get shorter, so that the feet stay on the ground.
void PoseModifier::fold_legs(Skeleton& skeleton) const {
    auto lowest_foot = [&] {
        float lowest = kInfinity;
        for (const Leg& leg : legs_)
            if (leg.foot >= 0)
                lowest = std::min(lowest, glm::dot(skeleton.in_skeleton(leg.foot).origin, up_));
        return lowest;
    };
    // Taken after the turns, so that the hips make up for the folding alone.
    float before = lowest_foot();
    for (const Leg& leg : legs_) {
        // At any crouch the three angles cancel out, -78 + 118 - 40 = 0, so the foot keeps its
        // tilt where the bones' x axes are parallel.
        bend(skeleton, leg.thigh, THIGH * crouch);
        bend(skeleton, leg.knee, KNEE * crouch);
        bend(skeleton, leg.foot, FOOT * crouch);
    }
    // Without any foot the height is still infinite, and the difference would be no number.
    if (!std::isfinite(before)) return;
    Transform hips = skeleton.in_skeleton(hips_);
    // If folding lifts the lowest foot by 0.4, the hips go down by 0.4 and carry it back.
    hips.origin -= up_ * (lowest_foot() - before);
    skeleton.set_in_skeleton(hips_, hips);
}

void PoseModifier::aim_and_turn(Skeleton& skeleton) const {
    auto parent_of = [&](int bone) {
        int parent = skeleton.data().bones[size_t(bone)].parent;
        return parent < 0 ? Mat3(1) : orthonormalised(skeleton.in_skeleton(parent).basis);
    };
    // All turns go by how the bones stood before the first of them.
    Mat3 above_hips = parent_of(hips_), above[3];
    for (size_t i = 0; i < chest_.size(); ++i) above[i] = parent_of(chest_[i]);
    const float share = 1 / float(chest_.size());
    // The chest takes back what the hips turn: at 0.6 rad, three bones turn by -0.2 each, and the
    // topmost faces as before.
    if (std::abs(leg_yaw) >= kIdleTurn) {
        turn_about(skeleton, hips_, above_hips, up_, leg_yaw);
        for (size_t i = 0; i < chest_.size(); ++i)
            turn_about(skeleton, chest_[i], above[i], up_, -leg_yaw * share);
    }
    if (std::abs(aim_pitch) >= kIdleTurn)
        for (size_t i = 0; i < chest_.size(); ++i)
            turn_about(skeleton, chest_[i], above[i], left_, -aim_pitch * share);
    if (std::abs(lean) >= kIdleTurn)
        for (size_t i = 0; i < chest_.size(); ++i)
            turn_about(skeleton, chest_[i], above[i], glm::cross(left_, up_), lean * share);
}

void PoseModifier::take_seat(Skeleton& skeleton) const {
    auto toward = [&](int bone, int child, Vec3 left_up_forward) {
        point(skeleton, bone, child, body_ * left_up_forward, sit);
    };
    // Each bone comes before those that hang from it, as turning it later would carry them out of
    // their directions.
    toward(spine_, spine1_, {0, 1, 0.15f});
    for (int i = 0; i < 2; ++i) {
        float side = i == 0 ? 1 : -1;
        toward(legs_[i].thigh, legs_[i].knee, {0.12f * side, -0.05f, 1});
        toward(legs_[i].knee, legs_[i].foot, {0.03f * side, -1, 0.18f});
    }
    for (int i = 0; i < 2; ++i) {
        float side = i == 0 ? 1 : -1;
        toward(arms_[i].upper, arms_[i].lower, {0.18f * side, -0.6f, 0.8f});
        toward(arms_[i].lower, arms_[i].hand, {-0.35f * side, 0.05f, 1});
    }
}

void PoseModifier::take_to_the_air(Skeleton& skeleton) const {
    struct Way {  // of the left side: outward, up, forward
        Vec3 spread, hanging;
    };
    constexpr Way kThigh{{0.38f, -1, -0.1f}, {0.1f, -1, 0.3f}},
        kShin{{0.2f, -0.75f, -0.7f}, {0.04f, -1, -0.2f}}, kUpper{{1, 0.2f, -0.2f}, {0.42f, 0.8f, 0.3f}},
        kLower{{0.35f, 0.9f, 0.25f}, {-0.12f, 1, 0.02f}};
    for (int i = 0; i < 2; ++i) {
        auto toward = [&](int bone, int child, const Way& way) {
            const Vec3 side{i == 0 ? 1 : -1, 1, 1};
            point(skeleton, bone, child, body_ * (way.spread * side), fall);
            // Starts from the spread pose: a full hang replaces it, half a hang ends midway
            // between.
            point(skeleton, bone, child, body_ * (way.hanging * side), hang);
        };
        toward(legs_[i].thigh, legs_[i].knee, kThigh), toward(legs_[i].knee, legs_[i].foot, kShin);
        toward(arms_[i].upper, arms_[i].lower, kUpper), toward(arms_[i].lower, arms_[i].hand, kLower);
    }
}

PoseModifier* Assets::add_pose_modifier(Placed& model) {
    auto* skeleton = model.find<Skeleton>();
    // It has to sit directly under the skeleton, because enter() looks for one in its parent.
    return skeleton ? &skeleton->add<PoseModifier>() : nullptr;
}

}  // namespace game
