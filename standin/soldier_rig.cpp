/*
 * Turns bones given in model space and a surface into a skinned model. The bones are mirrored
 * first, then make_skeleton() stores them relative to their parents; weigh_by() gives each vertex
 * its four strongest bones, and with_mirror_image() adds the other half of the body. That order
 * matters, as the mirror image looks up the right-hand bones by name and renumbers weights that
 * must already be there.
 */
#include "standin/soldier_rig.h"

#include <algorithm>
#include <map>
#include <numeric>

namespace standin {

std::vector<BoneAt> with_right_side(std::vector<BoneAt> bones) {
    size_t count = bones.size();
    auto other = [](std::string& name) {
        if (size_t at = name.find("Left"); at != std::string::npos) name.replace(at, 4, "Right");
    };
    for (size_t i = 0; i < count; ++i) {
        // A copy, not a reference, because push_back() below may move the array. The count was
        // taken beforehand, so the loop ends with the bones that came in.
        BoneAt b = bones[i];
        if (b.name.find("Left") == std::string::npos) continue;
        // A parent without "Left" in its name stays as it is, so both sides hang from the same
        // middle bone.
        other(b.name), other(b.parent);
        for (Vec3* v : {&b.at, &b.along, &b.across}) v->x = -v->x;
        // Mirroring turns a right-handed frame into a left-handed one. With across negated, the
        // third axis that make_skeleton() gets from the cross product is the exact mirror image of
        // the left one.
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
        // Parents must come before their children: find() sees only the bones pushed so far, and
        // placed holds their model-space transforms under the same indices.
        int parent = b.parent.empty() ? -1 : skeleton->find(b.parent);
        skeleton->bones.push_back({b.name, parent, parent < 0 ? at : placed[size_t(parent)].inverse() * at});
        placed.push_back(at);
    }
    return skeleton;
}

// The weigher fills in raw weights, which need not sum to 1, as they are scaled at the end. There
// must be at least four bones, because the sort below picks out four.
void weigh_by(Surface& surface, size_t bones, const Weigher& weigher, int smoothing, float reach) {
    size_t count = surface.positions.size();
    // Points that were split for the sheet share their weights.
    std::map<std::array<float, 3>, uint32_t> known;
    std::vector<uint32_t> place(count);
    std::vector<Vec3> points;
    for (size_t i = 0; i < count; ++i) {
        Vec3 p = surface.positions[i];
        // Only exactly equal coordinates count as one point. emplace() keeps the first index, so
        // later copies of a point find it again.
        auto [there, fresh] = known.emplace(std::array{p.x, p.y, p.z}, static_cast<uint32_t>(points.size()));
        if (fresh) points.push_back(p);
        place[i] = there->second;
    }
    std::vector<Holds> holds(points.size(), Holds(bones));
    for (size_t i = 0; i < points.size(); ++i) weigher(points[i], holds[i]);

    std::vector<std::vector<uint32_t>> beside(points.size());
    for (size_t i = 0; i + 2 < surface.indices.size(); i += 3)
        for (size_t k = 0; k < 3; ++k) {
            uint32_t a = place[surface.indices[i + k]], b = place[surface.indices[i + (k + 1) % 3]];
            // An edge shared by two triangles is entered twice, so inner neighbours weigh double
            // against those along an open border.
            beside[a].push_back(b), beside[b].push_back(a);
        }
    for (int pass = 0; pass < smoothing; ++pass) {
        // Each pass reads the old weights only, so the result doesn't depend on the order of the
        // points.
        std::vector<Holds> before = holds;
        for (uint32_t i = 0; i < points.size(); ++i) {
            float whole = 2;
            for (float& w : holds[i]) w *= whole;
            for (uint32_t n : beside[i]) {
                // A neighbour at distance reach counts 1/2, one much closer nearly 1, and the
                // point itself 2. Six inner neighbours at distance reach, each entered twice, add
                // up to 6, which leaves the point a quarter of its own weight.
                float d = glm::distance(points[i], points[n]) / reach, share = 1 / (1 + d * d);
                whole += share;
                for (size_t b = 0; b < bones; ++b) holds[i][b] += before[n][b] * share;
            }
            for (float& w : holds[i]) w /= whole;
        }
    }
    surface.bones_per_vertex = 4;
    surface.bones.assign(count * 4, 0);
    surface.weights.assign(count * 4, 0);
    std::vector<uint16_t> order(bones);
    for (size_t i = 0; i < count; ++i) {
        const Holds& w = holds[place[i]];
        std::iota(order.begin(), order.end(), uint16_t(0));
        // Equal weights go to the lower bone index, so the choice is the same on each run.
        std::partial_sort(order.begin(), order.begin() + 4, order.end(),
                          [&](uint16_t a, uint16_t b) { return w[a] != w[b] ? w[a] > w[b] : a < b; });
        // Dropping the weaker bones loses some weight, so the four are scaled back to a sum of 1.
        // Zero weights are passed over, which also avoids dividing by a zero sum.
        float sum = 0;
        for (size_t k = 0; k < 4; ++k) sum += w[order[k]];
        for (size_t k = 0; k < 4; ++k)
            if (w[order[k]] > 0)
                surface.bones[i * 4 + k] = order[k], surface.weights[i * 4 + k] = w[order[k]] / sum;
    }
}

Surface with_mirror_image(const Surface& half, const SkeletonData& skeleton) {
    Surface other = half, both = half;
    std::vector<uint16_t> twin(skeleton.bones.size());
    for (size_t i = 0; i < twin.size(); ++i) {
        std::string name = skeleton.bones[i].name;
        if (size_t at = name.find("Left"); at != std::string::npos) name.replace(at, 4, "Right");
        // A bone without "Left" in its name finds itself, so the middle bones serve both halves.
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
    // The skin is made while skeleton is still valid; it is moved into the model further down.
    body.skin = make_skin(*skeleton);
    body.mesh = make_mesh(std::move(surface), "Corpo");
    // The order is fixed: the body names node 0 as its parent, and callers may reach the body as
    // the last node.
    model.nodes = {std::move(root), std::move(body)};
    model.skeletons = {std::move(skeleton)};
    return model;
}

}  // namespace standin
