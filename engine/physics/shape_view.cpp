#include "engine/physics/shape_view.h"

#include "engine/physics/solid.h"

namespace engine {

Surface surface_of(const Shape& shape) {
    switch (shape.kind) {
        case Shape::Kind::box: return box_surface(shape.size);
        case Shape::Kind::sphere: return sphere_surface(shape.radius);
        case Shape::Kind::capsule: return capsule_surface(shape.radius, shape.height);
        case Shape::Kind::hull:
        case Shape::Kind::triangles: break;
    }
    const Solid& solid = *Solid::of(shape);
    Surface surface;
    surface.positions = solid.points();
    bool hull = shape.kind == Shape::Kind::hull;  // wound the other way; meshes keep their own order
    for (const Solid::Triangle& t : solid.triangles)
        surface.add_triangle(t.a, hull ? t.c : t.b, hull ? t.b : t.c);
    make_normals(surface, radians(20));
    return surface;
}

}  // namespace engine
