/*
 * Collects geometry by piece and material and hands it over as a Model, and cuts up the ground
 * plans it is built on. The plans are convex, counter-clockwise patches: street() and the
 * rectangles make them, without() takes holes out of them, stitch() fits their edges together and
 * slab() gives them height. Shapes are written through `place` into the surface that of() finds
 * for the current `piece` and look, so both have to be set before drawing. model() comes last and
 * empties the collection.
 */
#include "standin/london/kit/town.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/base/exact.h"
#include "standin/kit/dress.h"
#include "standin/kit/sides.h"

namespace standin {
namespace {

float cross(Vec2 a, Vec2 b) { return a.x * b.y - a.y * b.x; }

// The part of a convex shape on the left of the line from a to b.
Patch left_of(const Patch& patch, Vec2 a, Vec2 b) {
    // Walks round the edges, keeping corners on the left and adding a point where an edge crosses
    // the line. Corners on the line are kept and are no crossing, so they do not come twice. With
    // distances in the ratio 1 to -3 the new point lies a quarter of the way along.
    Patch kept;
    for (size_t i = 0; i < patch.size(); ++i) {
        const Vec2 p = patch[i], q = patch[(i + 1) % patch.size()];
        const float at_p = cross(b - a, p - a), at_q = cross(b - a, q - a);
        if (at_p >= 0) kept.push_back(p);
        if ((at_p > 0 && at_q < 0) || (at_p < 0 && at_q > 0))
            kept.push_back(lerp(p, q, at_p / (at_p - at_q)));
    }
    return kept;
}

// Signed: clockwise shapes come out negative, and without() would take them for nothing. Fewer
// than three corners give 0.
float area(const Patch& patch) {
    float sum = 0;
    for (size_t i = 2; i < patch.size(); ++i) sum += cross(patch[i - 1] - patch[0], patch[i] - patch[0]) / 2;
    return sum;
}

}  // namespace

Patch rectangle(Vec2 low, Vec2 high) { return {low, {high.x, low.y}, high, {low.x, high.y}}; }

// `along` is a unit vector and `half` holds half the length and half the width.
Patch turned_rectangle(Vec2 middle, Vec2 along, Vec2 half) {
    const Vec2 u = along * half.x, v = Vec2(-along.y, along.x) * half.y;
    return {middle - u - v, middle + u - v, middle + u + v, middle - u + v};
}

std::vector<Patch> without(const std::vector<Patch>& from, const Patch& hole) {
    constexpr float kLeast = 0.0005f;  // [m²]
    std::vector<Patch> rest;
    for (const Patch& patch : from) {
        Patch inner = patch;
        std::vector<Patch> outer;
        // Each edge of the hole slices off what lies beyond it, and the rest goes on to the next
        // edge, so the pieces are convex and do not overlap. A hole from 1 to 3 in a square of 4
        // by 4 leaves pieces of 4, 3, 3 and 2 m², 12 in all. What remains in `inner` is the
        // overlap.
        for (size_t i = 0; i < hole.size() && inner.size() > 2; ++i) {
            const Vec2 a = hole[i], b = hole[(i + 1) % hole.size()];
            Patch beyond = left_of(inner, b, a);
            if (area(beyond) > kLeast) outer.push_back(std::move(beyond));
            inner = left_of(inner, a, b);
        }
        // A hole that merely touches leaves the patch whole instead of in needless slices.
        if (area(inner) > kLeast)
            rest.insert(rest.end(), outer.begin(), outer.end());
        else
            rest.push_back(patch);
    }
    return rest;
}

std::vector<Patch> street(const std::vector<Vec2>& line, float wide) {
    std::vector<std::array<Vec2, 2>> rims;
    for (size_t i = 0; i < line.size(); ++i) {
        // The first point has no way in and takes that of the first stretch, so the line needs two
        // points at least, and no two in a row alike.
        const Vec2 in = glm::normalize(line[std::max(i, size_t(1))] - line[std::max(i, size_t(1)) - 1]),
                   out = i + 1 < line.size() ? glm::normalize(line[i + 1] - line[i]) : in;
        const Vec2 way = glm::normalize(in + out), side(-way.y, way.x);
        // The rim lies on the bisector, further out the sharper the bend: at a right angle a
        // street of 6 m reaches 4.24 m instead of 3. The limit of 0.5 stops it at the full width,
        // for bends of 120 degrees and more.
        const Vec2 reach = side * (wide / 2 / std::max(glm::dot(way, in), 0.5f));
        rims.push_back({line[i] - reach, line[i] + reach});
    }
    std::vector<Patch> pieces;
    // Neighbouring pieces share a rim, so no gap opens at the bends.
    for (size_t i = 1; i < rims.size(); ++i)
        pieces.push_back({rims[i - 1][0], rims[i][0], rims[i][1], rims[i - 1][1]});
    return pieces;
}

// For convex, counter-clockwise patches. A point on the edge counts as inside, and an empty patch
// holds everything.
bool holds(const Patch& patch, Vec2 p) {
    for (size_t i = 0; i < patch.size(); ++i)
        if (cross(patch[(i + 1) % patch.size()] - patch[i], p - patch[i]) < 0) return false;
    return true;
}

// Gives each edge the corners of other patches that lie on it, so that neighbours meet point to
// point and no cracks show. An edge from 0 to 4 beside corners at 1 and 3 becomes three edges.
// Every edge is tried against every corner, so the time grows with the square of their number.
void stitch(std::vector<Patch>& patches) {
    constexpr float kNear = 0.002f;  // [m]
    Patch corners;
    for (const Patch& it : patches) corners.insert(corners.end(), it.begin(), it.end());
    for (Patch& it : patches) {
        Patch whole;
        for (size_t i = 0; i < it.size(); ++i) {
            const Vec2 a = it[i], way = it[(i + 1) % it.size()] - a;
            const float length = glm::length(way);
            std::vector<float> on;
            for (Vec2 p : corners) {
                const float along = glm::dot(p - a, way) / length;
                if (along > kNear && along < length - kNear && std::abs(cross(way, p - a)) < kNear * length)
                    on.push_back(along);
            }
            std::ranges::sort(on);
            whole.push_back(a);
            for (size_t k = 0; k < on.size(); ++k)
                if (k == 0 || on[k] - on[k - 1] > kNear) whole.push_back(a + way * (on[k] / length));
        }
        it = std::move(whole);
    }
}

// --- shapes ------------------------------------------------------------------------------------------------

MaterialPtr Town::look(const std::string& name, Vec3 color, float roughness, float metallic, float alpha) {
    // One material for each name and colour to three decimals; the first call settles the
    // roughness, metallic and alpha. Handing out the same pointer matters, as of() sorts by it.
    MaterialPtr& it = looks_[fmt::format("{} {:.3f} {:.3f} {:.3f}", name, color.x, color.y, color.z)];
    if (!it) it = plain_material(name, color, roughness, metallic, alpha);
    return it;
}

Surface& Town::of(const MaterialPtr& look) {
    // The size before the push is the place of the new part, so parts stay in the order of their
    // first use.
    const auto [at, added] = numbers_.try_emplace({piece, look}, parts_.size());
    if (added) parts_.push_back({piece, {}}), parts_.back().second.material = look;
    return parts_[at->second].second;
}

void Town::polygon(std::vector<Vec3> corners, Vec3 out, const MaterialPtr& look) {
    // Corners may come either way round, but must be convex, with the first three not in line, or
    // this test cannot tell. They end up counter-clockwise seen from `out`, and the triangles
    // below turn that to the engine's order.
    if (glm::dot(glm::cross(corners[1] - corners[0], corners[2] - corners[0]), out) < 0)
        std::ranges::reverse(corners);
    Surface& s = of(look);
    const auto first = uint32_t(s.positions.size());
    for (Vec3 p : corners) {
        s.positions.push_back(place(p));
        s.normals.push_back(place.basis * normalise(out));
    }
    for (uint32_t i = 2; i < corners.size(); ++i) s.add_triangle(first, first + i, first + i - 1);
}

void Town::box(Vec3 low, Vec3 high, const MaterialPtr& look, int without) {
    box_sides(low, high, without,
              [&](Vec3 corner, Vec3 u, Vec3 v, Vec3 out) { quad(corner, u, v, out, look); });
}

void Town::beam(Vec3 from, Vec3 to, Vec2 size, const MaterialPtr& look) {
    beam_sides(from, to, size, [&](Vec3 corner, Vec3 u, Vec3 v, Vec3 out) { quad(corner, u, v, out, look); });
}

void Town::drum(Vec3 foot, float radius, float height, const MaterialPtr& look, int sides, float top) {
    const float upper = top < 0 ? radius : top;
    Surface& s = of(look);
    std::vector<Vec3> lid;
    auto round = [&](int i) {
        const double turn = 2 * double{kPi} * i / sides;
        return Vec3(float(exact::cos(turn)), 0, float(exact::sin(turn)));
    };
    for (int i = 0; i < sides; ++i) {
        const auto first = uint32_t(s.positions.size());
        for (int k : {i, i + 1}) {
            // Square to the side even when it tapers: a pot from 0.15 to 0.11 over 0.55 m has
            // normals that rise 0.04 for 0.55 outwards. Neighbouring sides agree on them at their
            // common edge, so the drum looks round.
            const Vec3 way = round(k), out = normalise(way * height + Vec3(0, radius - upper, 0));
            for (const Vec3 p : {way * radius, way * upper + Vec3(0, height, 0)})
                s.positions.push_back(place(foot + p)), s.normals.push_back(place.basis * out);
        }
        s.add_triangle(first, first + 2, first + 1), s.add_triangle(first + 1, first + 2, first + 3);
        lid.push_back(foot + round(i) * upper + Vec3(0, height, 0));
    }
    // A drum that ends in a point needs no lid. The underside is never drawn.
    if (upper > 0.01f) polygon(std::move(lid), kUp, look);
}

void Town::slab(const Patch& patch, float low, float high, const MaterialPtr& look) {
    Vec2 middle(0);
    for (Vec2 p : patch) middle += p / float(patch.size());
    for (size_t i = 0; i < patch.size(); ++i) {
        const Vec2 p = patch[i], q = patch[(i + 1) % patch.size()], way = q - p;
        // The normal points to the right of the edge, which is outwards only on a
        // counter-clockwise patch.
        quad({p.x, low, p.y}, {way.x, 0, way.y}, {0, high - low, 0}, {way.y, 0, -way.x}, look);
        // A fan round the middle, because stitch() leaves corners in line with their neighbours,
        // and three of those make no triangle.
        polygon({{middle.x, high, middle.y}, {p.x, high, p.y}, {q.x, high, q.y}}, kUp, look);
    }
}

void Town::add(const Solid& solid, const MaterialPtr& look, float crease) {
    const Surface drawn = plain_surface(solid, look, 1, crease);
    Surface& s = of(look);
    const auto first = uint32_t(s.positions.size());
    for (size_t i = 0; i < drawn.positions.size(); ++i) {
        s.positions.push_back(place(drawn.positions[i]));
        s.normals.push_back(place.basis * drawn.normals[i]);
    }
    // Indices count from the solid's own first point: behind 100 points already in the part, 5
    // becomes 105.
    for (uint32_t i : drawn.indices) s.indices.push_back(first + i);
}

Model Town::model(std::string name) {
    Model out;
    out.name = std::move(name);
    for (auto& [piece_of, surface] : parts_) {
        surface.uv.assign(surface.positions.size(), Vec2(0));
        ModelNode& node = out.nodes.emplace_back();
        node.name = piece_of + "_" + surface.material->name;
        node.mesh = make_mesh(std::move(surface), node.name);
    }
    // The surfaces have been moved out, and numbers_ would point at places that are gone. looks_
    // stays, so materials are shared with the next model.
    parts_.clear(), numbers_.clear();
    return out;
}

}  // namespace standin
