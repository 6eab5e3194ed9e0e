/*
 * Makes and reshapes closed 2D outlines, held as lists of points whose last joins the first, and
 * draws smooth 3D curves through given points. Corners with a rounding become points in outline(),
 * which rounded_rect() also goes through, while circle() places its points directly. The results
 * can then be inset, moved or turned. Insetting takes the left of each side as the inside, so an
 * outline must run counterclockwise for a positive distance to shrink it.
 */
#include <array>

#include "engine/base/exact.h"
#include "standin/kit/solid.h"

namespace standin {
namespace {

Vec2 at_angle(double degrees) {
    double a = degrees * (3.14159265358979323846 / 180);
    return {static_cast<float>(exact::cos(a)), static_cast<float>(exact::sin(a))};
}

float cross(Vec2 a, Vec2 b) { return a.x * b.y - a.y * b.x; }

}  // namespace

// The sign of round picks the corner: 0 keeps it sharp, a negative value cuts it straight, a
// positive one rounds it. The list is treated as closed, so the first and last corners are
// neighbours.
Outline outline(const std::vector<Corner>& corners, float step_degrees) {
    Outline out;
    size_t n = corners.size();
    for (size_t i = 0; i < n; ++i) {
        const Corner& c = corners[i];
        Vec2 p{c.x, c.y};
        if (c.round == 0) {
            out.push_back(p);
            continue;
        }
        const Corner& before = corners[(i + n - 1) % n];
        const Corner& after = corners[(i + 1) % n];
        Vec2 in = normalise(p - Vec2(before.x, before.y)), on = normalise(Vec2(after.x, after.y) - p);
        if (c.round < 0) {
            // round is negative here, so -2 puts one point 2 before the corner and the next 2
            // after it.
            out.push_back(p + in * c.round);
            out.push_back(p - on * c.round);
            continue;
        }
        // The arc touches both sides at `reach` from the corner: round * tan(turn / 2).
        float turn = std::clamp(glm::dot(in, on), -0.9999f, 0.9999f);
        // Half-angle formula, from the cosine alone: a right angle has turn 0 and half_tan 1, so
        // reach equals round. The clamp above keeps the divisor off 0 when a side doubles back.
        float half_tan = std::sqrt((1 - turn) / (1 + turn));
        // Just under half of the shorter side, so that arcs at both of its ends cannot overlap.
        float room = 0.499f * std::min(glm::length(Vec2(before.x, before.y) - p),
                                       glm::length(Vec2(after.x, after.y) - p));
        // With two sharp neighbours nothing else needs the sides, and the arc may use nearly their
        // whole length.
        float reach = std::min(c.round * half_tan, before.round == 0 && after.round == 0 ? room * 2 : room);
        // A shortened reach shrinks the radius too, which keeps the arc touching both sides.
        float radius = half_tan > 1e-5f ? reach / half_tan : c.round;
        double angle = exact::acos(turn) * 180 / 3.14159265358979323846;
        int steps = std::max(1, round_i(angle / step_degrees));
        // Positive for a left turn; inward then points from the side to the centre of the arc.
        float side = cross(in, on) >= 0 ? 1.0f : -1.0f;
        Vec2 start = p - in * reach, inward = Vec2(-in.y, in.x) * side;
        // Both ends are included: 90 degrees at a step of 15 gives 6 steps and 7 points.
        for (int k = 0; k <= steps; ++k) {
            Vec2 cs = at_angle(angle * k / steps);
            out.push_back(start + inward * (radius * (1 - cs.x)) + in * (radius * cs.y));
        }
    }
    return out;
}

// Runs counterclockwise from the +x side and does not repeat the first point.
Outline circle(Vec2 centre, float radius, int sides) {
    Outline out;
    for (int i = 0; i < sides; ++i) out.push_back(centre + at_angle(360.0 * i / sides) * radius);
    return out;
}

Outline rounded_rect(Vec2 centre, Vec2 size, float radius, float step_degrees) {
    Vec2 h = size * 0.5f;
    return outline({{centre.x - h.x, centre.y - h.y, radius},
                    {centre.x + h.x, centre.y - h.y, radius},
                    {centre.x + h.x, centre.y + h.y, radius},
                    {centre.x - h.x, centre.y + h.y, radius}},
                   step_degrees);
}

// The result has as many points as the input, in the same order, so the two can be paired by
// index.
Outline inset(const Outline& from, float by) {
    size_t n = from.size();
    std::vector<Vec2> way(n);
    std::vector<char> live(n);
    for (size_t i = 0; i < n; ++i) {
        way[i] = normalise(from[(i + 1) % n] - from[i]);
        // A side of no length has no direction to move in and is left out from the start.
        live[i] = way[i] != Vec2(0);
    }
    // Each side moves inward; sides that shrink to nothing drop out and their corners become one.
    Outline out(n);
    // Each pass can drop one side, so n passes are enough.
    for (size_t pass = 0; pass < n; ++pass) {
        for (size_t i = 0; i < n; ++i) {
            size_t before = (i + n - 1) % n, after = i;
            // The count in k ends the search even when no side is live.
            for (size_t k = 0; k < n && !live[before]; ++k) before = (before + n - 1) % n;
            for (size_t k = 0; k < n && !live[after]; ++k) after = (after + 1) % n;
            Vec2 d = way[before], e = way[after];
            Vec2 p = from[before] + Vec2(-d.y, d.x) * by, q = from[after] + Vec2(-e.y, e.x) * by;
            float turn = cross(d, e);
            // Nearly parallel sides have no reliable crossing, so the corner is carried along with
            // each of them and the two results are averaged.
            if (std::abs(turn) < 1e-3f)
                out[i] = (p + d * glm::dot(from[i] - from[before], d) + q +
                          e * glm::dot(from[i] - from[after], e)) *
                         0.5f;
            else
                out[i] = p + d * (cross(q - p, e) / turn);
        }
        size_t worst = n;
        float least = 0;
        for (size_t i = 0; i < n; ++i) {
            // Measured along the old direction, so a side that has flipped comes out negative: one
            // of length 3 between right angles, inset by 2, gives -1. Only the worst is dropped in
            // a pass, as its neighbours may recover once it is gone.
            float length = glm::dot(out[(i + 1) % n] - out[i], way[i]);
            if (live[i] && length < least) least = length, worst = i;
        }
        if (worst == n) break;
        live[worst] = 0;
    }
    return out;
}

Outline moved(Outline outline, Vec2 by) {
    for (Vec2& p : outline) p += by;
    return outline;
}

// Positive degrees turn counterclockwise, and the outline keeps its sense of rotation.
Outline turned(Outline outline, float degrees, Vec2 about) {
    Vec2 cs = at_angle(degrees);
    for (Vec2& p : outline) {
        Vec2 d = p - about;
        p = about + Vec2(d.x * cs.x - d.y * cs.y, d.x * cs.y + d.y * cs.x);
    }
    return outline;
}

// A Catmull-Rom spline, which passes through each given point. An open curve of n points yields (n
// - 1) * steps_between + 1 points, a closed one n * steps_between without repeating its start.
std::vector<Vec3> curve(const std::vector<Vec3>& through, int steps_between, bool closed) {
    std::vector<Vec3> out;
    int n = static_cast<int>(through.size());
    auto at = [&](int i) {
        return through[static_cast<size_t>(closed ? pos_mod(i, n) : std::clamp(i, 0, n - 1))];
    };
    for (int i = 0; i < (closed ? n : n - 1); ++i) {
        std::array<Vec3, 4> p{at(i - 1), at(i), at(i + 1), at(i + 2)};
        // An open end has no neighbour beyond it, so one is mirrored across the end point; two
        // points alone then give a straight line.
        if (!closed && i == 0) p[0] = p[1] * 2.0f - p[2];
        if (!closed && i == n - 2) p[3] = p[2] * 2.0f - p[1];
        // t stops short of 1 because the next span begins there; an open curve gets its last point
        // after the loop.
        for (int k = 0; k < steps_between; ++k) {
            float t = static_cast<float>(k) / static_cast<float>(steps_between), t2 = t * t, t3 = t2 * t;
            out.push_back((p[1] * 2.0f + (p[2] - p[0]) * t +
                           (p[0] * 2.0f - p[1] * 5.0f + p[2] * 4.0f - p[3]) * t2 +
                           (p[1] * 3.0f - p[0] - p[2] * 3.0f + p[3]) * t3) *
                          0.5f);
        }
    }
    if (!closed && n > 0) out.push_back(through.back());
    return out;
}

}  // namespace standin
