/*
 * Builds collision shapes and measures them in their own space, before a body's placement or
 * scale. The makers fill in just the fields that their kind uses and leave the rest at the
 * defaults. Cylinders become hulls, and meshes become a single triangle list, so neither needs a
 * kind of its own.
 */
#include "engine/data/shape.h"

#include "engine/base/exact.h"

namespace engine {

Aabb Shape::bounds() const {
    Aabb box;
    switch (kind) {
        case Kind::box: return {-size * 0.5f, size * 0.5f};
        case Kind::sphere: return {Vec3(-radius), Vec3(radius)};
        case Kind::capsule: {
            // The height includes both round ends, so it can't be less than the ball: radius 0.5
            // with height 0.6 reaches up 0.5, not 0.3.
            Vec3 half(radius, std::max(height * 0.5f, radius), radius);
            return {-half, half};
        }
        case Kind::hull:
        case Kind::triangles: break;
    }
    for (Vec3 p : points) box.add(p);
    return box;
}

ShapePtr box_shape(Vec3 size) {
    auto shape = std::make_shared<Shape>();
    shape->size = size;
    return shape;
}

ShapePtr sphere_shape(float radius) {
    auto shape = std::make_shared<Shape>();
    shape->kind = Shape::Kind::sphere;
    shape->radius = radius;
    return shape;
}

ShapePtr capsule_shape(float radius, float height) {
    auto shape = std::make_shared<Shape>();
    shape->kind = Shape::Kind::capsule;
    shape->radius = radius;
    shape->height = height;
    return shape;
}

ShapePtr hull_shape(std::vector<Vec3> points) {
    auto shape = std::make_shared<Shape>();
    shape->kind = Shape::Kind::hull;
    shape->points = std::move(points);
    return shape;
}

// The corners lie on the circle and the flat sides cut inside it: with 16 sides, the middle of a
// side is at about 0.98 of the radius.
ShapePtr cylinder_shape(float radius, float height, int sides) {
    std::vector<Vec3> points;
    for (int i = 0; i < sides; ++i) {
        double angle = 2 * 3.14159265358979323846 * i / sides;
        float x = radius * float(exact::cos(angle)), z = radius * float(exact::sin(angle));
        points.push_back({x, height / 2, z});
        points.push_back({x, -height / 2, z});
    }
    return hull_shape(std::move(points));
}

ShapePtr triangle_shape(std::vector<Vec3> points, std::vector<uint32_t> indices) {
    auto shape = std::make_shared<Shape>();
    shape->kind = Shape::Kind::triangles;
    shape->points = std::move(points);
    shape->indices = std::move(indices);
    return shape;
}

ShapePtr triangle_shape(const Mesh& mesh) {
    Surface all;  // one list, and one vertex where several lie at one point
    for (const Surface& s : mesh.surfaces) {
        Surface bare;
        // Normals, tangents and texture coordinates are left behind, since a shape keeps only
        // points and indices.
        bare.positions = s.positions;
        bare.indices = s.indices;
        append(all, bare);
    }
    weld(all, 0);
    return triangle_shape(std::move(all.positions), std::move(all.indices));
}

}  // namespace engine
