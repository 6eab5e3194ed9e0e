#pragma once
// Bones, weights and the mirror image: one side of a body is made, the other is its copy.
#include <functional>

#include "standin/kit/dress.h"

namespace standin {

struct BoneAt {
    std::string name;
    std::string parent;  // empty for a root
    Vec3 at;
    Vec3 along;            // its y axis, in the model's space
    Vec3 across{1, 0, 0};  // its x axis, as far as it is square to y
};
// Adds the mirror image of every Left bone, after all others.
std::vector<BoneAt> with_right_side(std::vector<BoneAt> bones);
SkeletonDataPtr make_skeleton(const std::vector<BoneAt>& bones);

// The surface and its mirror image across x; Left bones become Right ones.
Surface with_mirror_image(const Surface& half, const SkeletonData& skeleton);

// One mesh on one skeleton.
Model skinned_model(std::string name, Surface surface, SkeletonDataPtr skeleton);

}  // namespace standin
