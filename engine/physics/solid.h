#pragma once
// Hulls and triangle meshes made ready for queries, once for all bodies that share them. Spheres, boxes and
// capsules need nothing.
#include <memory>
#include <vector>

#include "engine/data/shape.h"
#include "engine/physics/box_tree.h"

namespace engine {

struct Plane {
    Vec3 normal{0, 1, 0};
    float offset = 0;
    float distance(Vec3 p) const { return glm::dot(normal, p) - offset; }
};

struct Solid {
    const Shape& shape;  // which owns it
    explicit Solid(const Shape& shape);

    struct Triangle {
        uint32_t a, b, c;
    };
    std::vector<Vec3> hull_points;    // those of the outside
    std::vector<Triangle> triangles;  // a mesh's, in the tree's order; a hull's, wound outward
    std::vector<Plane> planes;        // a hull's, one for each of its triangles
    std::vector<Vec3>
        core;  // of a hull, smaller by `skin` on all sides: the simulation rounds it by that much
    float skin = 0;
    BoxTree tree;  // of a mesh

    const std::vector<Vec3>& points() const { return planes.empty() ? shape.points : hull_points; }

    // Null for kinds that need none. May be called on any thread.
    static const Solid* of(const Shape& shape);
};

struct RayHit {
    float at = 1;    // share of the way
    Vec3 normal{0};  // of the face, not of unit length, toward the ray
};
// Lowers `best` where the line meets the shape earlier. All in the shape's own space.
bool ray_against(const Shape& shape, const Solid* solid, const Stretch& line, RayHit& best);

}  // namespace engine
