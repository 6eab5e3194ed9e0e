#include "engine/physics/solid.h"

#include <LinearMath/btConvexHullComputer.h>

#include <array>
#include <mutex>

#include "engine/base/log.h"
#include "engine/physics/physics.h"

namespace engine {

namespace {

bool finite(Vec3 p) { return std::isfinite(p.x + p.y + p.z); }

void make_hull(Solid& solid) {
    std::vector<Vec3> points;
    for (Vec3 p : solid.shape.points)
        if (finite(p)) points.push_back(p);
    if (points.size() < 4) {
        complain("A hull of {} points has no volume: nothing will touch it", points.size());
        return;
    }
    btConvexHullComputer hull;
    hull.compute(&points[0].x, sizeof(Vec3), int(points.size()), 0, 0);
    for (int i = 0; i < hull.vertices.size(); ++i)
        solid.hull_points.emplace_back(hull.vertices[i].x(), hull.vertices[i].y(), hull.vertices[i].z());
    Vec3 middle(0);
    for (Vec3 p : solid.hull_points) middle += p / float(solid.hull_points.size());

    for (int f = 0; f < hull.faces.size(); ++f) {
        std::vector<uint32_t> corners;
        const auto* first = &hull.edges[hull.faces[f]];
        const auto* edge = first;
        do {
            corners.push_back(uint32_t(edge->getSourceVertex()));
            edge = edge->getNextEdgeOfFace();
        } while (edge != first);
        Vec3 normal(0);  // by the whole outline: single corners may be nearly straight
        const auto& p = solid.hull_points;
        for (size_t i = 1; i + 1 < corners.size(); ++i)
            normal += glm::cross(p[corners[i]] - p[corners[0]], p[corners[i + 1]] - p[corners[0]]);
        normal = normalise(normal);
        if (normal == Vec3(0)) continue;
        bool inward = glm::dot(normal, p[corners[0]] - middle) < 0;
        if (inward) normal = -normal;
        for (size_t i = 1; i + 1 < corners.size(); ++i) {
            if (inward)
                solid.triangles.push_back({corners[0], corners[i + 1], corners[i]});
            else
                solid.triangles.push_back({corners[0], corners[i], corners[i + 1]});
            solid.planes.push_back({normal, glm::dot(normal, p[corners[0]])});
        }
    }
    solid.skin = hull.compute(&points[0].x, sizeof(Vec3), int(points.size()), 0.03f, 0.3f);
    for (int i = 0; i < hull.vertices.size(); ++i)
        solid.core.emplace_back(hull.vertices[i].x(), hull.vertices[i].y(), hull.vertices[i].z());
    if (!(solid.skin > 0) || solid.core.empty()) solid.skin = 0, solid.core = solid.hull_points;
    if (solid.planes.empty())
        complain("A hull of {} points has no volume: nothing will touch it", points.size());
}

void make_mesh_tree(Solid& solid) {
    const Shape& shape = solid.shape;
    std::vector<Solid::Triangle> triangles;
    std::vector<Aabb> boxes;
    size_t skipped = 0;
    triangles.reserve(shape.indices.size() / 3), boxes.reserve(shape.indices.size() / 3);
    for (size_t i = 0; i + 2 < shape.indices.size(); i += 3) {
        Solid::Triangle t{shape.indices[i], shape.indices[i + 1], shape.indices[i + 2]};
        if (std::max({t.a, t.b, t.c}) >= shape.points.size() ||
            !finite(shape.points[t.a] + shape.points[t.b] + shape.points[t.c])) {
            ++skipped;
            continue;
        }
        Aabb box;
        box.add(shape.points[t.a]), box.add(shape.points[t.b]), box.add(shape.points[t.c]);
        triangles.push_back(t), boxes.push_back(box);
    }
    if (skipped) complain("A collision mesh has {} triangles without valid points", skipped);
    std::vector<uint32_t> order = solid.tree.build(boxes);
    solid.triangles.reserve(order.size());
    for (uint32_t i : order) solid.triangles.push_back(triangles[i]);
}

// Where the ray enters a convex body that is given by planes, unless it begins inside.
struct Entry {
    float in = -1, out = 1;
    Vec3 normal{0};
    bool cut(float begins, float goes, Vec3 n) {  // distance before the plane, its change along the way
        if (std::abs(goes) < 1e-12f) return begins <= 0;
        float at = -begins / goes;
        if (goes < 0) {
            if (at > in) in = at, normal = n;
        } else {
            out = std::min(out, at);
        }
        return in <= out;
    }
};

bool ray_box(const Shape& shape, const Stretch& line, RayHit& best) {
    Vec3 half = shape.size * 0.5f;
    Entry entry;
    entry.out = best.at;
    for (int i = 0; i < 3; ++i) {
        Vec3 n(0);
        n[i] = 1;
        if (!entry.cut(line.from[i] - half[i], line.way[i], n)) return false;
        if (!entry.cut(-line.from[i] - half[i], -line.way[i], -n)) return false;
    }
    if (entry.in < 0) return false;
    best = {entry.in, entry.normal};
    return true;
}

bool ray_hull(const Solid& solid, const Stretch& line, RayHit& best) {
    if (solid.planes.empty()) return false;
    Entry entry;
    entry.out = best.at;
    for (const Plane& plane : solid.planes)
        if (!entry.cut(plane.distance(line.from), glm::dot(plane.normal, line.way), plane.normal))
            return false;
    if (entry.in < 0) return false;
    best = {entry.in, entry.normal};
    return true;
}

bool ray_sphere(Vec3 center, float radius, const Stretch& line, RayHit& best) {
    Vec3 from = line.from - center;
    float a = glm::dot(line.way, line.way), c = glm::dot(from, from) - radius * radius;
    if (a == 0 || c <= 0) return false;
    // From the point nearest to the centre: far away, the usual formula loses its digits.
    float nearest = -glm::dot(from, line.way) / a;
    Vec3 aside = from + line.way * nearest;
    float left = radius * radius - glm::dot(aside, aside);
    if (left < 0) return false;
    float at = nearest - std::sqrt(left / a);
    if (at < 0 || at > best.at) return false;
    best = {at, from + line.way * at};
    return true;
}

bool ray_capsule(const Shape& shape, const Stretch& line, RayHit& best) {
    float half = std::max(shape.height * 0.5f - shape.radius, 0.0f);
    Vec3 inside = line.from - Vec3(0, std::clamp(line.from.y, -half, half), 0);
    if (glm::dot(inside, inside) <= shape.radius * shape.radius) return false;
    // The side, as an endless tube, then its part between the ends.
    Vec2 from(line.from.x, line.from.z), way(line.way.x, line.way.z);
    float a = glm::dot(way, way);
    if (a > 0) {
        float nearest = -glm::dot(from, way) / a;
        Vec2 aside = from + way * nearest;
        float left = shape.radius * shape.radius - glm::dot(aside, aside);
        if (left < 0) return false;
        float at = nearest - std::sqrt(left / a);
        Vec3 p = line.from + line.way * at;
        if (std::abs(p.y) <= half) {
            if (at < 0 || at > best.at) return false;
            best = {at, {p.x, 0, p.z}};
            return true;
        }
    }
    bool top = ray_sphere({0, half, 0}, shape.radius, line, best);
    bool bottom = ray_sphere({0, -half, 0}, shape.radius, line, best);
    return top || bottom;
}

bool ray_triangle(Vec3 a, Vec3 b, Vec3 c, const Stretch& line, RayHit& best) {
    constexpr float kSeam = 1e-5f;  // a ray on the edge of two triangles meets one of them
    Vec3 ab = b - a, ac = c - a;
    Vec3 p = glm::cross(line.way, ac);
    float det = glm::dot(ab, p);
    if (det == 0) return false;
    float inv = 1 / det;
    Vec3 s = line.from - a;
    float u = glm::dot(s, p) * inv;
    if (!(u >= -kSeam && u <= 1 + kSeam)) return false;
    Vec3 q = glm::cross(s, ab);
    float v = glm::dot(line.way, q) * inv;
    if (v < -kSeam || u + v > 1 + kSeam) return false;
    float at = glm::dot(ac, q) * inv;
    if (at < 0 || at > best.at) return false;
    Vec3 normal = glm::cross(ab, ac);
    best = {at, glm::dot(normal, line.way) > 0 ? -normal : normal};
    return true;
}

}  // namespace

Solid::Solid(const Shape& shape) : shape(shape) {
    if (shape.kind == Shape::Kind::hull)
        make_hull(*this);
    else
        make_mesh_tree(*this);
}

const Solid* Solid::of(const Shape& shape) {
    if (shape.kind != Shape::Kind::hull && shape.kind != Shape::Kind::triangles) return nullptr;
    static std::array<std::mutex, 32> locks;  // threads that want the same solid wait for each other
    std::scoped_lock guard(locks[std::hash<const Shape*>()(&shape) / alignof(Shape) % locks.size()]);
    std::shared_ptr<const void>& place = shape.prepared.it;
    if (!place) place = std::make_shared<Solid>(shape);
    return static_cast<const Solid*>(place.get());
}

void prepare_shape(const Shape& shape) { Solid::of(shape); }

bool ray_against(const Shape& shape, const Solid* solid, const Stretch& line, RayHit& best) {
    switch (shape.kind) {
        case Shape::Kind::box: return ray_box(shape, line, best);
        case Shape::Kind::sphere: return ray_sphere(Vec3(0), shape.radius, line, best);
        case Shape::Kind::capsule: return ray_capsule(shape, line, best);
        case Shape::Kind::hull: return ray_hull(*solid, line, best);
        case Shape::Kind::triangles: break;
    }
    bool hit = false;
    const std::vector<Vec3>& p = shape.points;
    solid->tree.along(line, best.at, [&](uint32_t first, uint32_t count) {
        for (uint32_t i = first; i < first + count; ++i) {
            const Solid::Triangle& t = solid->triangles[i];
            hit |= ray_triangle(p[t.a], p[t.b], p[t.c], line, best);
        }
    });
    return hit;
}

}  // namespace engine
