/*
 * Measures how far a capsule is from convex pieces, and moves it along a path until a piece comes
 * within a given gap. NearbyPieces::add turns shapes into pieces, and cast picks those whose
 * bounds meet the sweep and calls nearest repeatedly, which hands over to the routine for the
 * piece's kind. Those routines work on the core, the segment between the probe's ends, and take
 * the radius off last. A core clear of the piece is measured by its nearest points, one that cuts
 * in by a plane to leave through. Hull pieces index into the shared points, so the two vectors
 * must change together.
 */
#include "engine/physics/nearest.h"

#include <array>

namespace engine {

namespace {

struct Pair {
    Vec3 on_probe, on_piece;
    float squared = kInfinity;
    void take(Vec3 p, Vec3 q) {
        Vec3 d = p - q;
        float s = glm::dot(d, d);
        // Strictly less, so on a tie the pair found first stays.
        if (s < squared) *this = {p, q, s};
    }
};

// Nearest points of the segments p0-p1 and q0-q1.
void take_segments(Pair& best, Vec3 p0, Vec3 p1, Vec3 q0, Vec3 q1) {
    Vec3 p = p1 - p0, q = q1 - q0, r = p0 - q0;
    float pp = glm::dot(p, p), qq = glm::dot(q, q), qr = glm::dot(q, r);
    float s = 0, t = 0;
    // Squared lengths: a segment shorter than about 1e-6 counts as a point, which keeps the
    // divisions below away from zero.
    if (pp <= 1e-12f) {
        t = qq > 1e-12f ? clamp01(qr / qq) : 0;
    } else {
        float pr = glm::dot(p, r);
        if (qq <= 1e-12f) {
            s = clamp01(-pr / pp);
        } else {
            float pq = glm::dot(p, q), det = pp * qq - pq * pq;
            // Nearly parallel segments make det vanish. Starting from s = 0 then serves, because t
            // is worked out from s right after.
            s = det > 1e-7f * pp * qq ? clamp01((pq * qr - pr * qq) / det) : 0;
            t = (pq * s + qr) / qq;
            // Once t is clamped, the s found before no longer belongs to it, so s is solved again
            // for that end of q.
            if (t < 0)
                t = 0, s = clamp01(-pr / pp);
            else if (t > 1)
                t = 1, s = clamp01((pq - pr) / pp);
        }
    }
    best.take(p0 + p * s, q0 + q * t);
}

// How far a capsule's core reaches behind a plane, and what that says as an overlap.
Nearest pushed_out(const Probe& probe, Vec3 normal, float core_distance) {
    Vec3 deepest = glm::dot(normal, probe.a) < glm::dot(normal, probe.b) ? probe.a : probe.b;
    return {core_distance - probe.radius, normal, deepest - normal * core_distance};
}

Nearest between(const Pair& pair, float radii, float piece_radius, Vec3 else_normal) {
    float length = std::sqrt(pair.squared);
    // Points that all but coincide give no direction, so the caller supplies one instead of a
    // division by almost zero.
    Vec3 normal = length > 1e-6f ? (pair.on_probe - pair.on_piece) / length : else_normal;
    return {length - radii, normal, pair.on_piece + normal * piece_radius};
}

Nearest to_box(const Probe& probe, const Piece& box) {
    // v * M turns into the box.
    Vec3 from = (probe.a - box.a) * box.axes, way = (probe.b - probe.a) * box.axes;
    // Half the slope of the squared distance along the core. It never falls, and is straight between the
    // places where the core passes a side of the box, so its zero is the nearest point.
    auto slope = [&](float t) {
        Vec3 p = from + way * t;
        return glm::dot(p - glm::clamp(p, -box.half, box.half), way);
    };
    float t = 0, low = 0, high = 1, at_low = slope(0);
    // A slope of zero or more at the start means the distance only grows from there, so t stays 0.
    // A sphere, whose way is zero, ends up here too.
    if (at_low < 0) {
        float at_high = slope(1);
        if (at_high <= 0) {
            t = 1;
        } else {
            for (int i = 0; i < 3; ++i) {
                if (way[i] == 0) continue;
                for (float side : {-box.half[i], box.half[i]}) {
                    float bend = (side - from[i]) / way[i];
                    // Each bend still inside the bracket replaces one end of it, keeping the slope
                    // negative at low and not negative at high. After all sides are tried no bend
                    // is left between them.
                    if (bend <= low || bend >= high) continue;
                    float there = slope(bend);
                    if (there < 0)
                        low = bend, at_low = there;
                    else
                        high = bend, at_high = there;
                }
            }
            // The slope is straight here, so this is exact: with -3 at low and 1 at high, the zero
            // lies three quarters of the way across.
            t = low + (high - low) * (-at_low / (at_high - at_low));
        }
    }
    Vec3 p = from + way * t, on_box = glm::clamp(p, -box.half, box.half), apart = p - on_box;
    float squared = glm::dot(apart, apart);
    if (squared > 1e-12f) {
        float length = std::sqrt(squared);
        return {length - probe.radius, box.axes * (apart / length), box.a + box.axes * on_box};
    }
    // The core itself is inside: out by the nearest side.
    Vec3 to = from + way, least = glm::min(from, to), most = glm::max(from, to);
    float deepest = -kInfinity;
    Vec3 normal(0);
    for (int i = 0; i < 3; ++i) {
        Vec3 axis(0);
        axis[i] = 1;
        // Leaving by a side means carrying the furthest end past it. With half 1 and a core from
        // 0.5 to 0.8 on this axis, the positive side gives -0.5 and the negative -1.8, so the
        // larger value, the shorter way out, wins.
        if (least[i] - box.half[i] > deepest) deepest = least[i] - box.half[i], normal = axis;
        if (-most[i] - box.half[i] > deepest) deepest = -most[i] - box.half[i], normal = -axis;
    }
    return pushed_out(probe, box.axes * normal, std::min(deepest, 0.0f));
}

// True when the core passes through the face; its points are not taken then.
bool take_triangle(Pair& best, const Probe& probe, Vec3 a, Vec3 b, Vec3 c) {
    // n is left unnormalised, so side_a and side_b are distances times its length. Dividing by nn
    // below makes up for both factors when an end is projected onto the face.
    Vec3 ab = b - a, bc = c - b, ca = a - c, n = glm::cross(ab, -ca);
    float side_a = glm::dot(n, probe.a - a), side_b = glm::dot(n, probe.b - a);
    auto over_face = [&](Vec3 p) {
        return glm::dot(glm::cross(n, ab), p - a) >= 0 && glm::dot(glm::cross(n, bc), p - b) >= 0 &&
               glm::dot(glm::cross(n, ca), p - c) >= 0;
    };
    float nn = glm::dot(n, n);
    if (nn > 0) {
        // With the ends on different sides the difference of the two values can't be zero, so the
        // division is fine.
        if ((side_a < 0) != (side_b < 0)) {
            Vec3 through = probe.a + (probe.b - probe.a) * (side_a / (side_a - side_b));
            if (over_face(through)) return true;
        }
        if (over_face(probe.a)) best.take(probe.a, probe.a - n * (side_a / nn));
        if (over_face(probe.b)) best.take(probe.b, probe.b - n * (side_b / nn));
    }
    // Unless the core crosses the face, the nearest pair has either an end of the core over the
    // face or a point on an edge, so the edges complete the search. A triangle without area has
    // only these.
    take_segments(best, probe.a, probe.b, a, b);
    take_segments(best, probe.a, probe.b, b, c);
    take_segments(best, probe.a, probe.b, c, a);
    return false;
}

Nearest to_triangle(const Probe& probe, const Piece& t) {
    Pair best;
    Vec3 normal = normalise(glm::cross(t.b - t.a, t.c - t.a));
    if (!take_triangle(best, probe, t.a, t.b, t.c))
        return between(best, probe.radius, 0, glm::dot(normal, probe.b - t.a) < 0 ? -normal : normal);
    // Out by the side on which most of the core is: meshes have no inside.
    float side_a = glm::dot(normal, probe.a - t.a), side_b = glm::dot(normal, probe.b - t.a);
    // With sides 0.3 and -0.1 the normal stays and the core has 0.1 to go; with -0.3 and 0.1 it
    // flips, and the answer is the same depth the other way.
    if (side_a + side_b < 0) normal = -normal, side_a = -side_a, side_b = -side_b;
    return pushed_out(probe, normal, std::min(side_a, side_b));
}

// The triangles must wind so that their normals point out of the hull, since a positive side is
// taken as outside. Their indices count from the hull's own first point.
Nearest to_hull(const Probe& probe, const Piece& hull, const Vec3* points) {
    const Solid& solid = *hull.solid;
    Pair best;
    float shallowest = -kInfinity;
    Vec3 out(0);
    bool inside = true;
    for (const Solid::Triangle& t : solid.triangles) {
        Vec3 a = points[t.a], b = points[t.b], c = points[t.c];
        Vec3 n = glm::cross(b - a, c - a);
        float side_a = glm::dot(n, probe.a - a), side_b = glm::dot(n, probe.b - a);
        float length = std::sqrt(glm::dot(n, n));
        // Comparing against shallowest times length puts off the division until a face wins, and
        // faces without area are passed over.
        if (length > 0 && std::min(side_a, side_b) > shallowest * length)
            shallowest = std::min(side_a, side_b) / length, out = n / length;
        if (side_a <= 0 && side_b <= 0) continue;  // the nearest point is on a face that looks at the probe
        inside = false;
        if (take_triangle(best, probe, a, b, c)) {
            // A zero distance sends a crossing core past the return below, to the search for the
            // shallowest face.
            best.squared = 0;
            break;
        }
    }
    if (!inside && best.squared > 1e-12f) return between(best, probe.radius, 0, out);
    for (const Solid::Triangle& t : solid.triangles) {  // a break above has left some out
        Vec3 a = points[t.a], n = normalise(glm::cross(points[t.b] - a, points[t.c] - a));
        float least = std::min(glm::dot(n, probe.a - a), glm::dot(n, probe.b - a));
        // The largest of these values belongs to the face that needs the least movement to get the
        // whole core in front of it.
        if (least > shallowest) shallowest = least, out = n;
    }
    return pushed_out(probe, out, std::min(shallowest, 0.0f));
}

Nearest to_round(const Probe& probe, const Piece& round) {
    Pair best;
    take_segments(best, probe.a, probe.b, round.a, round.b);
    // Cores that meet have no direction between them, so a fixed axis stands in. Radii of 0.3 and
    // 0.5 with cores 1 apart leave a distance of 0.2.
    return between(best, probe.radius + round.radius, round.radius, {1, 0, 0});
}

}  // namespace

void NearbyPieces::add(const Shape& shape, const Solid* solid, const Transform& at, const Aabb& region,
                       Body* body, int index) {
    Piece piece;
    piece.body = body;
    piece.shape = index;
    switch (shape.kind) {
        case Shape::Kind::box: {
            Vec3 scale = at.scale();
            piece.kind = Piece::Kind::box;
            piece.a = at.origin;
            piece.half = shape.size * scale * 0.5f;
            // The scale moves from the axes into half, because to_box relies on unit axes.
            for (int i = 0; i < 3; ++i) piece.axes[i] = at.basis[i] / scale[i];
            Vec3 reach(0);
            // Each turned axis adds its share to the reach: a box with halves of 1, turned 45
            // degrees about one axis, reaches about 1.41 along the other two.
            for (int i = 0; i < 3; ++i) reach += glm::abs(piece.axes[i]) * piece.half[i];
            piece.bounds = {piece.a - reach, piece.a + reach};
            break;
        }
        case Shape::Kind::sphere:
        case Shape::Kind::capsule: {
            // The height includes both caps: 1.8 with a radius of 0.4 puts the ends 0.5 from the
            // centre. A capsule no taller than its caps becomes a sphere.
            float half =
                shape.kind == Shape::Kind::capsule ? std::max(shape.height * 0.5f - shape.radius, 0.0f) : 0;
            piece.a = at({0, -half, 0}), piece.b = at({0, half, 0});
            piece.radius = shape.radius * glm::length(at.basis[0]);
            piece.bounds = Aabb{glm::min(piece.a, piece.b), glm::max(piece.a, piece.b)}.grown(piece.radius);
            break;
        }
        case Shape::Kind::hull: {
            if (solid->planes.empty()) return;
            piece.kind = Piece::Kind::hull;
            piece.solid = solid;
            // An index rather than a pointer, since points may reallocate as later hulls are
            // added.
            piece.first = uint32_t(points.size());
            for (Vec3 p : solid->hull_points) {
                points.push_back(at(p));
                piece.bounds.add(points.back());
            }
            break;
        }
        case Shape::Kind::triangles: {
            piece.kind = Piece::Kind::triangle;
            // The tree is searched in the shape's own space, so the region is taken there; each
            // triangle found is tested again against the region itself.
            Aabb near = region.moved_by(at.inverse());
            solid->tree.within(near, [&](uint32_t first, uint32_t count) {
                for (uint32_t i = first; i < first + count; ++i) {
                    const Solid::Triangle& t = solid->triangles[i];
                    piece.a = at(shape.points[t.a]), piece.b = at(shape.points[t.b]),
                    piece.c = at(shape.points[t.c]);
                    piece.bounds = {glm::min(piece.a, glm::min(piece.b, piece.c)),
                                    glm::max(piece.a, glm::max(piece.b, piece.c))};
                    if (piece.bounds.touches(region)) pieces.push_back(piece);
                }
            });
            // The triangles have been added one by one, so the shared ending below must not add
            // the piece again.
            return;
        }
    }
    // A hull that misses the region takes its points back out, which works because they are the
    // last ones added.
    if (piece.bounds.touches(region))
        pieces.push_back(piece);
    else if (piece.kind == Piece::Kind::hull)
        points.resize(piece.first);
}

Nearest NearbyPieces::nearest(const Probe& probe, const Piece& piece) const {
    switch (piece.kind) {
        case Piece::Kind::round: return to_round(probe, piece);
        case Piece::Kind::box: return to_box(probe, piece);
        case Piece::Kind::triangle: return to_triangle(probe, piece);
        // The piece must come from this same object, as its first counts into these points.
        case Piece::Kind::hull: return to_hull(probe, piece, points.data() + piece.first);
    }
    return {};
}

// The contact points into pieces, so it holds only until that vector is next changed.
Contact NearbyPieces::cast(const Probe& probe, Vec3 way, float gap, const Body* without) const {
    constexpr float kNear = 1e-5f;    // metres from the gap that count as reached
    constexpr float kGrazes = 1e-4f;  // a way that leads in by less than this share of itself slides past
    float length = glm::length(way);
    Contact first;
    if (length == 0) return first;
    Aabb there = probe.bounds().grown(gap), swept = there;
    swept.add({there.min + way, there.max + way});
    for (const Piece& piece : pieces) {
        if (!piece.bounds.touches(swept) || (without && piece.body == without)) continue;
        // From where it stands, the plane across the nearest points bounds the piece: the probe may go at
        // least as far as that plane allows, and is looked at again there.
        float at = 0;
        for (int turn = 0; turn < 32; ++turn) {
            Nearest near = nearest(probe.moved(way * at), piece);
            float closing = -glm::dot(way, near.normal);
            // The piece lies wholly behind this plane, so a way that doesn't lead into it can't
            // hit. This also lets a probe that already overlaps move out.
            if (closing <= kGrazes * length) break;
            if (near.distance <= gap + kNear) {
                if (at < first.at || !first) first = {at, near.normal, near.point, &piece};
                break;
            }
            // Closing is the approach over the whole way: at distance 1.01 with a gap of 0.01 and
            // a closing of 2, the probe advances by 0.5 of it.
            at += (near.distance - gap) / closing;
            // Past the earliest contact so far, or past the end of the way while there is none,
            // this piece can no longer come first.
            if (at >= first.at) break;
        }
    }
    return first;
}

}  // namespace engine
