// The still bodies of a world as triangles and solids.
#include "engine/nav/nav_shapes.h"
#include "engine/physics/shape_view.h"
#include "engine/physics/solid.h"

namespace engine {
namespace {

constexpr float kThin = 0.6f;  // [m]: what is thinner leaves no room inside

struct Adder {
    NavGeometry& to;

    // Meshes are walked on from both sides, as bullets hit them: their inside is no worse than their outside.
    void triangle(Vec3 a, Vec3 b, Vec3 c, bool both_sides) {
        // The corners run clockwise as seen from the front: a at the origin, b on +x and c on +z
        // give cross(z, x) = +y, a floor.
        const Vec3 normal = normalise(glm::cross(c - a, b - a));
        const float steepest = std::cos(radians(nav::SLOPE));
        to.corners.insert(to.corners.end(), {a, b, c});
        // One flag for every three corners. The y of a unit normal is the cosine of the slope, so
        // a larger value means flatter ground; with both sides a ceiling counts as well.
        to.faces.push_back((both_sides ? std::abs(normal.y) : normal.y) > steepest);
        to.bounds.add(a), to.bounds.add(b), to.bounds.add(c);
    }

    void solid(const Transform& at, std::span<const Plane> planes, Aabb bounds) {
        // Thickness is measured along the shape's own axes, since a tilted plate has a thick box
        // in the world. Height is what it takes up in the world, after the move.
        const Vec3 size = bounds.size() * at.scale();
        bounds = bounds.moved_by(at);
        if (std::min({size.x, size.y, size.z}) < kThin || bounds.size().y < nav::HEIGHT) return;
        NavGeometry::Solid it{{}, bounds};
        for (const Plane& plane : planes) {
            const Vec3 normal = normalise(at.basis * plane.normal);
            // The offset is measured anew from a moved point of the plane, because moving and
            // scaling change it: normal (0, 1, 0) with offset 1, moved up by 5, gives 6.
            it.planes.emplace_back(normal, glm::dot(normal, at(plane.normal * plane.offset)));
        }
        to.solids.push_back(std::move(it));
    }

    void box(const Transform& at, Vec3 size) {
        // The bits of a corner's number choose its side: 4 for x, 2 for y, 1 for z. Each face
        // lists its corners in a ring, so that a, b, c and a, c, d split it without overlap.
        constexpr uint8_t kFaces[6][4] = {{0, 1, 3, 2}, {4, 6, 7, 5}, {0, 4, 5, 1},
                                          {2, 3, 7, 6}, {0, 2, 6, 4}, {1, 5, 7, 3}};
        Vec3 corner[8];
        for (int i = 0; i < 8; ++i)
            corner[i] = at(0.5f * size * Vec3(i & 4 ? 1 : -1, i & 2 ? 1 : -1, i & 1 ? 1 : -1));
        for (const auto& face : kFaces) {
            // Outward, whatever the order of the table.
            Vec3 a = corner[face[0]], b = corner[face[1]], c = corner[face[2]], d = corner[face[3]];
            // a + c is twice the middle of the face, so the right side points from the box's
            // centre outward. Swapping b and d turns the winding round but keeps the diagonal;
            // this also holds for a mirroring transform.
            if (glm::dot(glm::cross(c - a, b - a), a + c - 2.0f * at.origin) < 0) std::swap(b, d);
            triangle(a, b, c, false);
            triangle(a, c, d, false);
        }
        const Plane planes[] = {{{1, 0, 0}, size.x / 2},  {{-1, 0, 0}, size.x / 2}, {{0, 1, 0}, size.y / 2},
                                {{0, -1, 0}, size.y / 2}, {{0, 0, 1}, size.z / 2},  {{0, 0, -1}, size.z / 2}};
        solid(at, planes, {-0.5f * size, 0.5f * size});
    }

    void shape(const Shape& shape, const Transform& at) {
        if (shape.kind == Shape::Kind::box) return box(at, shape.size);
        if (shape.kind == Shape::Kind::triangles) {
            for (size_t i = 0; i + 2 < shape.indices.size(); i += 3)
                triangle(at(shape.points[shape.indices[i]]), at(shape.points[shape.indices[i + 1]]),
                         at(shape.points[shape.indices[i + 2]]), true);
            return;
        }
        if (shape.kind == Shape::Kind::hull) {
            const Solid& it = *Solid::of(shape);
            // b and c change places to give the winding that triangle() expects.
            for (const Solid::Triangle& t : it.triangles)
                triangle(at(it.points()[t.a]), at(it.points()[t.c]), at(it.points()[t.b]), false);
            return solid(at, it.planes, shape.bounds());
        }
        if (shape.kind == Shape::Kind::capsule) {  // a trunk: an upright post of the same girth
            // A square post of 0.886 times the width covers 0.785 of the width squared, the same
            // as a circle of the full width.
            constexpr float kGirth = 0.886f;
            const Aabb bounds = shape.bounds();
            return box({at.basis, at(bounds.center())}, bounds.size() * Vec3(kGirth, 1, kGirth));
        }
        // Any other kind gives only its surface and no solid.
        const Surface surface = surface_of(shape);
        for (size_t i = 0; i + 2 < surface.indices.size(); i += 3)
            triangle(at(surface.positions[surface.indices[i]]), at(surface.positions[surface.indices[i + 1]]),
                     at(surface.positions[surface.indices[i + 2]]), false);
    }
};

}  // namespace

std::vector<PlacedShape> nav_shapes(const Object& root) {
    std::vector<PlacedShape> all;
    root.walk([&](Object& object) {
        const auto* body = dynamic_cast<const Body*>(&object);
        if (!body || body->kind() != Body::Kind::still || !body->collides() ||
            !(body->layer() & BodyLayers(1)))
            return true;
        for (const PlacedShape& shape : body->shapes())
            if (shape.enabled) all.push_back({shape.shape, body->world() * shape.at, {}});
        return true;
    });
    return all;
}

NavGeometry nav_geometry(const std::vector<PlacedShape>& shapes) {
    NavGeometry geometry;
    Adder adder{geometry};
    for (const PlacedShape& it : shapes) adder.shape(*it.shape, it.at);
    return geometry;
}

NavGeometry nav_geometry(const Object& root) { return nav_geometry(nav_shapes(root)); }

}  // namespace engine
