/*
 * Builds meshes in centimetres by drawing a simple form at the origin, often along x, and then
 * turning and moving it to where it is wanted. The beam, the steel sections and the bolt get their
 * direction from `along`, the pane from `facing`; `bent_pipe` and the rails of `railing` end in
 * `pipe`, which picks a steady normal for the sweep. `cushion`, `pane` and `divided` write points
 * and faces themselves, so there the order of corners decides which side is the outside. Nothing
 * is kept between calls, and what looks irregular comes from the seed passed in.
 */
#include "standin/scenery/parts.h"

#include <map>

#include "engine/base/exact.h"
#include "standin/kit/grain.h"

namespace standin {
namespace {

// Turns x to the way from one point to the other, with z as near to `side` as it gets.
Transform along(Vec3 from, Vec3 to, Vec3 side) {
    Vec3 x = normalise(to - from);
    // A side almost parallel to x would make the cross product vanish. Then y takes its place, or
    // the x axis where the line itself is nearly upright.
    if (std::abs(glm::dot(x, side)) > 0.99f) side = std::abs(x.y) < 0.9f ? Vec3(0, 1, 0) : Vec3(1, 0, 0);
    Vec3 y = normalise(glm::cross(side, x));
    // This third axis is `side` less its part along x, so the basis stays right-handed and square
    // even when `side` is slanted.
    return {Mat3(x, y, glm::cross(x, y)), from};
}

Vec3 scatter(uint32_t seed, int i) {
    auto one = [&](int k) { return unit(cell_bits(i, k, 0, seed)) * 2 - 1; };
    return {one(1), one(2), one(3)};
}

}  // namespace

Transform facing(Vec3 out, Vec3 p) {
    // Looking straight up or down, y can't serve as up. With out = (0, 1, 0) up becomes (0, 0,
    // -1), which leaves x at +x and turns the top of the drawing to -z; looking down, x stays too
    // and the top goes to +z.
    Vec3 z = normalise(out), up = std::abs(z.y) < 0.99f ? Vec3(0, 1, 0) : Vec3(0, 0, -z.y);
    Vec3 x = normalise(glm::cross(up, z));
    return {Mat3(x, glm::cross(z, x), z), p};
}

Solid turned_up(const std::vector<Vec2>& profile, int sides, Vec3 centre) {
    // A quarter turn about z that takes the lathe's x axis to y. It is a turn and no mirroring, so
    // the faces keep their outer side.
    return lathe(profile, sides).shaped([=](Vec3 p) { return centre + Vec3(-p.y, p.x, p.z); });
}

Solid board(Vec3 centre, Vec3 size, uint32_t seed, float uneven) {
    Solid s = block({}, size);
    // Seed 0 leaves the block exact.
    if (seed)
        s = s.shaped([=](Vec3 p) {
            // The signs number the corners from 0 to 7: (+, -, +) gives 1 + 4 = 5. Points that
            // share a corner get the same shift, so the faces stay joined. This needs the block
            // still centred on the origin, which is why it is moved last.
            int corner = (p.x > 0) + 2 * (p.y > 0) + 4 * (p.z > 0);
            return p + scatter(seed, corner) * uneven;
        });
    return s.moved(centre);
}

Solid beam(Vec3 from, Vec3 to, float wide, float thick, Vec3 side, uint32_t seed) {
    float length = glm::distance(from, to);
    // The board is centred at half its length, so it starts at the origin and its end lands on
    // `to` once placed. Thickness lies on y and width on z, the axis that `along` brings near
    // `side`.
    return board({length / 2, 0, 0}, {length, thick, wide}, seed, 0.2f).placed(along(from, to, side));
}

Solid pipe(const std::vector<Vec3>& path, float radius, int sides, bool closed) {
    Vec3 middle{0}, out{0};
    for (Vec3 p : path) middle += p / float(path.size());
    // The cross products about the middle add up to a normal of the plane that the path bends in,
    // longer the more area it sweeps.
    for (size_t i = 1; i < path.size(); ++i) out += glm::cross(path[i - 1] - middle, path[i] - middle);
    Vec3 way = normalise(path.back() - path.front());
    // A straight path sweeps next to no area, and its normal would be mere rounding noise. The
    // limit grows with the square of the distance between the ends: about 10 for ends 100 apart.
    // The axis chosen instead is one that the path doesn't run along.
    if (glm::length(out) < 1e-3f * glm::dot(path.back() - path[0], path.back() - path[0]) + 1e-4f)
        out = std::abs(way.y) < 0.9f ? Vec3(0, 1, 0) : Vec3(1, 0, 0);
    return sweep(circle({}, radius, sides), path, normalise(out), closed);
}

Solid bent_pipe(const std::vector<Vec3>& corners, float radius, float bend, int sides) {
    std::vector<Vec3> path{corners.front()};
    for (size_t i = 1; i + 1 < corners.size(); ++i) {
        Vec3 p = corners[i], in = normalise(corners[i - 1] - p), on = normalise(corners[i + 1] - p);
        // A bend takes at most 0.48 of the shorter leg, so two bends on one leg can't overlap.
        // With legs of 10 and 40 and a bend of 8, r comes to 4.8.
        float room = 0.48f * std::min(glm::distance(p, corners[i - 1]), glm::distance(p, corners[i + 1]));
        float r = std::min(bend, room);
        int steps = sides > 7 ? 3 : 2;
        for (int k = 0; k <= steps; ++k) {
            float t = float(k) / float(steps);
            // A quadratic curve with the corner as its control point: it leaves one leg at
            // distance r from the corner, meets the other at r, and is tangent to both. The corner
            // itself is never on the path.
            path.push_back(p + in * (r * (1 - t) * (1 - t)) + on * (r * t * t));
        }
    }
    path.push_back(corners.back());
    return pipe(path, radius, sides);
}

Solid i_beam(Vec3 from, Vec3 to, float high, float wide, float thick) {
    float h = high / 2, w = wide / 2, t = thick / 2;
    Outline section{{-w, -h}, {w, -h}, {w, -h + thick}, {t, -h + thick}, {t, h - thick},   {w, h - thick},
                    {w, h},   {-w, h}, {-w, h - thick}, {-t, h - thick}, {-t, -h + thick}, {-w, -h + thick}};
    // The section is centred on the line between the ends. A beam that runs along z gets y as its
    // side, by the rule in `along`.
    return bar(section, 0, glm::distance(from, to)).placed(along(from, to, {0, 0, 1}));
}

Solid angle_iron(Vec3 from, Vec3 to, float side, float thick, float turn) {
    // The outer corner of the L is at (0, 0), so the line between the ends follows that corner and
    // not the middle of the iron.
    Outline section{{0, 0}, {side, 0}, {side, thick}, {thick, thick}, {thick, side}, {0, side}};
    return bar(turned(section, turn), 0, glm::distance(from, to)).placed(along(from, to, {0, 0, 1}));
}

Solid ribbed_sheet(float width, float height, float pitch, float depth, float flat, float slope) {
    // The pitch is adjusted so that whole ribs fill the width: 100 at a pitch of 30 gives 3 ribs
    // of 33.3.
    int ribs = std::max(1, round_i(width / pitch));
    pitch = width / float(ribs);
    Outline top;
    for (int i = 0; i < ribs; ++i) {
        float x = -width / 2 + pitch * float(i);
        // What remains of the pitch for the top of a rib: 0.3 of it with the default values.
        // `flat` + 2 * `slope` has to stay below 1, or the outline doubles back on itself.
        float rise = (1 - flat - 2 * slope) * pitch;
        top.push_back({x + flat * pitch / 2, 0});
        top.push_back({x + flat * pitch / 2 + slope * pitch, depth});
        top.push_back({x + flat * pitch / 2 + slope * pitch + rise, depth});
        top.push_back({x + pitch - flat * pitch / 2, 0});
    }
    Outline section{{-width / 2, -1}, {width / 2, -1}, {width / 2, 0}};
    // The outline runs along the back from left to right, so the ribbed side must be added from
    // right to left to close it without crossing.
    section.insert(section.end(), top.rbegin(), top.rend());
    section.push_back({-width / 2, 0});
    // Swaps y and z: the depth of the ribs goes to z and the extruded height to y.
    return extrude(section, 0, height).placed({Mat3(1, 0, 0, 0, 0, 1, 0, 1, 0), Vec3(0)});
}

Solid cushion(Vec3 centre, Vec3 size, float round, float puff, int steps) {
    Solid s;
    std::map<std::array<int, 3>, uint32_t> known;
    Vec3 half = size * 0.5f;
    // Keeps the inner box from turning inside out, which the clamp below relies on.
    round = std::min(round, 0.49f * std::min({size.x, size.y, size.z}));
    auto point = [&](IVec3 cell) {
        auto [there, fresh] = known.emplace(std::array{cell.x, cell.y, cell.z}, uint32_t(s.points.size()));
        if (!fresh) return there->second;
        // The outermost row goes round the edge.
        Vec3 p;
        for (int k = 0; k < 3; ++k) {
            float steps_out = std::abs(float(cell[k]) - float(steps) / 2), last = float(steps) / 2;
            // The rows next to the outermost lie where the rounding begins. With 4 steps, a size
            // of 60 and a round of 5 they fall at -30, -25, 0, 25 and 30.
            float way =
                steps_out > last - 0.5f ? half[k] : (half[k] - round) * steps_out / std::max(last - 1, 1.0f);
            p[k] = cell[k] * 2 < steps ? -way : way;
        }
        // The inner box is smaller by `round` on each side; points are set at that distance from
        // its nearest point, which rounds edges and corners alike. `round` must be above 0 to give
        // a direction.
        Vec3 inner = glm::clamp(p, -half + round, half - round), out = normalise(p - inner);
        Vec3 q = inner + out * round, u = q / half;
        // Each part is 1 in the middle of its face and 0 at the face's edges, so the puff fades
        // out before the rounding.
        Vec3 swell = Vec3((1 - u.y * u.y) * (1 - u.z * u.z), (1 - u.x * u.x) * (1 - u.z * u.z),
                          (1 - u.x * u.x) * (1 - u.y * u.y));
        s.points.push_back(centre + q + out * swell * puff);
        return there->second;
    };
    for (int axis = 0; axis < 3; ++axis)
        for (int end : {0, steps})
            for (int i = 0; i < steps; ++i)
                for (int j = 0; j < steps; ++j) {
                    auto cell = [&](int a, int b) {
                        IVec3 c(0);
                        c[axis] = end, c[(axis + 1) % 3] = i + a, c[(axis + 2) % 3] = j + b;
                        return point(c);
                    };
                    uint32_t a = cell(0, 0), b = cell(1, 0), c = cell(1, 1), d = cell(0, 1);
                    // The two far axes follow `axis` in cyclic order, so a, b, c, d run
                    // anticlockwise seen from its positive end. The face at the other end has to
                    // be turned over.
                    if (end == 0) std::swap(b, d);
                    s.faces.push_back({a, b, c});
                    s.faces.push_back({a, c, d});
                }
    return s;
}

Solid tyre(float radius, float width, float bore, int sides) {
    float w = width / 2, wall = radius - bore;
    // Pairs of x and radius. The last point repeats the first to close the ring along the bore.
    // With radius 30 and bore 20 the tyre is widest at 23.5.
    return lathe({{-w * 0.72f, bore},
                  {-w, bore + wall * 0.35f},
                  {-w * 0.98f, radius - wall * 0.22f},
                  {-w * 0.72f, radius},
                  {w * 0.72f, radius},
                  {w * 0.98f, radius - wall * 0.22f},
                  {w, bore + wall * 0.35f},
                  {w * 0.72f, bore},
                  {-w * 0.72f, bore}},
                 sides);
}

Solid bolt(Vec3 at, Vec3 out, float radius) {
    // Starts 0.1 below `at`, so the head sits in the surface without a gap.
    return lathe({{-0.1f, radius}, {radius * 0.6f, radius * 0.9f}}, 6)
        .placed({along({}, out, {0, 1, 0}).basis, at});
}

Solid ladder(float height, float width, float step, float rail, int sides) {
    Solid s;
    for (float x : {-width / 2, width / 2}) s.add(rod({x, 0, 0}, {x, height, 0}, rail, sides));
    // No rung comes within 5 of the top: height 200 and step 30 give six, from 30 to 180. `step`
    // must be above 0 for the loop to end.
    for (float y = step; y < height - 5; y += step)
        s.add(rod({-width / 2, y, 0}, {width / 2, y, 0}, rail * 0.7f, std::min(sides, 4)));
    return s;
}

Solid railing(const std::vector<Vec3>& line, float height, float post_every, float radius, bool closed,
              int rails) {
    Solid s;
    size_t n = line.size();
    for (size_t i = 0; i + (closed ? 0 : 1) < n; ++i) {
        Vec3 a = line[i], b = line[(i + 1) % n];
        // Posts are spread evenly: 400 at 150 apart makes 3 parts, with posts at 0, 133 and 267.
        // The post at the end belongs to the next stretch, and an open line gets its last one
        // after the loop.
        int parts = std::max(1, round_i(glm::distance(a, b) / post_every));
        for (int k = 0; k < parts; ++k) {
            Vec3 p = lerp(a, b, float(k) / float(parts));
            s.add(rod(p, p + Vec3(0, height, 0), radius, 5));
        }
    }
    if (!closed) s.add(rod(line.back(), line.back() + Vec3(0, height, 0), radius, 5));
    for (int r = 1; r <= rails; ++r) {
        std::vector<Vec3> path = line;
        for (Vec3& p : path) p.y += height * float(r) / float(rails);
        s.add(pipe(path, radius * (r == rails ? 1.1f : 0.8f), 5, closed));
    }
    return s;
}

Solid pane(Vec3 centre, Vec2 size, Vec3 out) {
    Transform t = facing(out, centre);
    Solid s;
    for (Vec2 p : {Vec2(-1, -1), Vec2(1, -1), Vec2(1, 1), Vec2(-1, 1)})
        s.points.push_back(t(Vec3(p * size * 0.5f, 0)));
    s.faces = {{0, 1, 2}, {0, 2, 3}};
    return s;
}

Solid dented(const Solid& solid, float by, float size, uint32_t seed) {
    return solid.shaped([=](Vec3 p) {
        Vec3 q = p / size;
        // The shift depends on the position alone, so points that coincide move together and seams
        // stay shut. A larger `size` makes wider dents.
        return p +
               (Vec3(layers(q, 2, seed), layers(q, 2, seed + 5), layers(q, 2, seed + 9)) - 0.5f) * (by * 2);
    });
}

Solid divided(const Solid& solid, float longest) {
    Solid s = solid;
    for (bool again = true; again;) {
        again = false;
        // Keyed by the sorted pair of points, so two faces that share an edge get the same middle
        // and no crack opens between them.
        std::map<std::pair<uint32_t, uint32_t>, uint32_t> middles;
        auto middle = [&](uint32_t a, uint32_t b) -> uint32_t {
            if (glm::distance(s.points[a], s.points[b]) <= longest) return ~0u;
            auto [there, fresh] = middles.emplace(std::minmax(a, b), uint32_t(s.points.size()));
            if (fresh) s.points.push_back((s.points[a] + s.points[b]) * 0.5f);
            return there->second;
        };
        std::vector<Solid::Face> faces;
        for (const Solid::Face& f : s.faces) {
            uint32_t p[3]{f.a, f.b, f.c}, m[3]{middle(f.a, f.b), middle(f.b, f.c), middle(f.c, f.a)};
            int cuts = (m[0] != ~0u) + (m[1] != ~0u) + (m[2] != ~0u);
            // Halves may still be too long, and so may the new inner edges, so passes go on until
            // nothing is cut. An edge of 100 with a limit of 30 goes to 50, then 25. `longest`
            // must be above 0.
            again |= cuts > 0;
            auto put = [&](uint32_t a, uint32_t b, uint32_t c) { faces.push_back({a, b, c, f.finish}); };
            if (cuts == 0) {
                put(p[0], p[1], p[2]);
            } else if (cuts == 3) {
                put(p[0], m[0], m[2]), put(m[0], p[1], m[1]), put(m[2], m[1], p[2]), put(m[0], m[1], m[2]);
            } else {
                int k = 0;  // turned so that the first edge is cut and, with two cuts, the last one isn't
                while (m[k] == ~0u || (cuts == 2 && m[(k + 2) % 3] != ~0u)) ++k;
                uint32_t a = p[k], b = p[(k + 1) % 3], c = p[(k + 2) % 3], ab = m[k], bc = m[(k + 1) % 3];
                if (cuts == 1) {
                    put(a, ab, c), put(ab, b, c);
                } else {
                    // The corner at b comes off, and the four-sided rest is split from a to bc.
                    put(ab, b, bc), put(a, ab, bc), put(a, bc, c);
                }
            }
        }
        s.faces = std::move(faces);
    }
    return s;
}

}  // namespace standin
