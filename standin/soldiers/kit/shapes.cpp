/*
 * Makes the cutting shapes for clothes and gear as distance fields, negative inside, and one
 * shape, the strap, directly as polygons. The strap probes a body's field for its surface and lays
 * a closed band of faces on it.
 */
#include "standin/soldiers/kit/shapes.h"

#include "engine/base/exact.h"

namespace standin {
Field half_space(Vec3 at, Vec3 out, const Aabb& box) {
    Vec3 n = normalise(out);
    return Field([=](Vec3 p) { return glm::dot(p - at, n); }, box);
}

Field slab(float from, float to, float round) {
    return box_field({0, (from + to) / 2, 0}, {2, to - from, 2}, round);
}

Field tipped(const Field& field, Vec3 about, Vec3 axis, float degrees) {
    Mat3 turn = about_axis(axis, radians(degrees));
    // This offset keeps the point about in place: turn * about + about - turn * about = about.
    return placed(field, {turn, about - turn * about});
}

Solid strap_round(const Field& body, float from, float to, float thickness, int sides) {
    Vec3 middle = body.box().center();
    float bevel = thickness * 0.5f;
    // Heights and how far each line of the profile stands out, from the lower edge over the outside to the
    // upper one.
    std::vector<Vec2> profile{{from, -0.001f}, {from, thickness - bevel}};
    // One line about every 4 mm: a strap 26 mm high gets 6 steps, a very low one still gets 1.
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
            float low = 0, high = glm::length(body.box().size());
            // Halves the range between axis and box diagonal 22 times, which leaves less than a
            // micrometre of 1 m. The middle of the box must lie inside the body, and each ray
            // should leave it once.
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
            // The modulo closes the ring. No faces join the last line to the first: the underside
            // stays open, its edges sunk 1 mm into the body.
            uint32_t a = k * n + i, b = k * n + (i + 1) % n;
            s.faces.push_back({a, a + n, b}), s.faces.push_back({b, a + n, b + n});
        }
    return s;
}

}  // namespace standin
