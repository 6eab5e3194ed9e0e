#include "engine/physics/box_tree.h"

#include <algorithm>
#include <array>
#include <numeric>

namespace engine {

namespace {

constexpr int kBins = 12;

float half_area(const Aabb& box) {
    Vec3 s = box.size();
    return s.x * s.y + s.y * s.z + s.z * s.x;
}

struct Cut {
    int axis = -1;
    float place = 0;
};

// The cut with the least sum of area times items on both sides: what a ray is expected to cost.
Cut best_cut(std::span<const uint32_t> order, std::span<const Aabb> boxes, const Aabb& centers) {
    Cut best;
    float least = kInfinity;
    for (int axis = 0; axis < 3; ++axis) {
        float begin = centers.min[axis], width = centers.max[axis] - begin;
        if (!(width > 1e-6f)) continue;
        struct Bin {
            Aabb box;
            int items = 0;
        };
        std::array<Bin, kBins> bins;
        for (uint32_t i : order) {
            int bin = std::min(int((boxes[i].center()[axis] - begin) / width * kBins), kBins - 1);
            bins[size_t(bin)].box.add(boxes[i]);
            ++bins[size_t(bin)].items;
        }
        std::array<float, kBins> right_cost{};
        Bin side;
        for (size_t b = kBins - 1; b > 0; --b) {
            side.box.add(bins[b].box), side.items += bins[b].items;
            right_cost[b] = side.items ? half_area(side.box) * float(side.items) : 0;
        }
        side = {};
        for (size_t b = 1; b < kBins; ++b) {
            side.box.add(bins[b - 1].box), side.items += bins[b - 1].items;
            if (side.items == 0 || side.items == int(order.size())) continue;
            float cost = half_area(side.box) * float(side.items) + right_cost[b];
            if (cost < least) least = cost, best = {axis, begin + width * float(b) / kBins};
        }
    }
    return best;
}

}  // namespace

std::vector<uint32_t> BoxTree::build(std::span<const Aabb> boxes, uint32_t most_in_leaf) {
    std::vector<uint32_t> order(boxes.size());
    std::iota(order.begin(), order.end(), 0u);
    nodes_.clear();
    if (boxes.empty()) return order;
    nodes_.reserve(boxes.size() / most_in_leaf * 3 + 1);
    nodes_.push_back({});

    struct Task {
        uint32_t node, first, count;
        int depth;
    };
    std::vector<Task> tasks{{0, 0, uint32_t(boxes.size()), 0}};
    while (!tasks.empty()) {
        auto [node, first, count, depth] = tasks.back();
        tasks.pop_back();
        std::span<uint32_t> items(order.data() + first, count);
        Aabb bounds, centers;
        for (uint32_t i : items) bounds.add(boxes[i]), centers.add(boxes[i].center());
        nodes_[node] = {bounds.min, first, bounds.max, count};
        if (count <= most_in_leaf) continue;

        uint32_t left = 0;
        // Past half the allowed depth the halves are equal, which keeps the walks' stacks long enough.
        Cut cut = depth < kDepth / 2 ? best_cut(items, boxes, centers) : Cut{};
        if (cut.axis >= 0) {
            auto middle = std::partition(items.begin(), items.end(),
                                         [&](uint32_t i) { return boxes[i].center()[cut.axis] < cut.place; });
            left = uint32_t(middle - items.begin());
        }
        if (left == 0 || left == count) {
            left = count / 2;
            Vec3 size = centers.size();
            int axis = size.x > size.y ? (size.x > size.z ? 0 : 2) : (size.y > size.z ? 1 : 2);
            std::nth_element(items.begin(), items.begin() + left, items.end(), [&](uint32_t a, uint32_t b) {
                return boxes[a].center()[axis] < boxes[b].center()[axis];
            });
        }
        uint32_t children = uint32_t(nodes_.size());
        nodes_.push_back({}), nodes_.push_back({});
        nodes_[node].first = children, nodes_[node].count = 0;
        tasks.push_back({children, first, left, depth + 1});
        tasks.push_back({children + 1, first + left, count - left, depth + 1});
    }
    return order;
}

}  // namespace engine
