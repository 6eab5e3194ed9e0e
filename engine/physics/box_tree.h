#pragma once
// A tree over boxes that stay where they are: the triangles of a mesh, the shapes of a body.
#include <cstdint>
#include <span>
#include <utility>
#include <vector>

#include "engine/base/math.h"

namespace engine {

// A stretch of a line, ready to be cut with boxes.
struct Stretch {
    Vec3 from, way;  // ends at from + way
    Vec3 inverse;    // 1 / way; a 0 in it counts as tiny, so that 0 * infinity never turns up
    Stretch(Vec3 from, Vec3 way) : from(from), way(way) {
        for (int i = 0; i < 3; ++i) inverse[i] = 1 / (std::abs(way[i]) < 1e-20f ? 1e-20f : way[i]);
    }
    // Where the line enters the box, as a share of the way; kInfinity when it misses the box before `end`.
    float enters(Vec3 min, Vec3 max, float end) const {
        Vec3 a = (min - from) * inverse, b = (max - from) * inverse;
        Vec3 first = glm::min(a, b), last = glm::max(a, b);
        float in = std::max(std::max(first.x, first.y), std::max(first.z, 0.0f));
        float out = std::min(std::min(last.x, last.y), std::min(last.z, end));
        return in <= out ? in : kInfinity;
    }
};

class BoxTree {
public:
    // Returns the order of the items in the leaves: callers keep their items in it.
    std::vector<uint32_t> build(std::span<const Aabb> boxes, uint32_t most_in_leaf = 4);
    bool empty() const { return nodes_.empty(); }
    Aabb bounds() const { return empty() ? Aabb() : Aabb{nodes_[0].min, nodes_[0].max}; }

    // Calls visit(first, count) for leaves that the stretch meets before `end`, the near ones first. visit
    // may lower `end`, which is a share of the way.
    template <class Visit>
    void along(const Stretch& line, float& end, Visit&& visit) const {
        if (empty() || line.enters(nodes_[0].min, nodes_[0].max, end) == kInfinity) return;
        struct {
            uint32_t node;
            float at;
        } waiting[kDepth];
        int count = 0;
        uint32_t now = 0;
        for (;;) {
            const Node& node = nodes_[now];
            if (node.count) {
                visit(node.first, node.count);
            } else {
                uint32_t near = node.first, far = near + 1;
                float near_at = line.enters(nodes_[near].min, nodes_[near].max, end);
                float far_at = line.enters(nodes_[far].min, nodes_[far].max, end);
                if (far_at < near_at) std::swap(near, far), std::swap(near_at, far_at);
                if (near_at != kInfinity) {
                    if (far_at != kInfinity) waiting[count++] = {far, far_at};
                    now = near;
                    continue;
                }
            }
            do {
                if (count == 0) return;
                now = waiting[--count].node;
            } while (waiting[count].at > end);
        }
    }

    // Calls visit(first, count) for leaves that touch the box.
    template <class Visit>
    void within(const Aabb& box, Visit&& visit) const {
        if (empty() || !touches(nodes_[0], box)) return;
        uint32_t waiting[kDepth];
        int count = 0;
        uint32_t now = 0;
        for (;;) {
            const Node& node = nodes_[now];
            if (node.count) {
                visit(node.first, node.count);
            } else {
                bool left = touches(nodes_[node.first], box), right = touches(nodes_[node.first + 1], box);
                if (left && right) waiting[count++] = node.first + 1;
                if (left || right) {
                    now = left ? node.first : node.first + 1;
                    continue;
                }
            }
            if (count == 0) return;
            now = waiting[--count];
        }
    }

private:
    static constexpr int kDepth = 64;
    struct Node {
        Vec3 min;
        uint32_t first;  // the first item, or the left of two children
        Vec3 max;
        uint32_t count;  // 0: has children
    };
    static bool touches(const Node& node, const Aabb& box) {
        return node.min.x <= box.max.x && node.max.x >= box.min.x && node.min.y <= box.max.y &&
               node.max.y >= box.min.y && node.min.z <= box.max.z && node.max.z >= box.min.z;
    }
    std::vector<Node> nodes_;
};

}  // namespace engine
