/*
 * Builds a rigged model from one side of a body: a list of bones placed in model space becomes a
 * skeleton, and half a surface becomes a skinned mesh on it. The right-hand bones have to be added
 * before the skeleton is made, because mirroring the surface looks up each bone's twin there by
 * name.
 */
#include "standin/soldiers/kit/rig.h"

namespace standin {

std::vector<BoneAt> with_right_side(std::vector<BoneAt> bones) {
    size_t count = bones.size();
    auto other = [](std::string& name) {
        if (size_t at = name.find("Left"); at != std::string::npos) name.replace(at, 4, "Right");
    };
    for (size_t i = 0; i < count; ++i) {
        BoneAt b = bones[i];
        if (b.name.find("Left") == std::string::npos) continue;
        other(b.name), other(b.parent);
        // Across is turned round once more after the mirroring, so that the third axis, the cross
        // product of the other two, comes out as the mirror image of the left one. An across of
        // (1, 0, 0) thus stays as it is.
        for (Vec3* v : {&b.at, &b.along, &b.across}) v->x = -v->x;
        b.across = -b.across;
        bones.push_back(b);
    }
    return bones;
}

SkeletonDataPtr make_skeleton(const std::vector<BoneAt>& bones) {
    auto skeleton = std::make_shared<SkeletonData>();
    std::vector<Transform> placed;
    for (const BoneAt& b : bones) {
        Vec3 y = normalise(b.along), x = normalise(b.across - y * glm::dot(b.across, y));
        Transform at{Mat3(x, y, glm::cross(x, y)), b.at};
        // A parent must stand before its children in the list, as the lookup and placed know just
        // the bones already handled.
        int parent = b.parent.empty() ? -1 : skeleton->find(b.parent);
        skeleton->bones.push_back({b.name, parent, parent < 0 ? at : placed[size_t(parent)].inverse() * at});
        placed.push_back(at);
    }
    return skeleton;
}

Surface with_mirror_image(const Surface& half, const SkeletonData& skeleton) {
    Surface other = half, both = half;
    std::vector<uint16_t> twin(skeleton.bones.size());
    for (size_t i = 0; i < twin.size(); ++i) {
        std::string name = skeleton.bones[i].name;
        if (size_t at = name.find("Left"); at != std::string::npos) name.replace(at, 4, "Right");
        twin[i] = static_cast<uint16_t>(skeleton.find(name));
    }
    for (uint16_t& b : other.bones) b = twin[b];
    append(both, other, {Mat3({-1, 0, 0}, {0, 1, 0}, {0, 0, 1}), {}});
    return both;
}

Model skinned_model(std::string name, Surface surface, SkeletonDataPtr skeleton) {
    Model model;
    model.name = std::move(name);
    ModelNode root, body;
    root.name = "Skeleton";
    root.is_skeleton = true;
    root.skeleton = 0;
    body.name = "Corpo";
    body.parent = 0;
    body.skeleton = 0;
    // The skin is made before the skeleton is moved into the model below.
    body.skin = make_skin(*skeleton);
    body.mesh = make_mesh(std::move(surface), "Corpo");
    model.nodes = {std::move(root), std::move(body)};
    model.skeletons = {std::move(skeleton)};
    return model;
}

}  // namespace standin
