/*
 * Binds meshes to a skeleton. rig builds a skin from the bones' rest places, brings the points of
 * each mesh into the model's space and has them weighed. weigh only supplies a rule by distance to
 * the bones' segments; weigh_by applies such a rule to merged points, smooths the result along the
 * edges and keeps the four strongest bones of each vertex.
 */
#include <algorithm>
#include <map>
#include <numeric>

#include "standin/kit/dress.h"

namespace standin {

// A bone with three children gives three segments, each from its origin to a child's. A bone
// without children gives one of no length at its origin, so it can still hold points.
std::vector<BoneReach> bone_reaches(const SkeletonData& skeleton) {
    std::vector<Transform> rest = skeleton.rest_in_skeleton();
    std::vector<BoneReach> out;
    for (size_t i = 0; i < skeleton.bones.size(); ++i) {
        bool leaf = true;
        for (size_t k = 0; k < skeleton.bones.size(); ++k)
            if (skeleton.bones[k].parent == static_cast<int>(i)) {
                out.push_back({static_cast<int>(i), rest[i].origin, rest[k].origin});
                leaf = false;
            }
        if (leaf) out.push_back({static_cast<int>(i), rest[i].origin, rest[i].origin});
    }
    return out;
}

void weigh_by(Surface& surface, size_t bones, const std::function<void(Vec3, Holds&)>& holder, int smoothing,
              float reach) {
    size_t count = surface.positions.size();
    // Points that were split for the sheet share their weights.
    std::map<std::array<float, 3>, uint32_t> known;
    // Maps each vertex to its merged point. Only exactly equal positions merge, so seams can't
    // tear when bones move.
    std::vector<uint32_t> place(count);
    std::vector<Vec3> points;
    for (size_t i = 0; i < count; ++i) {
        Vec3 p = surface.positions[i];
        auto [there, fresh] = known.emplace(std::array{p.x, p.y, p.z}, static_cast<uint32_t>(points.size()));
        if (fresh) points.push_back(p);
        place[i] = there->second;
    }
    std::vector<Holds> holds(points.size(), Holds(bones));
    for (size_t i = 0; i < points.size(); ++i) holder(points[i], holds[i]);

    std::vector<std::vector<uint32_t>> beside(points.size());
    for (size_t i = 0; i + 2 < surface.indices.size(); i += 3)
        for (size_t k = 0; k < 3; ++k) {
            uint32_t a = place[surface.indices[i + k]], b = place[surface.indices[i + (k + 1) % 3]];
            beside[a].push_back(b), beside[b].push_back(a);
        }
    for (int pass = 0; pass < smoothing; ++pass) {
        // Neighbours are read from the copy, so the order of the points doesn't matter.
        std::vector<Holds> before = holds;
        for (uint32_t i = 0; i < points.size(); ++i) {
            // A point's own weight counts twice, a neighbour's at most once and half at distance
            // `reach`. Own 0.8 with one such neighbour at 0.2 gives (1.6 + 0.1) / 2.5 = 0.68.
            float whole = 2;
            for (float& w : holds[i]) w *= whole;
            for (uint32_t n : beside[i]) {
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
    size_t used = std::min<size_t>(4, bones);
    for (size_t i = 0; i < count; ++i) {
        const Holds& w = holds[place[i]];
        std::iota(order.begin(), order.end(), uint16_t(0));
        // Equal weights go to the lower bone, which keeps the choice repeatable. With fewer than
        // four bones the spare slots stay at bone 0 with weight 0.
        std::partial_sort(order.begin(), order.begin() + std::ptrdiff_t(used), order.end(),
                          [&](uint16_t a, uint16_t b) { return w[a] != w[b] ? w[a] > w[b] : a < b; });
        // What the dropped bones held is shared out again, so the kept weights add up to 1.
        float sum = 0;
        for (size_t k = 0; k < used; ++k) sum += w[order[k]];
        for (size_t k = 0; k < used; ++k)
            if (w[order[k]] > 0)
                surface.bones[i * 4 + k] = order[k], surface.weights[i * 4 + k] = w[order[k]] / sum;
    }
}

void weigh(Surface& surface, const std::vector<BoneReach>& reaches, float softness, int smoothing) {
    // The highest bone named sets the number of weights; bones without a reach stay infinitely far
    // and get 0.
    int last = 0;
    for (const BoneReach& r : reaches) last = std::max(last, r.bone);
    auto by_distance = [&](Vec3 p, Holds& holds) {
        Holds far(holds.size(), kInfinity);
        for (const BoneReach& r : reaches) {
            float d = distance_to_segment(p, r.from, r.to);
            // Inside the radius the first term is 0 for several bones at once; the twentieth of
            // the plain distance still tells them apart.
            far[size_t(r.bone)] = std::min(far[size_t(r.bone)], std::max(d - r.radius, 0.0f) + 0.05f * d);
        }
        float nearest = *std::min_element(far.begin(), far.end()), sum = 0;
        for (size_t b = 0; b < far.size(); ++b) {
            // The nearest bone gets 1, so the sum is never 0. With softness 0.1, a bone 0.05
            // further off gets 0.5 squared, 0.25, and the two end at 0.8 and 0.2.
            float w = std::max(0.0f, 1 - (far[b] - nearest) / softness);
            sum += holds[b] = w * w;
        }
        for (float& w : holds) w /= sum;
    };
    weigh_by(surface, size_t(last) + 1, by_distance, smoothing, softness * 0.5f);
}

// Binds stand in the order of the bones, so the bone numbers that weigh writes index them too. The
// inverse takes a point at rest into the bone's own space.
SkinPtr make_skin(const SkeletonData& skeleton) {
    auto skin = std::make_shared<Skin>();
    std::vector<Transform> rest = skeleton.rest_in_skeleton();
    for (size_t i = 0; i < skeleton.bones.size(); ++i)
        skin->binds.push_back({skeleton.bones[i].name, rest[i].inverse()});
    return skin;
}

void rig(Model& model, SkeletonDataPtr skeleton, const std::vector<BoneReach>& reaches, float softness,
         int smoothing) {
    SkinPtr skin = make_skin(*skeleton);
    for (ModelNode& node : model.nodes) {
        if (!node.mesh) continue;
        for (Surface& s : node.mesh->surfaces) {
            // The node's transform must be in the points before they are weighed, as the reaches
            // lie in the skeleton's space; it is then cleared so that it doesn't apply twice.
            for (Vec3& p : s.positions) p = node.local(p);
            weigh(s, reaches, softness, smoothing);
        }
        node.mesh->update_bounds();
        node.local = {};
        node.parent = 0;
        node.skin = skin;
        node.skeleton = 0;
    }
    ModelNode root;
    root.name = "Skeleton";
    root.is_skeleton = true;
    root.skeleton = 0;
    // Goes to the front because the nodes above were given parent 0.
    model.nodes.insert(model.nodes.begin(), std::move(root));
    model.skeletons = {std::move(skeleton)};
}

}  // namespace standin
