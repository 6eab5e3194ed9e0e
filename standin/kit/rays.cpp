#include "standin/kit/rays.h"

#include "engine/base/exact.h"

namespace standin {

RayTree::RayTree(std::vector<Triangle> triangles) : triangles_(std::move(triangles)) {
    nodes_.reserve(triangles_.size());
    if (!triangles_.empty()) split(0, static_cast<uint32_t>(triangles_.size()));
}

void RayTree::split(uint32_t first, uint32_t count) {
    size_t self = nodes_.size();
    nodes_.push_back({});
    Aabb box, middles;
    for (uint32_t i = first; i < first + count; ++i) {
        const Triangle& t = triangles_[i];
        for (Vec3 p : {t.a, t.b, t.c}) box.add(p);
        middles.add(t.a + t.b + t.c);
    }
    nodes_[self].box = box;
    if (count <= 4) {
        nodes_[self].first = first;
        nodes_[self].count = count;
        return;
    }
    Vec3 size = middles.size();
    int axis = size.x >= size.y && size.x >= size.z ? 0 : size.y >= size.z ? 1 : 2;
    auto begin = triangles_.begin() + first;
    std::stable_sort(begin, begin + count, [axis](const Triangle& s, const Triangle& t) {
        return s.a[axis] + s.b[axis] + s.c[axis] < t.a[axis] + t.b[axis] + t.c[axis];
    });
    split(first, count / 2);
    nodes_[self].first = static_cast<uint32_t>(nodes_.size());
    split(first + count / 2, count - count / 2);
}

template <class Hit>
void RayTree::walk(Vec3 from, Vec3 direction, float& reach, Hit hit) const {
    if (nodes_.empty()) return;
    Vec3 inverse = 1.0f / direction;
    uint32_t stack[64];
    int depth = 0;
    stack[depth++] = 0;
    while (depth > 0) {
        uint32_t at = stack[--depth];
        const Node& node = nodes_[at];
        Vec3 near = (node.box.min - from) * inverse, far = (node.box.max - from) * inverse;
        Vec3 in = glm::min(near, far), out = glm::max(near, far);
        float enter = std::max({in.x, in.y, in.z, 0.0f}), leave = std::min({out.x, out.y, out.z, reach});
        if (!(enter <= leave)) continue;
        if (node.count == 0) {
            // The nearer half is looked at first.
            Vec3 to = nodes_[node.first].box.center() - nodes_[at + 1].box.center();
            bool second_far = glm::dot(to, direction) > 0;
            stack[depth++] = second_far ? node.first : at + 1;
            stack[depth++] = second_far ? at + 1 : node.first;
            continue;
        }
        for (uint32_t i = node.first; i < node.first + node.count; ++i) {
            const Triangle& t = triangles_[i];
            Vec3 e1 = t.b - t.a, e2 = t.c - t.a, p = glm::cross(direction, e2);
            float det = glm::dot(e1, p);
            if (std::abs(det) < 1e-14f) continue;
            Vec3 s = from - t.a;
            float u = glm::dot(s, p) / det;
            if (u < 0 || u > 1) continue;
            Vec3 q = glm::cross(s, e1);
            float v = glm::dot(direction, q) / det, distance = glm::dot(e2, q) / det;
            if (v < 0 || u + v > 1 || distance <= 0 || distance >= reach) continue;
            if (hit(i, distance)) return;
        }
    }
}

bool RayTree::blocked(Vec3 from, Vec3 direction, float reach, int mark) const {
    bool found = false;
    walk(from, direction, reach, [&](uint32_t i, float) {
        found = mark < 0 || triangles_[i].mark == mark;
        return found;
    });
    return found;
}

float RayTree::nearest(Vec3 from, Vec3 direction, float reach, size_t* which) const {
    float best = -1;
    walk(from, direction, reach, [&](uint32_t i, float distance) {
        best = reach = distance;
        if (which) *which = i;
        return false;
    });
    return best;
}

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
    for (int step = 5, i = 0; i < count; ++i) mixed.push_back(out[static_cast<size_t>((i * step) % count)]);
    return count % 5 ? mixed : out;
}

Mat3 basis_about(Vec3 z) {
    Vec3 x = normalise(glm::cross(std::abs(z.y) < 0.9f ? Vec3(0, 1, 0) : Vec3(1, 0, 0), z));
    return {x, glm::cross(z, x), z};
}

}  // namespace standin
