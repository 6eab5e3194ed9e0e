/*
 * Builds signed distances as a tree of small nodes that are not changed once made. Shape functions
 * work out a bounding box and keep their measures in a lambda; combining functions wrap the given
 * fields in a new node and share them. A query walks down the tree: distance() mixes the
 * children's distances, while finish() is a separate walk to the part that answers for the point.
 * Joins and cuts skip children by their boxes, so a box that is too small loses surface.
 */
#include "standin/kit/field.h"

#include <algorithm>

namespace standin {
namespace {

using Node = Field::Node;

float outside(const Aabb& box, Vec3 p) {
    return glm::length(glm::max(glm::max(box.min - p, p - box.max), 0.0f));
}

// Equals the plain minimum once a and b differ by blend or more, and dips lowest below it, by
// blend / 4, where they are equal: 0 and 0 with blend 0.04 give -0.01. A blend of 0 takes the
// other branch instead of dividing by zero.
float soft_min(float a, float b, float blend) {
    float h = blend > 0 ? std::max(blend - std::abs(a - b), 0.0f) / blend : 0;
    return std::min(a, b) - h * h * blend * 0.25f;
}

template <class Distance>
struct Shape : Node {
    Distance rule;
    Shape(Distance rule, Aabb around) : rule(std::move(rule)) { box = around; }
    float distance(Vec3 p) const override { return rule(p); }
};
template <class Distance>
Field shape(Distance rule, Aabb box) {
    return Field(std::make_shared<Shape<Distance>>(std::move(rule), box));
}

// A field made from another one: its finish comes from there.
template <class Distance, class Where>
struct Changed : Node {
    Field from;
    Distance rule;
    // Maps a point into the source for finish(), as rule does for distance(). The two must agree,
    // or finishes slide against the surface.
    Where where;
    Changed(Field from, Distance rule, Where where, Aabb around)
        : from(std::move(from)), rule(std::move(rule)), where(std::move(where)) {
        box = around;
    }
    float distance(Vec3 p) const override { return rule(from, p); }
    int finish(Vec3 p) const override { return from.finish(where(p)); }
};
template <class Distance, class Where>
Field changed(Field from, Distance rule, Where where, Aabb box) {
    return Field(
        std::make_shared<Changed<Distance, Where>>(std::move(from), std::move(rule), std::move(where), box));
}
Vec3 same(Vec3 p) { return p; }

struct Joined : Node {
    std::vector<Field> parts;
    float blend;
    Joined(std::vector<Field> list, float blend) : parts(std::move(list)), blend(blend) {
        for (const Field& f : parts) box.add(f.box());
        box = box.grown(blend * 0.25f);
    }
    float distance(Vec3 p) const override {
        float best = kInfinity;
        // The first part is measured without a box test. A later one is skipped when its box is at
        // least best + blend away, since soft_min would return best unchanged: with best 0.01 and
        // blend 0.02, from 0.03 on. An empty list leaves infinity.
        for (const Field& f : parts)
            if (best == kInfinity)
                best = f(p);
            else if (outside(f.box(), p) < best + blend)
                best = soft_min(best, f(p), blend);
        return best;
    }
    int finish(Vec3 p) const override {
        float best = kInfinity;
        // Picked without blending, so two finishes meet in a sharp line even on a smooth joint.
        // Once best is 0 or less no further box passes the test, so of several parts that contain
        // p the first in the list answers.
        const Field* nearest = nullptr;
        for (const Field& f : parts)
            if (outside(f.box(), p) < best)
                if (float d = f(p); d < best) best = d, nearest = &f;
        return nearest ? nearest->finish(p) : 0;
    }
};

struct Cut : Node {
    Field from, tool;
    float blend;
    bool inner;  // keeps what lies inside the tool instead
    Cut(Field a, Field b, float blend, bool inner)
        : from(std::move(a)), tool(std::move(b)), blend(blend), inner(inner) {
        box = from.box();
        if (inner) box = {glm::max(box.min, tool.box().min), glm::min(box.max, tool.box().max)};
    }
    float distance(Vec3 p) const override {
        float d = from(p);
        // Out here tool(p) exceeds -d by more than blend and can't change the result: with d =
        // -0.01 and blend 0.005, when its box is over 0.015 away. For inner a distant tool is what
        // decides, so it must be measured.
        if (!inner && outside(tool.box(), p) > std::max(-d, 0.0f) + blend) return d;
        return -soft_min(-d, inner ? -tool(p) : tool(p), blend);
    }
    int finish(Vec3 p) const override { return from.finish(p); }
};

struct Finished : Node {
    Field from;
    int number;
    Finished(Field field, int number) : from(std::move(field)), number(number) { box = from.box(); }
    float distance(Vec3 p) const override { return from(p); }
    int finish(Vec3) const override { return number; }
};

}  // namespace

Field::Field(std::function<float(Vec3)> distance, Aabb box) : Field(shape(std::move(distance), box)) {}

// --- shapes

Field ball_field(Vec3 centre, float radius) {
    return shape([=](Vec3 p) { return glm::length(p - centre) - radius; },
                 {centre - radius, centre + radius});
}

Field egg_field(Vec3 centre, Vec3 radii) {
    return shape(
        [=](Vec3 p) {
            Vec3 q = (p - centre) / radii;
            // k is 1 on the surface; dividing k - 1 by its gradient estimates the distance,
            // exactly so for equal radii: radii of 2 and a point 3 away give k = 1.5, slope = 0.75
            // and a distance of 1. The centre has no gradient and gets minus the smallest radius.
            float k = glm::length(q), slope = glm::length(q / radii);
            return slope > 1e-9f ? k * (k - 1) / slope : -std::min({radii.x, radii.y, radii.z});
        },
        {centre - radii, centre + radii});
}

Field box_field(Vec3 centre, Vec3 size, float round) {
    Vec3 h = size * 0.5f;
    return shape(
        [=](Vec3 p) {
            // The box shrinks by round and the surface moves out by it again, so the outer size
            // stays; round must not exceed half the shortest side. Size 2 and round 0.2 at x = 1.5
            // give q.x = 0.7, a distance of 0.5.
            Vec3 q = glm::abs(p - centre) - (h - round);
            return glm::length(glm::max(q, 0.0f)) + std::min(std::max({q.x, q.y, q.z}), 0.0f) - round;
        },
        {centre - h, centre + h});
}

Field capsule_field(Vec3 a, Vec3 b, float radius_a, float radius_b) {
    Vec3 along = b - a;
    float length2 = std::max(glm::dot(along, along), 1e-12f), lean = radius_a - radius_b;
    float a2 = length2 - lean * lean;
    Aabb box;
    box.add({a - radius_a, a + radius_a}), box.add({b - radius_b, b + radius_b});
    return shape(
        [=](Vec3 p) {
            Vec3 pa = p - a;
            float y = glm::dot(pa, along), z = y - length2;
            Vec3 side = pa * length2 - along * y;
            float x2 = glm::dot(side, side), y2 = y * y * length2, z2 = z * z * length2;
            float k = (lean > 0 ? 1.0f : lean < 0 ? -1.0f : 0.0f) * lean * lean * x2;
            // Past b the ball of radius_b counts, before a that of radius_a, between them the
            // slanted side; k shifts the borders by the difference of the radii. From (0, 0, 0) to
            // (2, 0, 0) with radii of 0.5, the point (3, 0, 0) has z2 = 16 and length2 = 4, so 4 /
            // 4 - 0.5 = 0.5.
            if ((z > 0 ? 1.0f : -1.0f) * a2 * z2 > k) return std::sqrt(x2 + z2) / length2 - radius_b;
            if ((y > 0 ? 1.0f : -1.0f) * a2 * y2 < k) return std::sqrt(x2 + y2) / length2 - radius_a;
            return (std::sqrt(x2 * std::max(a2, 0.0f) / length2) + y * lean) / length2 - radius_a;
        },
        box);
}

Field cylinder_field(Vec3 a, Vec3 b, float radius, float round) {
    Vec3 middle = (a + b) * 0.5f, along = normalise(b - a);
    float half = glm::distance(a, b) / 2;
    Aabb box;
    // A disc spans radius * sqrt(1 - n * n) along an axis on which its normal measures n. A
    // cylinder along z thus reaches radius, radius and half.
    Vec3 reach = Vec3(radius) * glm::sqrt(glm::max(Vec3(1) - along * along, 0.0f)) + glm::abs(along) * half;
    box.add(middle - reach), box.add(middle + reach);
    return shape(
        [=](Vec3 p) {
            Vec3 d = p - middle;
            float y = glm::dot(d, along);
            Vec2 q{glm::length(d - along * y) - radius + round, std::abs(y) - half + round};
            return glm::length(glm::max(q, 0.0f)) + std::min(std::max(q.x, q.y), 0.0f) - round;
        },
        box);
}

Field torus_field(Vec3 centre, Vec3 axis, float radius, float thickness) {
    axis = normalise(axis);
    Vec3 reach = Vec3(radius) * glm::sqrt(glm::max(Vec3(1) - axis * axis, 0.0f)) + thickness;
    return shape(
        [=](Vec3 p) {
            Vec3 d = p - centre;
            float y = glm::dot(d, axis);
            return glm::length(Vec2(glm::length(d - axis * y) - radius, y)) - thickness;
        },
        {centre - reach, centre + reach});
}

Field extruded_field(Outline outline, float z0, float z1, float round) {
    Aabb box;
    for (Vec2 p : outline) box.add(Vec3(p, z0)), box.add(Vec3(p, z1));
    return shape(
        [=](Vec3 p) {
            float best = kInfinity;
            bool in = false;
            for (size_t i = 0, k = outline.size() - 1; i < outline.size(); k = i++) {
                Vec2 a = outline[k], b = outline[i], d = b - a, q = Vec2(p) - a;
                float t = clamp01(glm::dot(q, d) / std::max(glm::dot(d, d), 1e-12f));
                best = std::min(best, glm::dot(q - d * t, q - d * t));
                // Each edge that a ray toward +x crosses flips in, so the outline may wind either
                // way. The first test rules out level edges, which would divide by zero.
                if ((a.y > p.y) != (b.y > p.y) && p.x < a.x + (p.y - a.y) / (b.y - a.y) * d.x) in = !in;
            }
            Vec2 q{(in ? -1.0f : 1.0f) * std::sqrt(best) + round,
                   std::abs(p.z - (z0 + z1) / 2) - (z1 - z0) / 2 + round};
            return glm::length(glm::max(q, 0.0f)) + std::min(std::max(q.x, q.y), 0.0f) - round;
        },
        box);
}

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
    // The two ends of the limb get a rounded cap. At an inner joint over stays 0 and the overshoot
    // goes into y instead, which closes the wedge on the outside of a bend.
    float over = (q.first && way < 0) || (q.last && way > q.length) ? glm::dot(d, q.along) : 0;
    float x = glm::dot(d, q.x), y = std::sqrt(std::max(0.0f, glm::dot(d, d) - x * x - over * over));
    float cap = std::min(size.x, size.y);
    Vec3 e{x, y, over}, r{size.x, size.y, cap}, n = e / r, n2 = n * n;
    float two = std::sqrt(n2.x + n2.y + n2.z), k = two;
    // Power 2 keeps the ellipse, 4 and above take the fourth-power norm, 3 lies halfway. A point
    // at 0.8 of both radii measures 1.13 by the first and 0.95 by the second: outside the ellipse,
    // inside the squarer section.
    if (size.z > 2) k = lerp(two, std::sqrt(std::sqrt(glm::dot(n2, n2))), clamp01((size.z - 2) / 2));
    float slope = glm::length(n / r);
    return slope > 1e-9f ? two * (k - 1) / slope : -cap;
}

}  // namespace

Field limb_field(const std::vector<Ring>& rings, Vec3 side) {
    std::vector<Vec3> centres, radii;
    for (const Ring& r : rings) centres.push_back(r.centre), radii.push_back({r.radii, r.power});
    std::vector<Vec3> path = curve(centres, 6), sizes = curve(radii, 6);
    std::vector<Piece> pieces;
    Aabb box;
    for (size_t i = 0; i + 1 < path.size(); ++i) {
        Piece q;
        q.a = path[i];
        q.length = glm::distance(path[i], path[i + 1]);
        if (q.length < 1e-7f) continue;
        q.along = (path[i + 1] - path[i]) / q.length;
        // Turns side square to the stretch. It must not run parallel to one, as nothing would be
        // left to normalise.
        q.x = normalise(side - q.along * glm::dot(side, q.along));
        q.y = glm::cross(q.along, q.x);
        q.size_a = sizes[i], q.size_b = sizes[i + 1];
        q.most = std::max(std::max(q.size_a.x, q.size_a.y), std::max(q.size_b.x, q.size_b.y));
        q.first = i == 0, q.last = i + 2 == path.size();
        pieces.push_back(q);
        for (size_t k : {i, i + 1}) box.add({path[k] - q.most, path[k] + q.most});
    }
    // A ball round every few stretches tells whether they can be the nearest at all.
    struct Few {
        Vec3 centre;
        float radius;
    };
    constexpr size_t kFew = 6;
    std::vector<Few> balls;
    for (size_t i = 0; i < pieces.size(); i += kFew) {
        Aabb few;
        for (size_t k = i; k < std::min(pieces.size(), i + kFew); ++k)
            few.add(pieces[k].a), few.add(pieces[k].a + pieces[k].along * pieces[k].length);
        balls.push_back({few.center(), glm::length(few.size()) * 0.5001f});
    }
    return shape(
        [pieces, balls](Vec3 p) {
            size_t first = 0;
            float near = kInfinity;
            for (size_t group = 0; group < balls.size(); ++group) {
                const float away = glm::distance(p, balls[group].centre) - balls[group].radius;
                // near is a squared distance. Inside the ball away is negative, which squaring
                // would hide, so such a group is searched regardless.
                if (away > 0 && away * away > near) continue;
                for (size_t i = group * kFew; i < std::min(pieces.size(), (group + 1) * kFew); ++i) {
                    const Piece& q = pieces[i];
                    Vec3 d = p - q.a;
                    d -= q.along * std::clamp(glm::dot(d, q.along), 0.0f, q.length);
                    if (float far = glm::dot(d, d); far < near) near = far, first = i;
                }
            }
            return to_piece(pieces[first], p);
        },
        box);
}

// --- putting together

Field join(std::vector<Field> fields, float blend) {
    std::erase_if(fields, [](const Field& f) { return !f; });
    return fields.size() == 1 ? fields[0] : Field(std::make_shared<Joined>(std::move(fields), blend));
}
Field cut(Field from, Field tool, float blend) {
    return Field(std::make_shared<Cut>(std::move(from), std::move(tool), blend, false));
}
Field common(Field a, Field b, float blend) {
    return Field(std::make_shared<Cut>(std::move(a), std::move(b), blend, true));
}
Field finished(Field field, int finish) {
    return Field(std::make_shared<Finished>(std::move(field), finish));
}

Field grown(Field field, float by) {
    // Read before field is moved into the new node, which leaves it empty. The functions below
    // keep the same order.
    Aabb box = field.box().grown(by);
    return changed(
        std::move(field), [by](const Field& f, Vec3 p) { return f(p) - by; }, same, box);
}

Field hollow(Field field, float thickness) {
    Aabb box = field.box().grown(thickness / 2);
    return changed(
        std::move(field), [thickness](const Field& f, Vec3 p) { return std::abs(f(p)) - thickness / 2; },
        same, box);
}

Field placed(Field field, const Transform& at) {
    // The box goes forward with the transform, while points go back through its inverse. Scaling
    // would make the returned distances wrong.
    Aabb box = field.box().moved_by(at);
    Transform back = at.inverse();
    return changed(
        std::move(field), [back](const Field& f, Vec3 p) { return f(back(p)); }, back, box);
}

Field mirrored(Field field) {
    Aabb box = field.box();
    box.add(Vec3(-box.min.x, box.min.y, box.min.z)), box.add(Vec3(-box.max.x, box.max.y, box.max.z));
    // What the source has at x < 0 is not sampled: a ball at x = 0.3 shows up at 0.3 and -0.3, and
    // one across the plane is cut there.
    auto fold = [](Vec3 p) { return Vec3(std::abs(p.x), p.y, p.z); };
    return changed(
        std::move(field), [fold](const Field& f, Vec3 p) { return f(fold(p)); }, fold, box);
}

Field raised(Field field, std::function<float(Vec3)> height, float most) {
    Aabb box = field.box().grown(most);
    return changed(
        std::move(field),
        [height = std::move(height), most](const Field& f, Vec3 p) {
            float d = f(p);
            // Far from the surface height isn't called, as it can't change the sign there. With
            // most = 0.002 a distance of 0.01 becomes 0.008, which allows for the highest relief.
            // height must stay within most either way, or it leaves the box.
            return std::abs(d) > most * 3 ? d - (d > 0 ? most : 0) : d - height(p);
        },
        same, box);
}

}  // namespace standin
