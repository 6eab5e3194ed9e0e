#pragma once
// Shapes for collision: plain data, shared by many bodies, each with its own placement and uniform scale.
#include <memory>
#include <vector>

#include "engine/base/math.h"
#include "engine/data/mesh.h"

namespace engine {

struct Shape {
    enum class Kind : uint8_t { box, sphere, capsule, hull, triangles };
    Kind kind = Kind::box;
    Vec3 size{1};              // box
    float radius = 0.5f;       // sphere, capsule
    float height = 2;          // capsule along y, with both ends
    std::vector<Vec3> points;  // hull; triangles: the vertices, hit from both sides
    std::vector<uint32_t> indices;
    Aabb bounds() const;

    // What engine/physics makes of a hull or a mesh at its first use. A copy begins without it.
    struct Prepared {
        Prepared() = default;
        Prepared(const Prepared&) {}
        Prepared& operator=(const Prepared&) { return it = nullptr, *this; }
        std::shared_ptr<const void> it;
    };
    mutable Prepared prepared;
};
using ShapePtr = std::shared_ptr<const Shape>;

ShapePtr box_shape(Vec3 size);
ShapePtr sphere_shape(float radius);
ShapePtr capsule_shape(float radius, float height);
ShapePtr hull_shape(std::vector<Vec3> points);
ShapePtr cylinder_shape(float radius, float height, int sides = 16);  // a hull
ShapePtr triangle_shape(std::vector<Vec3> points, std::vector<uint32_t> indices);
ShapePtr triangle_shape(const Mesh& mesh);

}  // namespace engine
