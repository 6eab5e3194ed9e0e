#pragma once
// Rays against a heap of triangles.
#include <cstdint>
#include <vector>

#include "engine/base/math.h"

namespace standin {

using namespace engine;

class RayTree {
public:
    struct Triangle {
        Vec3 a, b, c;
        int mark = 0;
    };
    explicit RayTree(std::vector<Triangle> triangles);
    // Whether anything lies on the way; only triangles of the given mark count when it is 0 or more.
    bool blocked(Vec3 from, Vec3 direction, float reach, int mark = -1) const;
    // Distance to the nearest triangle, or a negative number.
    float nearest(Vec3 from, Vec3 direction, float reach, size_t* which = nullptr) const;
    const std::vector<Triangle>& triangles() const { return triangles_; }

private:
    struct Node {
        Aabb box;
        uint32_t first = 0, count = 0;  // triangles, or the second child when count is 0
    };
    void split(uint32_t first, uint32_t count);
    template <class Hit>
    void walk(Vec3 from, Vec3 direction, float& reach, Hit hit) const;
    std::vector<Triangle> triangles_;
    std::vector<Node> nodes_;
};

// Directions about +z, denser toward it, that spread evenly in their order.
std::vector<Vec3> cosine_directions(int count);
Mat3 basis_about(Vec3 z);

}  // namespace standin
