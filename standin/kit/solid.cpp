/*
 * Builds triangle solids from a few measures, and moves, joins and mends them. The makers rest on
 * three: extrude pulls an outline along z, with bar as its turned form; lathe spins a profile
 * round x for tubes, rods and balls; loft joins rings of points, and sweep and coil feed it. Lathe
 * and loft leave the final facing of their faces to outward, so within them the faces need only
 * agree with each other. Transforms return changed copies, while add changes the solid it is
 * called on.
 */
#include "standin/kit/solid.h"

#include <meshoptimizer.h>

#include <map>

#include "engine/base/exact.h"
#include "engine/data/triangulate.h"

namespace standin {
namespace {

// Cosine in x and sine in y, which the callers use as the two coordinates on a circle.
Vec2 at_angle(double degrees) {
    double a = degrees * (3.14159265358979323846 / 180);
    return {static_cast<float>(exact::cos(a)), static_cast<float>(exact::sin(a))};
}

uint32_t index_of(size_t i) { return static_cast<uint32_t>(i); }

// Makers care for shape only: whichever way their faces came out, the volume tells.
Solid outward(Solid s) {
    // Six times the signed volume, summed over the tetrahedra between the origin and each face. It
    // is negative when the faces of a closed solid look inward; then they are flipped together,
    // which helps only if they already agree.
    double volume = 0;
    for (const Solid::Face& f : s.faces)
        volume += glm::dot(glm::dvec3(s.points[f.a]),
                           glm::cross(glm::dvec3(s.points[f.b]), glm::dvec3(s.points[f.c])));
    if (volume < 0)
        for (Solid::Face& f : s.faces) std::swap(f.b, f.c);
    return s;
}

// Corners go round the quad in order. Both ways of cutting keep that turn, so the choice of
// diagonal doesn't affect the facing.
void add_quad(Solid& s, uint32_t a, uint32_t b, uint32_t c, uint32_t d) {
    // The shorter diagonal bends less.
    if (glm::distance(s.points[a], s.points[c]) <= glm::distance(s.points[b], s.points[d])) {
        s.faces.push_back({a, b, c});
        s.faces.push_back({a, c, d});
    } else {
        s.faces.push_back({a, b, d});
        s.faces.push_back({b, c, d});
    }
}

// The sum is twice the signed area: (0,0), (0,1), (1,1) gives -1 and is reversed. An outline with
// no area keeps its order.
Outline counter_clockwise(Outline outline) {
    double area = 0;
    for (size_t i = 0; i < outline.size(); ++i) {
        Vec2 a = outline[i], b = outline[(i + 1) % outline.size()];
        area += double(a.x) * b.y - double(b.x) * a.y;
    }
    if (area < 0) std::reverse(outline.begin(), outline.end());
    return outline;
}

// Looks at point numbers, not places, so it is of use after points were merged or shared. The
// points themselves stay.
void drop_degenerate(Solid& s) {
    std::erase_if(s.faces, [&](const Solid::Face& f) { return f.a == f.b || f.b == f.c || f.a == f.c; });
}

void cap(Solid& s, const std::vector<uint32_t>& ring, bool turn) {
    Vec3 normal{0}, middle{0};
    for (size_t i = 0; i < ring.size(); ++i) {
        Vec3 a = s.points[ring[i]], b = s.points[ring[(i + 1) % ring.size()]];
        // The crosses add up to a normal of the whole ring, which also holds for a ring that isn't
        // convex or not quite flat.
        normal += glm::cross(a - s.points[ring[0]], b - s.points[ring[0]]);
        middle += a;
    }
    normal = normalise(normal);
    // A ring without area has no plane to be drawn in and stays open.
    if (normal == Vec3(0)) return;
    Vec3 side = normalise(glm::cross(normal, std::abs(normal.y) < 0.9f ? Vec3(0, 1, 0) : Vec3(1, 0, 0)));
    Vec3 up = glm::cross(normal, side);
    Outline flat;
    // Side, up and normal are right-handed, so the flat outline runs counter-clockwise whichever
    // way the ring faces. Its points keep the ring's order, so the triangles' numbers index the
    // ring directly.
    for (uint32_t i : ring) flat.push_back({glm::dot(s.points[i], side), glm::dot(s.points[i], up)});
    for (auto [a, b, c] : triangulate(flat)) {
        if (turn) std::swap(b, c);
        s.faces.push_back({ring[a], ring[b], ring[c]});
    }
}

}  // namespace

// --- the solid itself

Solid& Solid::add(const Solid& other) {
    // The added faces are shifted past the points already here: 0, 1, 2 added to a solid of 8
    // points becomes 8, 9, 10. Points that touch are not merged; that is left to welded.
    uint32_t first = index_of(points.size());
    points.insert(points.end(), other.points.begin(), other.points.end());
    for (Face f : other.faces) faces.push_back({f.a + first, f.b + first, f.c + first, f.finish});
    return *this;
}

Solid& Solid::add(const Solid& other, const Transform& at) { return add(other.placed(at)); }

// Changes points only and leaves the order of the faces' corners. A change that mirrors would turn
// the solid inside out, which is why placed corrects for it.
Solid Solid::shaped(const std::function<Vec3(Vec3)>& change) const {
    Solid s = *this;
    for (Vec3& p : s.points) p = change(p);
    return s;
}

Solid Solid::moved(Vec3 by) const {
    return shaped([by](Vec3 p) { return p + by; });
}

Solid Solid::turned(Vec3 axis, float degrees, Vec3 about) const {
    Vec2 cs = at_angle(degrees);
    axis = normalise(axis);
    return shaped([=](Vec3 p) {
        Vec3 d = p - about;
        // Rotation by the right-hand rule: the part along the axis stays and the rest turns.
        // Ninety degrees about z take (1, 0, 0) to (0, 1, 0).
        return about + d * cs.x + glm::cross(axis, d) * cs.y + axis * (glm::dot(axis, d) * (1 - cs.x));
    });
}

Solid Solid::placed(const Transform& at) const {
    Solid s = shaped(at);
    // A negative determinant mirrors, so the corners are swapped to keep the faces looking
    // outward.
    if (glm::determinant(at.basis) < 0)
        for (Face& f : s.faces) std::swap(f.b, f.c);
    return s;
}

// Goes through placed rather than shaped so that negative factors, as with_mirror uses, get their
// faces swapped.
Solid Solid::scaled(Vec3 by) const { return placed({Mat3(by.x, 0, 0, 0, by.y, 0, 0, 0, by.z), Vec3(0)}); }

// Mirrors across the plane through the origin. Points lying on that plane end up twice.
Solid Solid::with_mirror(int axis) const {
    Vec3 by{1};
    by[axis] = -1;
    Solid s = *this;
    return s.add(scaled(by));
}

Solid Solid::finished(int finish) const {
    Solid s = *this;
    // Kept in one byte, so only 0 to 255 survive unchanged.
    for (Face& f : s.faces) f.finish = static_cast<uint8_t>(finish);
    return s;
}

Aabb Solid::bounds() const {
    Aabb box;
    for (Vec3 p : points) box.add(p);
    return box;
}

// --- makers

Solid extrude(const Outline& drawn, float z0, float z1, float bevel,
              const std::vector<Outline>& drawn_holes) {
    // Outline and holes get the same turn, so the sign passed to `wall` alone decides which way a
    // wall faces.
    Outline shape = counter_clockwise(drawn);
    std::vector<Outline> holes;
    for (const Outline& hole : drawn_holes) holes.push_back(counter_clockwise(hole));
    Solid s;
    // Kept under half the depth so that the two bevels can't cross: a depth of 1 with bevel 0.6
    // gives rings at 0, 0.49, 0.51 and 1.
    bevel = std::min(bevel, (z1 - z0) * 0.49f);
    auto wall = [&](const Outline& ring, float inward) {
        // Rings from the lower rim to the upper one.
        std::vector<std::pair<float, Outline>> rings;
        // The first and last rings are the bevelled rims. For holes `inward` is -1, so the inset
        // goes the other way, into the material.
        if (bevel > 0) rings.push_back({z0, inset(ring, inward * bevel)});
        rings.push_back({z0 + bevel, ring});
        rings.push_back({z1 - bevel, ring});
        if (bevel > 0) rings.push_back({z1, inset(ring, inward * bevel)});
        uint32_t first = index_of(s.points.size()), n = index_of(ring.size());
        for (const auto& [z, points] : rings)
            for (Vec2 p : points) s.points.push_back({p, z});
        for (uint32_t r = 0; r + 1 < rings.size(); ++r)
            for (uint32_t i = 0; i < n; ++i) {
                // a and b are neighbours in one ring; adding n gives the same corners in the ring
                // above. For holes the order is reversed, so that the wall looks into the hole.
                uint32_t a = first + r * n + i, b = first + r * n + (i + 1) % n;
                if (inward > 0)
                    add_quad(s, a, b, b + n, a + n);
                else
                    add_quad(s, b, a, a + n, b + n);
            }
        // The numbers of the first point in the lowest and in the highest ring, which the caps
        // build on.
        return std::pair(first, first + (index_of(rings.size()) - 1) * n);
    };
    std::vector<uint32_t> low, high;
    std::vector<Outline> rims;
    auto take = [&](const Outline& ring, float inward) {
        auto [bottom, top] = wall(ring, inward);
        Outline rim;
        for (uint32_t i = 0; i < ring.size(); ++i) {
            Vec2 here(s.points[top + i]);
            // An inset can push corners together. Those closer than 1e-4 to the last one kept, or
            // at the end to the first, are left out of the caps. `low`, `high` and `rim` skip them
            // together, so one number means the same corner in each.
            if (!rim.empty() && (glm::distance(here, rim.back()) < 1e-4f ||
                                 (i + 1 == ring.size() && glm::distance(here, rim[0]) < 1e-4f)))
                continue;
            low.push_back(bottom + i);
            high.push_back(top + i);
            rim.push_back(Vec2(s.points[top + i]));
        }
        rims.push_back(rim);
    };
    // The outer outline has to go first, as the caps take rims[0] for the outline and the others
    // for holes.
    take(shape, 1);
    for (const Outline& hole : holes) take(hole, -1);
    for (auto [a, b, c] : triangulate(rims[0], {rims.begin() + 1, rims.end()})) {
        // The caps use the walls' own points, so no seam arises. The lower one is reversed to look
        // down.
        s.faces.push_back({high[a], high[b], high[c]});
        s.faces.push_back({low[a], low[c], low[b]});
    }
    return s;
}

Solid bar(const Outline& shape, float x0, float x1, float bevel, const std::vector<Outline>& holes) {
    // Sends z to -x and x to z, a pure rotation, so the faces stay right. The depth runs from -x1
    // to -x0 so that it ends up between x0 and x1.
    return extrude(shape, -x1, -x0, bevel, holes).shaped([](Vec3 p) { return Vec3(-p.z, p.y, p.x); });
}

Solid block(Vec3 centre, Vec3 size, float bevel) {
    Vec3 h = size * 0.5f;
    if (bevel <= 0)
        return extrude({{-h.x, -h.y}, {h.x, -h.y}, {h.x, h.y}, {-h.x, h.y}}, -h.z, h.z).moved(centre);
    // All twelve edges: each corner has one point on each of its three sides.
    bevel = std::min(bevel, 0.49f * std::min({size.x, size.y, size.z}));
    Solid s;
    // The point of a corner that lies on the side across `axis` and is drawn in by the bevel along
    // the other two. With half size 1 and bevel 0.1, the axis 0 point of the corner at +, +, + is
    // (1, 0.9, 0.9).
    auto point = [&](int x, int y, int z, int axis) {
        Vec3 p = h - Vec3(bevel);
        p[axis] = h[axis];
        s.points.push_back(centre + p * Vec3(x, y, z));
    };
    for (int c = 0; c < 8; ++c)
        for (int axis = 0; axis < 3; ++axis) point(c & 1 ? 1 : -1, c & 2 ? 1 : -1, c & 4 ? 1 : -1, axis);
    // Must match the order of the loop above: corner 5 with axis 1 is point 16. Bits 1, 2 and 4 of
    // the corner stand for its positive side in x, y and z.
    auto id = [](int c, int axis) { return static_cast<uint32_t>(c * 3 + axis); };
    auto face = [&](std::vector<uint32_t> ring) {  // convex, turned outward
        // The ring's normal is held against the way from the centre to the middle of its first and
        // third points, so the lists below need only go round in order, either way.
        Vec3 n = glm::cross(s.points[ring[1]] - s.points[ring[0]], s.points[ring[2]] - s.points[ring[0]]);
        if (glm::dot(n, s.points[ring[0]] + s.points[ring[2]] - centre * 2.0f) < 0)
            std::reverse(ring.begin(), ring.end());
        for (size_t i = 2; i < ring.size(); ++i) s.faces.push_back({ring[0], ring[i - 1], ring[i]});
    };
    for (int axis = 0; axis < 3; ++axis) {
        // Masks for the corner's bits. The loops make 6 sides, 12 edge strips and 8 corner
        // triangles, 44 triangles together.
        int u = 1 << ((axis + 1) % 3), v = 1 << ((axis + 2) % 3), w = 1 << axis;
        for (int side : {0, w})
            face({id(side, axis), id(side | u, axis), id(side | u | v, axis), id(side | v, axis)});
        for (int c : {0, u, v, u | v})  // the edge along this axis
            face({id(c, (axis + 1) % 3), id(c | w, (axis + 1) % 3), id(c | w, (axis + 2) % 3),
                  id(c, (axis + 2) % 3)});
    }
    for (int c = 0; c < 8; ++c) face({id(c, 0), id(c, 1), id(c, 2)});
    return s;
}

Solid lathe(const std::vector<Vec2>& profile, int sides, Vec3 centre) {
    Solid s;
    // The profile holds the place along x and the radius. One that ends where it began is a closed
    // ring: the repeated point is dropped, the last row joins the first and no ends are made.
    bool ring = profile.size() > 3 && profile.front() == profile.back();
    size_t rows = profile.size() - (ring ? 1 : 0);
    std::vector<uint32_t> first;
    for (size_t r = 0; r < rows; ++r) {
        first.push_back(index_of(s.points.size()));
        // A row on the axis is a single point, so that the faces there meet in a tip.
        int count = profile[r].y > 1e-6f ? sides : 1;
        for (int i = 0; i < count; ++i) {
            // The half step turns flats toward the axes: four sides put corners at 45, 135, 225
            // and 315 degrees.
            Vec2 cs = at_angle(360.0 * (i + 0.5) / sides);
            s.points.push_back(centre + Vec3(profile[r].x, cs.x * profile[r].y, cs.y * profile[r].y));
        }
    }
    auto at = [&](size_t r, int i) {
        return first[r] + (profile[r].y > 1e-6f ? index_of(static_cast<size_t>(i % sides)) : 0);
    };
    for (size_t r = 0; r + (ring ? 0 : 1) < rows; ++r) {
        size_t next = (r + 1) % rows;
        for (int i = 0; i < sides; ++i) {
            uint32_t a = at(r, i), b = at(r, i + 1), c = at(next, i + 1), d = at(next, i);
            // When one row is a single point the quad shrinks to a triangle. If both rows are, c
            // equals d here too, and drop_degenerate removes the face later.
            if (a == b)
                s.faces.push_back({a, c, d});
            else if (c == d)
                s.faces.push_back({a, b, c});
            else
                s.faces.push_back({a, b, c}), s.faces.push_back({a, c, d});
        }
    }
    // Ends with a radius are closed by a fan, turned opposite ways at the two ends. Ends on the
    // axis are closed already.
    if (!ring)
        for (size_t r : {size_t(0), rows - 1}) {
            if (profile[r].y <= 1e-6f) continue;
            for (int i = 1; i + 1 < sides; ++i) {
                if (r == 0)
                    s.faces.push_back({at(r, 0), at(r, i + 1), at(r, i)});
                else
                    s.faces.push_back({at(r, 0), at(r, i), at(r, i + 1)});
            }
        }
    drop_degenerate(s);
    return outward(std::move(s));
}

// The profile goes round the wall and returns to its first point, so lathe takes it for a ring and
// leaves the bore open. Outer edges get the full bevel, those at the bore half.
Solid tube(float x0, float x1, float radius, float bore, int sides, float bevel, Vec3 centre) {
    if (bevel <= 0)
        return lathe({{x0, bore}, {x0, radius}, {x1, radius}, {x1, bore}, {x0, bore}}, sides, centre);
    return lathe({{x0 + bevel / 2, bore},
                  {x0, bore + bevel / 2},
                  {x0, radius - bevel},
                  {x0 + bevel, radius},
                  {x1 - bevel, radius},
                  {x1, radius - bevel},
                  {x1, bore + bevel / 2},
                  {x1 - bevel / 2, bore},
                  {x0 + bevel / 2, bore}},
                 sides, centre);
}

Solid rod(Vec3 from, Vec3 to, float radius, int sides, float bevel) {
    float length = glm::distance(from, to);
    std::vector<Vec2> profile;
    if (bevel > 0)
        profile = {{0, radius - bevel}, {bevel, radius}, {length - bevel, radius}, {length, radius - bevel}};
    else
        profile = {{0, radius}, {length, radius}};
    Vec3 x = normalise(to - from);
    // The helper direction changes for steep rods, since a cross product with a nearly parallel
    // vector would vanish.
    Vec3 z = normalise(glm::cross(x, std::abs(x.y) < 0.9f ? Vec3(0, 1, 0) : Vec3(1, 0, 0)));
    return lathe(profile, sides).placed({Mat3(x, glm::cross(z, x), z), from});
}

Solid ball(Vec3 centre, Vec3 radii, int sides) {
    std::vector<Vec2> profile;
    int rows = std::max(3, sides / 2);
    for (int i = 0; i <= rows; ++i) {
        Vec2 cs = at_angle(180.0 * i / rows);
        // The poles get a plain 0 so that lathe makes them single points. Twelve sides give 6
        // rows, a step of 30 degrees each.
        profile.push_back({-cs.x, i == 0 || i == rows ? 0 : cs.y});
    }
    return lathe(profile, sides).shaped([=](Vec3 p) { return centre + p * radii; });
}

Solid loft(const std::vector<std::vector<Vec3>>& sections, bool caps) {
    Solid s;
    // Takes the size of the first section for the others too, so there must be at least one and
    // they must have equally many points. Each is a closed ring: its last point joins its first.
    uint32_t n = index_of(sections[0].size()), rows = index_of(sections.size());
    for (const std::vector<Vec3>& section : sections)
        s.points.insert(s.points.end(), section.begin(), section.end());
    for (uint32_t r = 0; r + 1 < rows; ++r)
        for (uint32_t i = 0; i < n; ++i) {
            uint32_t a = r * n + i, b = r * n + (i + 1) % n;
            add_quad(s, a, b, b + n, a + n);
        }
    if (caps) {
        std::vector<uint32_t> first, last;
        for (uint32_t i = 0; i < n; ++i) first.push_back(i), last.push_back((rows - 1) * n + i);
        // The two caps turn opposite ways to agree with the sides, which outward needs to flip the
        // whole correctly.
        cap(s, first, true);
        cap(s, last, false);
    }
    return outward(std::move(s));
}

Solid sweep(const Outline& section, const std::vector<Vec3>& path, Vec3 up, bool closed,
            const std::vector<Vec2>& scales, bool caps) {
    std::vector<std::vector<Vec3>> rings;
    size_t n = path.size();
    for (size_t i = 0; i < n; ++i) {
        // At the ends of an open path the point stands in for its missing neighbour, so the
        // direction comes from the one segment there. A closed path wraps round.
        Vec3 before = path[i > 0    ? i - 1
                           : closed ? n - 1
                                    : 0],
             after = path[i + 1 < n ? i + 1
                          : closed  ? 0
                                    : n - 1];
        Vec3 along = normalise(after - before);
        // The section's x goes along `side` and its y along `top`; `up` must not run parallel to
        // the path, or there is no side.
        Vec3 side = normalise(glm::cross(up, along)), top = glm::cross(along, side);
        // At a bend the section is cut by the plane that halves the angle, which keeps the width.
        Vec3 in = normalise(path[i] - before);
        // For segments of equal length this is 1 over the cosine of half the bend: a right angle
        // gives about 1.41. The 0.5 caps it at 2, so sharp bends don't grow spikes.
        float stretch = in == Vec3(0) || after == path[i] ? 1.0f : 1 / std::max(0.5f, glm::dot(in, along));
        Vec2 scale = scales.empty() ? Vec2(1) : scales[std::min(i, scales.size() - 1)];
        Vec3 bend = normalise(normalise(after - path[i]) - in);
        std::vector<Vec3> ring;
        for (Vec2 p : section) {
            Vec3 d = side * (p.x * scale.x) + top * (p.y * scale.y);
            // Only the part of the offset that lies toward the bend is stretched; across it the
            // section keeps its size.
            ring.push_back(path[i] + d + bend * (glm::dot(d, bend) * (stretch - 1)));
        }
        rings.push_back(ring);
    }
    // The first ring is repeated to close the loop, and the weld below merges the copy with it.
    // The weld distance follows the solid's size.
    if (closed) rings.push_back(rings[0]);
    Solid s = loft(rings, caps && !closed);
    return closed ? welded(s, 1e-5f * glm::length(s.bounds().size())) : s;
}

Solid coil(float x0, float x1, float radius, float wire, float turns, int sides) {
    std::vector<Vec3> path;
    // `sides` counts the steps in one turn. Whole steps only: 2.3 turns of 8 sides are 18 steps,
    // so 2.25 turns, still spread from x0 to x1.
    int steps = round_i(turns * static_cast<float>(sides));
    for (int i = 0; i <= steps; ++i) {
        Vec2 cs = at_angle(360.0 * i / sides);
        path.push_back(
            {lerp(x0, x1, static_cast<float>(i) / static_cast<float>(steps)), cs.x * radius, cs.y * radius});
    }
    return sweep(circle({}, wire, 5), path, {1, 0, 0});
}

// --- mending

Solid welded(const Solid& solid, float distance) {
    Solid s;
    std::map<std::array<int64_t, 3>, std::vector<uint32_t>> cells;
    std::vector<uint32_t> place;
    for (Vec3 p : solid.points) {
        std::array<int64_t, 3> cell;
        // Cells are twice the distance wide, so a match can only be in the point's own cell or one
        // touching it. The floor keeps cells even across zero: with distance 0.5, -0.2 falls in
        // cell -1. The distance must be above 0, as it divides.
        for (int k = 0; k < 3; ++k)
            cell[static_cast<size_t>(k)] = static_cast<int64_t>(std::floor(double(p[k]) / (distance * 2)));
        uint32_t found = ~0u;
        for (int64_t x = -1; x <= 1 && found == ~0u; ++x)
            for (int64_t y = -1; y <= 1 && found == ~0u; ++y)
                for (int64_t z = -1; z <= 1 && found == ~0u; ++z) {
                    auto there = cells.find({cell[0] + x, cell[1] + y, cell[2] + z});
                    if (there == cells.end()) continue;
                    for (uint32_t i : there->second)
                        if (glm::distance(s.points[i], p) <= distance) {
                            found = i;
                            break;
                        }
                }
        if (found == ~0u) {
            found = index_of(s.points.size());
            s.points.push_back(p);
            cells[cell].push_back(found);
        }
        place.push_back(found);
    }
    for (Solid::Face f : solid.faces) s.faces.push_back({place[f.a], place[f.b], place[f.c], f.finish});
    drop_degenerate(s);
    return s;
}

Solid simplified(const Solid& solid, size_t triangles, float max_error) {
    if (solid.faces.size() <= triangles) return solid;
    // Points that nearly coincide are joined first, so that faces meeting there share point
    // numbers.
    Solid s = welded(solid, 1e-6f * glm::length(solid.bounds().size()));
    // Each finish on its own, so that their borders stay where they are.
    Solid out;
    out.points = s.points;
    // The library measures errors relative to the mesh's extent; this turns max_error from the
    // solid's units into that measure.
    float scale = meshopt_simplifyScale(&s.points[0].x, s.points.size(), sizeof(Vec3));
    std::map<int, std::vector<unsigned>> groups;
    for (const Solid::Face& f : s.faces) groups[f.finish].insert(groups[f.finish].end(), {f.a, f.b, f.c});
    for (auto& [finish, indices] : groups) {
        // Each finish gets its share of the budget, as a count of indices in whole triangles: 300
        // of 1000 faces with a budget of 100 give 90 indices, 30 triangles.
        size_t target = indices.size() * triangles / s.faces.size() / 3 * 3;
        std::vector<unsigned> left(indices.size());
        // The buffer starts as large as the input and is cut to the count returned. That can stay
        // above the target, because the error limit or locked borders may stop it earlier.
        left.resize(meshopt_simplify(left.data(), indices.data(), indices.size(), &s.points[0].x,
                                     s.points.size(), sizeof(Vec3), target, std::min(max_error / scale, 1.0f),
                                     groups.size() > 1 ? meshopt_SimplifyLockBorder : 0, nullptr));
        for (size_t i = 0; i < left.size(); i += 3)
            out.faces.push_back({left[i], left[i + 1], left[i + 2], static_cast<uint8_t>(finish)});
    }
    // Points that no face uses any more are dropped.
    std::vector<uint32_t> place(out.points.size(), ~0u);
    // Points are numbered in the order in which faces first use them; ~0u marks those not met yet.
    // The old list must stay until the loop is done, as it is still read.
    std::vector<Vec3> used;
    for (Solid::Face& f : out.faces)
        for (uint32_t* i : {&f.a, &f.b, &f.c}) {
            if (place[*i] == ~0u) place[*i] = index_of(used.size()), used.push_back(out.points[*i]);
            *i = place[*i];
        }
    out.points = std::move(used);
    return out;
}

}  // namespace standin
