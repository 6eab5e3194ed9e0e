/*
 * Builds fields for tubes of elliptical section that follow a curve, a few helper shapes, and a
 * strap made as a mesh. limb() resamples its rings into short straight pieces, and the field it
 * returns picks the piece whose middle line is nearest to a point, then has to_piece() measure
 * against that piece alone. strap_round() works the other way: it probes a finished field for its
 * surface and lays a bevelled profile on it, ring by ring.
 */
#include "standin/soldier_limb.h"

#include "engine/base/exact.h"

namespace standin {
namespace {

struct Piece {
    Vec3 a, along, x, y;
    float length;
    Vec3 size_a, size_b;  // both radii and the power
    float most;           // the largest radius
    bool first, last;
};

// Only the nearest stretch of the middle line counts, so that the surface has no seams where stretches meet.
float to_piece(const Piece& q, Vec3 p) {
    Vec3 d = p - q.a;
    float way = glm::dot(d, q.along), t = clamp01(way / q.length);
    Vec3 size = lerp(q.size_a, q.size_b, t);
    d -= q.along * (t * q.length);
    // Only a free end of the limb gets a rounded cap. At an inner joint the part beyond the end
    // stays in y, and the neighbouring piece takes over there.
    float over = (q.first && way < 0) || (q.last && way > q.length) ? glm::dot(d, q.along) : 0;
    float x = glm::dot(d, q.x), y = std::sqrt(std::max(0.0f, glm::dot(d, d) - x * x - over * over));
    float cap = std::min(size.x, size.y);
    Vec3 e{x, y, over}, r{size.x, size.y, cap}, n = e / r, n2 = n * n;
    float two = std::sqrt(n2.x + n2.y + n2.z), k = two;
    // The power blends the norm: 2 or less gives a plain ellipse, 4 the boxier fourth-power norm,
    // and 3 lies half-way between them.
    if (size.z > 2) k = lerp(two, std::sqrt(std::sqrt(glm::dot(n2, n2))), clamp01((size.z - 2) / 2));
    float slope = glm::length(n / r);
    // k is 1 on the surface, and dividing by the slope turns the ratio into a length. With both
    // radii 0.03 and a point 0.05 from the axis, two is 1.667 and slope 55.6, which gives 0.02 as
    // it should. On the axis the slope vanishes, so the smaller radius stands in.
    return slope > 1e-9f ? two * (k - 1) / slope : -cap;
}

}  // namespace

Field limb(const std::vector<Ring>& rings, Vec3 side) {
    std::vector<Vec3> centres, radii;
    for (const Ring& r : rings) centres.push_back(r.centre), radii.push_back({r.radii, r.power});
    // Both curves need the same number of steps, because sizes[i] is read as the section at
    // path[i].
    std::vector<Vec3> path = curve(centres, 6), sizes = curve(radii, 6);
    std::vector<Piece> pieces;
    Aabb box;
    for (size_t i = 0; i + 1 < path.size(); ++i) {
        Piece q;
        q.a = path[i];
        q.length = glm::distance(path[i], path[i + 1]);
        // Coinciding points would divide by zero below. At least one piece has to remain, since
        // the field reads one without asking.
        if (q.length < 1e-7f) continue;
        q.along = (path[i + 1] - path[i]) / q.length;
        // Takes out the part of side that runs along the piece. A side parallel to the path would
        // leave nothing to normalise.
        q.x = normalise(side - q.along * glm::dot(side, q.along));
        q.y = glm::cross(q.along, q.x);
        q.size_a = sizes[i], q.size_b = sizes[i + 1];
        q.most = std::max(std::max(q.size_a.x, q.size_a.y), std::max(q.size_b.x, q.size_b.y));
        q.first = i == 0, q.last = i + 2 == path.size();
        pieces.push_back(q);
        for (size_t k : {i, i + 1}) box.add({path[k] - q.most, path[k] + q.most});
    }
    return Field(
        [pieces](Vec3 p) {
            size_t first = 0;
            float near = kInfinity;
            for (size_t i = 0; i < pieces.size(); ++i) {
                const Piece& q = pieces[i];
                Vec3 d = p - q.a;
                // Compares squared distances to the middle line, regardless of the radii. On a tie
                // the earlier piece stays.
                d -= q.along * std::clamp(glm::dot(d, q.along), 0.0f, q.length);
                if (float far = glm::dot(d, d); far < near) near = far, first = i;
            }
            return to_piece(pieces[first], p);
        },
        box);
}

Field half_space(Vec3 at, Vec3 out, const Aabb& box) {
    Vec3 n = normalise(out);
    // Negative behind the plane and positive on the side of out. The box is handed on as the
    // bounds and does not enter the distance.
    return Field([=](Vec3 p) { return glm::dot(p - at, n); }, box);
}

Field slab(float from, float to, float round) {
    return box_field({0, (from + to) / 2, 0}, {2, to - from, 2}, round);
}

Field tipped(const Field& field, Vec3 about, Vec3 axis, float degrees) {
    Mat3 turn = about_axis(axis, radians(degrees));
    // The shift keeps about in its place: turn * about + about - turn * about is about again.
    return placed(field, {turn, about - turn * about});
}

Solid strap_round(const Field& body, float from, float to, float thickness, int sides) {
    Vec3 middle = body.box().center();
    float bevel = thickness * 0.5f;
    // Heights and how far each line of the profile stands out, from the lower edge over the outside to the
    // upper one.
    std::vector<Vec2> profile{{from, -0.001f}, {from, thickness - bevel}};
    // A strap 0.03 high gets 7 steps, hence 8 lines of full thickness between the two at either
    // edge.
    int steps = std::max(1, static_cast<int>((to - from) / 0.004f));  // so that it bends with what lies below
    for (int i = 0; i <= steps; ++i)
        profile.push_back({lerp(from + bevel, to - bevel, float(i) / float(steps)), thickness});
    profile.push_back({to, thickness - bevel}), profile.push_back({to, -0.001f});
    std::vector<std::vector<Vec3>> lines;
    for (Vec2 line : profile) {
        std::vector<Vec3> points;
        for (int i = 0; i < sides; ++i) {
            double turn = i * 2 * 3.14159265358979 / sides;
            Vec3 out{static_cast<float>(exact::cos(turn)), 0, static_cast<float>(exact::sin(turn))},
                at{middle.x, line.x, middle.z};
            // Bisection along the ray: low stays inside the body, high outside. The axis through
            // the middle of the box must lie inside the body, and the ray should cross its surface
            // once. With a box diagonal of 2, 22 halvings leave an error of about 0.0000005.
            float low = 0, high = glm::length(body.box().size());
            for (int k = 0; k < 22; ++k) {  // where the surface is
                float half = (low + high) / 2;
                (body(at + out * half) < 0 ? low : high) = half;
            }
            points.push_back(at + out * (low + line.y));
        }
        lines.push_back(std::move(points));
    }
    Solid s;
    for (const auto& line : lines) s.points.insert(s.points.end(), line.begin(), line.end());
    uint32_t n = static_cast<uint32_t>(sides);
    for (uint32_t k = 0; k + 1 < lines.size(); ++k)
        for (uint32_t i = 0; i < n; ++i) {
            // The remainder closes each ring: with 44 sides, point 43 joins point 0. The first and
            // last lines are not joined to each other; they sit 0.001 below the surface, where the
            // body hides the open inner side.
            uint32_t a = k * n + i, b = k * n + (i + 1) % n;
            s.faces.push_back({a, a + n, b}), s.faces.push_back({b, a + n, b + n});
        }
    return s;
}

}  // namespace standin
