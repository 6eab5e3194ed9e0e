/*
 * Answers questions about a loaded model at rest: where its bones and nodes stand, how large it
 * is, and which bone or clip a name means. Placements are built in one pass from parent to child,
 * so parents must come before their children in both lists. The bounds rest on the node
 * placements, which in turn rest on the bones' places in their skeletons.
 */
#include "engine/data/model.h"

#include "engine/data/by_quarters.h"

namespace engine {

int SkeletonData::find(std::string_view name) const {
    for (size_t i = 0; i < bones.size(); ++i) {
        std::string_view own = bones[i].name;
        // "Hand" finds "Left_Hand" but not "LeftHand". The order of the bones decides, so an
        // earlier ending wins over a later exact name.
        if (!own.ends_with(name)) continue;
        if (own.size() == name.size()) return int(i);
        char before = own[own.size() - name.size() - 1];
        if (before == '_' || before == ':') return int(i);
    }
    return -1;
}

std::vector<Transform> SkeletonData::rest_in_skeleton() const {
    std::vector<Transform> placed;
    placed.reserve(bones.size());
    for (const Bone& bone : bones) {
        placed.push_back(bone.parent < 0 ? bone.rest : placed[size_t(bone.parent)] * bone.rest);
    }
    return placed;
}

std::string_view Clip::short_name() const {
    std::string_view all = name;
    return all.substr(all.find_last_of("|/") + 1);  // npos + 1 is 0
}

std::vector<Transform> Model::placements() const {
    std::vector<std::vector<Transform>> bones;
    for (const SkeletonDataPtr& skeleton : skeletons) bones.push_back(skeleton->rest_in_skeleton());
    std::vector<Transform> placed;
    placed.reserve(nodes.size());
    for (const ModelNode& node : nodes) {
        Transform above;
        if (node.parent >= 0) above = placed[size_t(node.parent)];
        // A node on a bone needs a parent that names the skeleton; the bone's place goes between
        // the parent's and the node's own.
        if (node.bone >= 0)
            above = above * bones[size_t(nodes[size_t(node.parent)].skeleton)][size_t(node.bone)];
        placed.push_back(above * node.local);
    }
    return placed;
}

Aabb Model::bounds() const {
    Aabb box;
    std::vector<Transform> placed = placements();
    for (size_t i = 0; i < nodes.size(); ++i) {
        const MeshPtr& mesh = nodes[i].mesh;
        if (!mesh) continue;
        // Moving the box itself would be too loose at other angles: a disc 1 wide, turned by 45
        // degrees, would get a box 1.41 wide.
        if (by_quarters(placed[i].basis)) {
            box.add(mesh->bounds.moved_by(placed[i]));
        } else {
            for (const Surface& surface : mesh->surfaces)
                for (Vec3 p : surface.positions) box.add(placed[i](p));
        }
    }
    return box;
}

ClipPtr Model::clip(std::string_view short_name) const {
    for (const ClipPtr& clip : clips) {
        if (clip->short_name() == short_name) return clip;
    }
    return nullptr;
}

}  // namespace engine
