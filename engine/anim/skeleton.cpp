#include <algorithm>
#include <glm/gtx/quaternion.hpp>

#include "engine/anim/anim.h"

namespace engine {

Skeleton::Skeleton(SkeletonDataPtr data) : data_(std::move(data)) {
    for (const Bone& bone : data_->bones) local_.push_back(bone.rest);
    clip_pose_ = in_skeleton_ = local_;
}

void Skeleton::enter() { game().state<Animation>().skeletons.push_back(this); }
void Skeleton::leave() { std::erase(game().state<Animation>().skeletons, this); }

void Skeleton::set_pose(int bone, const Transform& pose) {
    local_[size_t(bone)] = pose;
    known_until_ = std::min(known_until_, size_t(bone));
    ++version_;
}

const Transform& Skeleton::in_skeleton(int bone) const {
    for (; known_until_ <= size_t(bone); ++known_until_) {
        int parent = data_->bones[known_until_].parent;
        const Transform& local = local_[known_until_];
        in_skeleton_[known_until_] = parent < 0 ? local : in_skeleton_[size_t(parent)] * local;
    }
    return in_skeleton_[size_t(bone)];
}

void Skeleton::set_in_skeleton(int bone, const Transform& pose) {
    int parent = data_->bones[size_t(bone)].parent;
    set_pose(bone, parent < 0 ? pose : in_skeleton(parent).inverse() * pose);
}

void Skeleton::reset() {
    for (size_t i = 0; i < local_.size(); ++i) clip_pose_[i] = local_[i] = data_->bones[i].rest;
    known_until_ = 0;
    ++version_;
}

void BoneMount::enter() {
    game().state<Animation>().mounts.push_back(this);
    follow();
}
void BoneMount::leave() { std::erase(game().state<Animation>().mounts, this); }

void BoneMount::follow() {
    auto* skeleton = dynamic_cast<Skeleton*>(parent());
    if (!skeleton) return;
    if (bone_ < 0) bone_ = skeleton->find_bone(bone_name_);
    if (bone_ < 0) return;
    const Transform& there = skeleton->in_skeleton(bone_);
    set_local({orthonormalised(there.basis), there.origin});
}

void TwoBoneReach::modify(Skeleton& skeleton, float) {
    if (!target || root < 0 || middle < 0 || end < 0 || weight <= 0) return;
    Transform to_skeleton = skeleton.drawn().inverse();
    Transform goal = to_skeleton * target->drawn();
    Transform upper = skeleton.in_skeleton(root), lower = skeleton.in_skeleton(middle),
              tip = skeleton.in_skeleton(end);
    Vec3 from = upper.origin;
    Vec3 there = lerp(tip.origin, goal.origin, weight);

    float a = glm::length(lower.origin - from), b = glm::length(tip.origin - lower.origin);
    Vec3 way = there - from;
    // Never quite stretched: a straight joint would not know which way to bend.
    float reach = std::clamp(glm::length(way), std::abs(a - b) + 1e-4f, (a + b) * 0.9999f);
    Vec3 along = normalise(way);
    Vec3 side = pole ? to_skeleton(pole->drawn_position()) - from : lower.origin - from;
    side -= along * glm::dot(side, along);
    if (glm::length(side) < 1e-5f) side = glm::cross(along, std::abs(along.y) < 0.9f ? kUp : Vec3(1, 0, 0));
    side = normalise(side);
    float cosine = std::clamp((a * a + reach * reach - b * b) / (2 * a * reach), -1.0f, 1.0f);
    Vec3 joint = from + along * (a * cosine) + side * (a * std::sqrt(1 - cosine * cosine));
    there = from + along * reach;

    auto turn = [&](int bone, Vec3 old_direction, Vec3 new_direction) {
        Transform it = skeleton.in_skeleton(bone);
        it.basis =
            glm::mat3_cast(glm::rotation(normalise(old_direction), normalise(new_direction))) * it.basis;
        skeleton.set_in_skeleton(bone, it);
    };
    turn(root, lower.origin - from, joint - from);
    Vec3 joint_now = skeleton.in_skeleton(middle).origin;
    turn(middle, skeleton.in_skeleton(end).origin - joint_now, there - joint_now);
    if (!turn_end) return;
    Transform it = skeleton.in_skeleton(end);
    Vec3 scale = it.scale();
    Quat turned = glm::slerp(glm::quat_cast(orthonormalised(it.basis)),
                             glm::quat_cast(orthonormalised(goal.basis)), weight);
    it.basis = glm::mat3_cast(turned);
    for (int i = 0; i < 3; ++i) it.basis[i] *= scale[i];
    skeleton.set_in_skeleton(end, it);
}

void Animation::pose(float dt) {
    for (size_t i = 0; i < skeletons.size(); ++i) {
        Skeleton& skeleton = *skeletons[i];
        if (skeleton.frozen || !skeleton.running()) continue;
        skeleton.local_ = skeleton.clip_pose_;  // what modifiers wrote in the last frame is gone
        skeleton.known_until_ = 0;
        ++skeleton.version_;
        if (!skeleton.modifiers_on) continue;
        for (size_t k = 0; k < skeleton.children().size(); ++k)
            if (auto* modifier = dynamic_cast<Modifier*>(skeleton.children()[k]);
                modifier && modifier->active)
                modifier->modify(skeleton, dt);
    }
    for (size_t i = 0; i < mounts.size(); ++i) mounts[i]->follow();
    for (size_t i = 0; i < skeletons.size(); ++i) skeletons[i]->posed();
}

}  // namespace engine
