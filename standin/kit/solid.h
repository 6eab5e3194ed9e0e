#pragma once
// Polygon modelling. Any unit will do while a model is built (guns are drawn in millimetres); dress() scales
// to metres. Faces are counter-clockwise seen from outside; dress() turns them to the engine's order.
#include <cstdint>
#include <functional>
#include <initializer_list>
#include <vector>

#include "engine/base/math.h"

namespace standin {

using namespace engine;

// --- outlines: closed polygons, counter-clockwise
using Outline = std::vector<Vec2>;

struct Corner {
    float x, y;
    float round = 0;  // radius of the rounding; below 0 a straight chamfer of that width
};
Outline outline(const std::vector<Corner>& corners, float step_degrees = 22.5f);
Outline circle(Vec2 centre, float radius, int sides = 24);
Outline rounded_rect(Vec2 centre, Vec2 size, float radius, float step_degrees = 22.5f);
Outline inset(const Outline& outline, float by);
Outline moved(Outline outline, Vec2 by);
Outline turned(Outline outline, float degrees, Vec2 about = {});
// A smooth curve through the points.
std::vector<Vec3> curve(const std::vector<Vec3>& through, int steps_between = 6, bool closed = false);

// --- solids
struct Solid {
    struct Face {
        uint32_t a, b, c;
        uint8_t finish = 0;  // place in the list of finishes given to dress()
    };
    std::vector<Vec3> points;
    std::vector<Face> faces;

    Solid& add(const Solid& other);
    Solid& add(const Solid& other, const Transform& at);
    Solid moved(Vec3 by) const;
    Solid turned(Vec3 axis, float degrees, Vec3 about = {}) const;
    Solid placed(const Transform& at) const;
    Solid scaled(Vec3 by) const;            // a mirror image keeps its faces outward
    Solid with_mirror(int axis = 2) const;  // itself and its mirror image across 0
    Solid finished(int finish) const;
    Solid shaped(const std::function<Vec3(Vec3)>& change) const;  // moves every point
    Aabb bounds() const;
};

// An outline in x and y, thick from z0 to z1, with bevelled rims and holes through it.
Solid extrude(const Outline& outline, float z0, float z1, float bevel = 0,
              const std::vector<Outline>& holes = {});
inline Solid plate(const Outline& outline, float thickness, float bevel = 0,
                   const std::vector<Outline>& holes = {}) {
    return extrude(outline, -thickness / 2, thickness / 2, bevel, holes);
}
// An outline in z and y, long from x0 to x1: rails, slides, barrels that are not round.
Solid bar(const Outline& outline, float x0, float x1, float bevel = 0,
          const std::vector<Outline>& holes = {});
Solid block(Vec3 centre, Vec3 size, float bevel = 0);
// Points (x, radius) from one end to the other, turned about the x axis. Where the first and the last point
// are one, the profile is a ring.
Solid lathe(const std::vector<Vec2>& profile, int sides = 24, Vec3 centre = {});
Solid tube(float x0, float x1, float radius, float bore, int sides = 24, float bevel = 0, Vec3 centre = {});
Solid rod(Vec3 from, Vec3 to, float radius, int sides = 12, float bevel = 0);
Solid ball(Vec3 centre, Vec3 radii, int sides = 20);
// An outline carried along a path; its x axis stays square to the path and to up. Scales may follow the path.
Solid sweep(const Outline& section, const std::vector<Vec3>& path, Vec3 up = {0, 0, 1}, bool closed = false,
            const std::vector<Vec2>& scales = {}, bool caps = true);
// A skin over sections that all have the same number of points, capped at both ends.
Solid loft(const std::vector<std::vector<Vec3>>& sections, bool caps = true);
// A spiral spring or thread about x.
Solid coil(float x0, float x1, float radius, float wire, float turns, int sides = 12);

// Sharp booleans; the cut faces take the finish of the tool.
Solid cut(const Solid& from, const Solid& tool);
Solid common(const Solid& a, const Solid& b);

Solid simplified(const Solid& solid, size_t triangles, float max_error = 1e9f);
Solid welded(const Solid& solid, float distance);

}  // namespace standin
