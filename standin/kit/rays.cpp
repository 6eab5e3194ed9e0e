/*
 * Finds what a ray hits among many triangles without testing them all. The constructor sorts the
 * triangles into a tree of boxes, reordering its own list so that each leaf covers a run of
 * neighbours. One walk through the tree serves both questions, whether something is in the way and
 * what is nearest, which differ only in how they answer a hit. Two helpers supply directions about
 * the z axis and a basis to turn them towards another axis.
 */
#include "standin/kit/rays.h"

#include <algorithm>
#include <array>

#include "engine/base/exact.h"

namespace standin {

// Indices of triangles refer to the order after splitting, not to that of the list passed in.
RayTree::RayTree(std::vector<Triangle> triangles) : triangles_(std::move(triangles)) {
    nodes_.reserve(triangles_.size());
    if (!triangles_.empty()) split(0, static_cast<uint32_t>(triangles_.size()));
}

// Where the two halves together are cheapest to look through: large boxes are hit often.
void RayTree::split(uint32_t first, uint32_t count) {
    constexpr int kBins = 24;
    // An index, not a reference: the recursive calls add nodes and may move the whole array.
    const size_t self = nodes_.size();
    nodes_.push_back({});
    auto box_of = [](const Triangle& t) {
        Aabb box;
        for (Vec3 p : {t.a, t.b, t.c}) box.add(p);
        return box;
    };
    // Three times the centre. It is only compared with others of its kind, so the division can be
    // spared.
    auto middle_of = [](const Triangle& t) { return t.a + t.b + t.c; };
    Aabb box, middles;
    for (uint32_t i = first; i < first + count; ++i)
        box.add(box_of(triangles_[i])), middles.add(middle_of(triangles_[i]));
    nodes_[self].box = box;
    // In a leaf, first and count name a run of triangles. In an inner node count stays 0 and first
    // is the index of the second half.
    if (count <= 4) {
        nodes_[self].first = first;
        nodes_[self].count = count;
        return;
    }
    const Vec3 size = middles.size();
    auto bin_of = [&](const Triangle& t, int axis) {
        // The largest middle would land on bin 24, one past the end, hence the min.
        return std::min(int((middle_of(t)[axis] - middles.min[axis]) / size[axis] * kBins), kBins - 1);
    };
    struct Bin {
        Aabb box;
        uint32_t count = 0;
        void add(const Bin& other) {
            if (other.count) box.add(other.box), count += other.count;
        }
        float cost() const {
            if (!count) return 0;
            const Vec3 s = box.size();
            // Half the surface of the box times its triangles: a stand for how often it is entered
            // and what that costs.
            return float(count) * (s.x * s.y + s.y * s.z + s.z * s.x);
        }
    };
    float least = kInfinity;
    int best_axis = -1, best_bin = 0;
    for (int axis = 0; axis < 3; ++axis) {
        // If all middles agree on this axis there is nothing to part, and bin_of would divide by
        // 0.
        if (size[axis] <= 0) continue;
        std::array<Bin, kBins> bins;
        for (uint32_t i = first; i < first + count; ++i)
            bins[size_t(bin_of(triangles_[i], axis))].add({box_of(triangles_[i]), 1});
        std::array<float, kBins> below{};
        Bin sum;
        // below[i] is the cost of the bins before i, so the sweep from the other end can price
        // each cut in one step.
        for (size_t i = 0; i + 1 < kBins; ++i) sum.add(bins[i]), below[i + 1] = sum.cost();
        sum = {};
        for (size_t i = kBins - 1; i > 0; --i) {
            sum.add(bins[i]);
            const float cost = below[i] + sum.cost();
            // A cut that leaves one side empty is refused; it would recurse on the same triangles
            // for ever.
            if (sum.count && sum.count < count && cost < least)
                least = cost, best_axis = axis, best_bin = int(i);
        }
    }
    // Used when no axis can part the middles, as with copies of one triangle: the run is halved by
    // count so that splitting still ends.
    uint32_t half = count / 2;
    if (best_axis >= 0) {
        const auto begin = triangles_.begin() + first;
        half = uint32_t(
            std::stable_partition(begin, begin + count,
                                  [&](const Triangle& t) { return bin_of(t, best_axis) < best_bin; }) -
            begin);
    }
    split(first, half);
    // The first half always starts right after its parent, at self + 1. Where the second starts is
    // known only once the first is complete.
    nodes_[self].first = static_cast<uint32_t>(nodes_.size());
    split(first + half, count - half);
}

template <class Hit>
void RayTree::walk(Vec3 from, Vec3 direction, float& reach, Hit hit) const {
    if (nodes_.empty()) return;
    const Vec3 inverse = 1.0f / direction;
    // The ray is inside the box from the last entry to the first exit over the three axes. reach
    // is read anew each time, so boxes beyond a hit found meanwhile are skipped.
    auto enters = [&](uint32_t at) {  // after which way; below 0 never
        const Vec3 near = (nodes_[at].box.min - from) * inverse, far = (nodes_[at].box.max - from) * inverse;
        const Vec3 in = glm::min(near, far), out = glm::max(near, far);
        const float enter = std::max({in.x, in.y, in.z, 0.0f}),
                    leave = std::min({out.x, out.y, out.z, reach});
        return enter <= leave ? enter : -1.0f;
    };
    uint32_t stack[128];
    int depth = 0;
    if (enters(0) >= 0) stack[depth++] = 0;
    while (depth > 0) {
        const uint32_t at = stack[--depth];
        const Node& node = nodes_[at];
        if (node.count == 0) {
            const float one = enters(at + 1), other = enters(node.first);
            // The nearer half is looked at first.
            if (one >= 0 && other >= 0) {
                // The stack gives back what was pushed last, so the farther half goes in first.
                stack[depth++] = one <= other ? node.first : at + 1;
                stack[depth++] = one <= other ? at + 1 : node.first;
            } else if (one >= 0 || other >= 0) {
                stack[depth++] = one >= 0 ? at + 1 : node.first;
            }
            continue;
        }
        for (uint32_t i = node.first; i < node.first + node.count; ++i) {
            const Triangle& t = triangles_[i];
            Vec3 e1 = t.b - t.a, e2 = t.c - t.a, p = glm::cross(direction, e2);
            float det = glm::dot(e1, p);
            // The ray runs along the triangle's plane, or the triangle has no area. Taking the
            // absolute value lets both sides of a triangle be hit.
            if (std::abs(det) < 1e-14f) continue;
            Vec3 s = from - t.a;
            float u = glm::dot(s, p) / det;
            if (u < 0 || u > 1) continue;
            Vec3 q = glm::cross(s, e1);
            float v = glm::dot(direction, q) / det, distance = glm::dot(e2, q) / det;
            // Distances count in lengths of direction, which need not be 1. Hits at the start or
            // at reach itself do not count.
            if (v < 0 || u + v > 1 || distance <= 0 || distance >= reach) continue;
            if (hit(i, distance)) return;
        }
    }
}

// A negative mark accepts any triangle. Otherwise those with another mark are passed through and
// the walk goes on until one fits.
bool RayTree::blocked(Vec3 from, Vec3 direction, float reach, int mark) const {
    bool found = false;
    walk(from, direction, reach, [&](uint32_t i, float) {
        found = mark < 0 || triangles_[i].mark == mark;
        return found;
    });
    return found;
}

// Returns -1 if nothing is hit, and then leaves which alone.
float RayTree::nearest(Vec3 from, Vec3 direction, float reach, size_t* which) const {
    float best = -1;
    walk(from, direction, reach, [&](uint32_t i, float distance) {
        // walk() holds reach by reference, so shortening it here rules out all that lies farther
        // away.
        best = reach = distance;
        if (which) *which = i;
        return false;
    });
    return best;
}

// Points are spread evenly over a disc, each turned by the golden ratio from the last, and lifted
// onto the half sphere. That crowds them towards +z in proportion to the cosine, so an average
// over them needs no weights.
std::vector<Vec3> cosine_directions(int count) {
    std::vector<Vec3> out;
    for (int i = 0; i < count; ++i) {
        double turn = 2 * 3.14159265358979323846 * 0.6180339887498949 * i;
        double r2 = (i + 0.5) / count, r = std::sqrt(r2);
        out.push_back({static_cast<float>(r * exact::cos(turn)), static_cast<float>(r * exact::sin(turn)),
                       static_cast<float>(std::sqrt(1 - r2))});
    }
    // Interleaved, so that the first few already look all ways.
    std::vector<Vec3> mixed;
    // Steps of 5 reach each index once unless count divides by 5, where the plain order is
    // returned. A count of 8 gives 0, 5, 2, 7, 4, 1, 6, 3.
    for (int step = 5, i = 0; i < count; ++i) mixed.push_back(out[static_cast<size_t>((i * step) % count)]);
    return count % 5 ? mixed : out;
}

// z must have length 1. The helper axis changes when z is close to y, since their cross product
// would shrink towards nothing.
Mat3 basis_about(Vec3 z) {
    Vec3 x = normalise(glm::cross(std::abs(z.y) < 0.9f ? Vec3(0, 1, 0) : Vec3(1, 0, 0), z));
    return {x, glm::cross(z, x), z};
}

}  // namespace standin
