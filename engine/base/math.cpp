/*
 * Arithmetic for colours, boxes, rotations and movement over time. Sines, powers, logarithms and
 * their like come from engine::exact. Angles are in radians, and a basis holds its axes as
 * columns, with forward along negative z. The rotation functions build on each other: blend() and
 * to_euler() first take the scale out by orthonormalised(), and blend() then turns by slerp().
 */
#include "engine/base/math.h"

#include "engine/base/exact.h"

namespace engine {

// --- colours ---------------------------------------------------------------------------------------------
Color lerp(Color a, Color b, float t) {
    return {lerp(a.r, b.r, t), lerp(a.g, b.g, t), lerp(a.b, b.b, t), lerp(a.a, b.a, t)};
}

Color hsv(float hue, float saturation, float value, float alpha) {
    // Hue counts whole turns and wraps, so 1.25 is the same as 0.25. That gives h = 1.5, sector 1
    // and f = 0.5: at full saturation and value the colour is (0.5, 1, 0).
    float h = static_cast<float>(pos_mod(double{hue}, 1.0)) * 6;
    // A hue just below a whole turn can round up to h = 6. Kept in sector 5 with f = 1, it gives
    // the same red as hue 0.
    int sector = std::min(static_cast<int>(h), 5);
    float f = h - static_cast<float>(sector);
    float low = value * (1 - saturation);
    float falling = value * (1 - saturation * f);
    float rising = value * (1 - saturation * (1 - f));
    switch (sector) {
        case 0: return {value, rising, low, alpha};
        case 1: return {falling, value, low, alpha};
        case 2: return {low, value, rising, alpha};
        case 3: return {low, falling, value, alpha};
        case 4: return {rising, low, value, alpha};
        default: return {value, low, falling, alpha};
    }
}

Vec3 srgb_to_linear(Vec3 c) {
    for (int i = 0; i < 3; ++i)
        c[i] = c[i] <= 0.04045f ? c[i] / 12.92f : static_cast<float>(exact::pow((c[i] + 0.055) / 1.055, 2.4));
    return c;
}

Vec3 linear_to_srgb(Vec3 c) {
    for (int i = 0; i < 3; ++i)
        c[i] = c[i] <= 0.0031308f ? c[i] * 12.92f
                                  : static_cast<float>(1.055 * exact::pow(c[i], 1 / 2.4) - 0.055);
    return c;
}

// --- boxes -----------------------------------------------------------------------------------------------
Aabb Aabb::moved_by(const Transform& t) const {
    if (empty()) return *this;
    Aabb out{t.origin, t.origin};
    for (int axis = 0; axis < 3; ++axis) {
        // Each axis adds its smaller and its larger product on its own, which bounds all eight
        // corners without visiting them. With min.x = -1, max.x = 3 and a first column of (-2, 0,
        // 0), x gains -6 below and 2 above. A turned box is enclosed, not fitted, so moving a
        // result again can make it grow.
        Vec3 a = t.basis[axis] * min[axis], b = t.basis[axis] * max[axis];
        out.min += glm::min(a, b);
        out.max += glm::max(a, b);
    }
    return out;
}

// --- rotations -------------------------------------------------------------------------------------------
Mat3 from_euler(Vec3 e) {
    // Rolls about z first, then pitches about x, then yaws about y; to_euler() relies on this
    // order.
    double sx = exact::sin(e.x), cx = exact::cos(e.x);
    double sy = exact::sin(e.y), cy = exact::cos(e.y);
    double sz = exact::sin(e.z), cz = exact::cos(e.z);
    return {Vec3(cy * cz + sy * sx * sz, cx * sz, cy * sx * sz - sy * cz),
            Vec3(sy * sx * cz - cy * sz, cx * cz, sy * sz + cy * sx * cz), Vec3(sy * cx, -sx, cy * cx)};
}

Vec3 to_euler(const Mat3& basis) {
    Mat3 m = orthonormalised(basis);
    double sx = -m[2].y;
    if (std::abs(sx) > 0.9999995) {  // straight up or down: yaw and roll turn about the same axis
        // With roll set to 0 the first column is (cos yaw, 0, -sin yaw), which gives the yaw back.
        // Leaving here also keeps a sine that rounding took past 1 away from asin.
        return {sx > 0 ? kPi / 2 : -kPi / 2, exact::atan2(-m[0].z, m[0].x), 0};
    }
    return {exact::asin(sx), exact::atan2(m[2].x, m[2].z), exact::atan2(m[0].y, m[1].y)};
}

Mat3 from_yaw(float yaw) {
    float s = static_cast<float>(exact::sin(yaw)), c = static_cast<float>(exact::cos(yaw));
    return {Vec3(c, 0, -s), Vec3(0, 1, 0), Vec3(s, 0, c)};
}

// Rodrigues' rotation formula, written out by columns. The axis may have another length than 1.
Mat3 about_axis(Vec3 axis, float angle) {
    Vec3 a = normalise(axis);
    float s = static_cast<float>(exact::sin(angle)), c = static_cast<float>(exact::cos(angle));
    Vec3 k = a * (1 - c);
    return {Vec3(c + k.x * a.x, k.x * a.y + s * a.z, k.x * a.z - s * a.y),
            Vec3(k.y * a.x - s * a.z, c + k.y * a.y, k.y * a.z + s * a.x),
            Vec3(k.z * a.x + s * a.y, k.z * a.y - s * a.x, c + k.z * a.z)};
}

Mat3 looking_along(Vec3 direction, Vec3 up) {
    Vec3 z = -normalise(direction);
    if (z == Vec3(0)) return Mat3(1);
    Vec3 x = glm::cross(normalise(up), z);
    // Up lies almost along the direction, so the cross product says nothing about the side.
    // Another axis takes its place: forward, or up where the direction itself is close to z.
    if (glm::dot(x, x) < 1e-6f) x = glm::cross(std::abs(z.z) < 0.9f ? kForward : kUp, z);
    x = normalise(x);
    return {x, glm::cross(z, x), z};
}

// Gram-Schmidt: x keeps its direction, y is bent until it is square to x, and z follows from both.
// The old z only decides the side.
Mat3 orthonormalised(const Mat3& basis) {
    Vec3 x = normalise(basis[0]);
    Vec3 y = normalise(basis[1] - x * glm::dot(x, basis[1]));
    Vec3 z = glm::cross(x, y);
    return {x, y, glm::dot(z, basis[2]) < 0 ? -z : z};  // a mirrored basis stays mirrored
}

Quat slerp(Quat a, Quat b, float t) {
    float along = glm::dot(a, b);
    // A quaternion and its negative are the same rotation; flipping one takes the shorter way
    // round.
    if (along < 0) b = -b, along = -along;
    // For nearly equal rotations s comes close to 0 and the division below would fail, so they are
    // mixed straight. This also keeps values above 1 from acos.
    if (along > 0.9995f) return glm::normalize(a * (1 - t) + b * t);
    double angle = exact::acos(along), s = exact::sin(angle);
    return a * static_cast<float>(exact::sin((1 - t) * angle) / s) +
           b * static_cast<float>(exact::sin(t * angle) / s);
}

Transform blend(const Transform& a, const Transform& b, float t) {
    // Equal parts are handed back untouched, here and for the basis below, so that things at rest
    // do not pick up rounding errors.
    if (a == b) return a;
    Mat3 turned = a.basis;
    if (a.basis != b.basis) {
        // Slerp knows only pure rotations, so the scale is blended apart and put back on the
        // columns.
        Vec3 scale = lerp(a.scale(), b.scale(), t);
        turned = Mat3(slerp(Quat(orthonormalised(a.basis)), Quat(orthonormalised(b.basis)), t));
        for (int i = 0; i < 3; ++i) turned[i] *= scale[i];
    }
    return {turned, lerp(a.origin, b.origin, t)};
}

// The yaw at which from_yaw() turns negative z toward d; height is ignored. The front functions do
// the same for positive z, half a turn away.
float yaw_forward(Vec3 d) { return static_cast<float>(exact::atan2(-d.x, -d.z)); }
Vec3 from_yaw_forward(float yaw) { return {-exact::sin(yaw), 0, -exact::cos(yaw)}; }
float yaw_front(Vec3 d) { return static_cast<float>(exact::atan2(d.x, d.z)); }
Vec3 from_yaw_front(float yaw) { return {exact::sin(yaw), 0, exact::cos(yaw)}; }
float ground_angle(Vec3 d) { return static_cast<float>(exact::atan2(d.z, d.x)); }
// Clockwise from negative z as seen from above, without negative results: positive x gives a
// quarter turn, negative x three quarters.
float compass(Vec3 d) {
    double angle = exact::atan2(d.x, -d.z);
    return static_cast<float>(angle < 0 ? angle + 2 * double{kPi} : angle);
}

// --- scalars ---------------------------------------------------------------------------------------------
Vec3 toward(Vec3 from, Vec3 to, float step) {
    Vec3 way = to - from;
    float length = glm::length(way);
    // Ends exactly on the target instead of passing it. A step of 2 over a distance of 8 goes a
    // quarter of the way.
    return length <= step || length == 0 ? to : from + way * (step / length);
}

// The share of the remaining way to cover in dt. Two half steps leave as much as one whole step,
// so the frame rate does not matter: k = 5 and dt = 0.1 give about 0.39.
float ease(float k, float dt) { return static_cast<float>(1 - exact::exp(-double{k} * dt)); }

float angle_difference(float from, float to) {
    constexpr double turn = 2 * 3.141592653589793;
    // Shifting by half a turn before and after the wrap gives the shorter way with its sign: from
    // 3 to -3 is about 0.28, not -6.
    return static_cast<float>(pos_mod(double{to} - from + turn / 2, turn) - turn / 2);
}

// The result is not wrapped: from 3 to -3 it ends near 3.28, which is the same direction.
float angle_blend(float from, float to, float t) { return from + angle_difference(from, to) * t; }

// The second half mirrors the first: with exponent 2, 0.25 gives 0.125 and 0.75 gives 0.875.
float in_out(float t, float exponent) {
    t = clamp01(t);
    if (t < 0.5f) return static_cast<float>(exact::pow(2.0 * t, exponent) / 2);
    return static_cast<float>(1 - exact::pow(2.0 * (1 - t), exponent) / 2);
}

float half_sine(float t) { return static_cast<float>(exact::sin(clamp01(t) * 3.141592653589793)); }

float distance_to_segment(Vec3 p, Vec3 a, Vec3 b) {
    Vec3 way = b - a;
    float square = glm::dot(way, way);
    // The clamp keeps the nearest point between the ends; a segment without length counts as the
    // point a.
    float t = square > 0 ? clamp01(glm::dot(p - a, way) / square) : 0;
    return glm::length(p - (a + way * t));
}

float to_db(float linear) {
    // The floor turns silence into -80 dB instead of minus infinity.
    return static_cast<float>(20 / 2.302585092994046 * exact::log(std::max(linear, 0.0001f)));
}
float from_db(float db) { return static_cast<float>(exact::exp(db * (2.302585092994046 / 20))); }

void Spring::advance(float target, float stiffness, float damping, float dt) {
    dt = std::clamp(dt, 0.0f, 0.1f);
    // Steps last at most about 1/120 second, so a stiff spring stays steady in long frames. The
    // small deduction keeps 1/60 second at two steps when rounding lands just above; a dt of 0
    // gives no steps and no division.
    int steps = static_cast<int>(std::ceil(dt * 120 - 0.001f));
    for (int i = 0; i < steps; ++i) {
        float h = dt / static_cast<float>(steps);
        // Speed changes first and the value then moves with the new speed; the other order would
        // feed energy into the swing.
        speed += ((target - value) * stiffness - speed * damping) * h;
        value += speed * h;
    }
}

}  // namespace engine
