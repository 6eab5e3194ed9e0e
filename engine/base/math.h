#pragma once
// Vectors, placements and colours. Metres, seconds, radians; right-handed, y up, forward is -z.
#include <algorithm>
#include <cmath>
#include <cstdint>
#include <glm/glm.hpp>
#include <glm/gtc/quaternion.hpp>
#include <limits>
#include <type_traits>

namespace engine {

using Vec2 = glm::vec2;
using Vec3 = glm::vec3;
using Vec4 = glm::vec4;
using IVec2 = glm::ivec2;
using IVec3 = glm::ivec3;
using Mat3 = glm::mat3;  // a basis: its columns are the turned and scaled axes
using Mat4 = glm::mat4;
using Quat = glm::quat;

inline constexpr float kPi = 3.14159265358979f;
inline constexpr float kInfinity = std::numeric_limits<float>::infinity();
inline constexpr Vec3 kUp{0, 1, 0};
inline constexpr Vec3 kForward{0, 0, -1};
inline constexpr Vec3 kNowhere{kInfinity, kInfinity, kInfinity};  // "no point"
inline bool somewhere(Vec3 p) { return std::isfinite(p.x); }

constexpr float radians(float degrees) { return degrees * (kPi / 180); }
constexpr float degrees(float radians) { return radians * (180 / kPi); }

struct Transform {
    Mat3 basis{1};
    Vec3 origin{0};

    Vec3 operator()(Vec3 point) const { return basis * point + origin; }
    Transform operator*(const Transform& inner) const {
        return {basis * inner.basis, basis * inner.origin + origin};
    }
    bool operator==(const Transform&) const = default;
    Transform inverse() const {
        Mat3 inv = glm::inverse(basis);
        return {inv, -(inv * origin)};
    }
    Vec3 scale() const { return {glm::length(basis[0]), glm::length(basis[1]), glm::length(basis[2])}; }
    Mat4 matrix() const { return {Vec4(basis[0], 0), Vec4(basis[1], 0), Vec4(basis[2], 0), Vec4(origin, 1)}; }
};

struct Color {  // as it is seen on the screen, also for light and materials; may exceed 1
    float r = 1, g = 1, b = 1, a = 1;
    constexpr bool operator==(const Color&) const = default;
    Vec3 rgb() const { return {r, g, b}; }
    Vec4 rgba() const { return {r, g, b, a}; }
    constexpr Color with_alpha(float alpha) const { return {r, g, b, alpha}; }
    constexpr Color darkened(float k) const { return {r * (1 - k), g * (1 - k), b * (1 - k), a}; }
    constexpr Color lightened(float k) const {
        return {r + (1 - r) * k, g + (1 - g) * k, b + (1 - b) * k, a};
    }
    constexpr Color scaled(float k) const { return {r * k, g * k, b * k, a}; }
};
Color lerp(Color a, Color b, float t);
Color hsv(float hue, float saturation, float value, float alpha = 1);  // hue 0 to 1
Vec3 srgb_to_linear(Vec3 c);
Vec3 linear_to_srgb(Vec3 c);

struct Aabb {
    Vec3 min{kInfinity}, max{-kInfinity};
    bool empty() const { return min.x > max.x; }
    void add(Vec3 p) { min = glm::min(min, p), max = glm::max(max, p); }
    void add(const Aabb& b) { min = glm::min(min, b.min), max = glm::max(max, b.max); }
    Vec3 size() const { return max - min; }
    Vec3 center() const { return (min + max) * 0.5f; }
    bool contains(Vec3 p) const {
        return glm::all(glm::greaterThanEqual(p, min)) && glm::all(glm::lessThanEqual(p, max));
    }
    bool touches(const Aabb& b) const {
        return glm::all(glm::lessThanEqual(min, b.max)) && glm::all(glm::lessThanEqual(b.min, max));
    }
    Aabb grown(float by) const { return {min - by, max + by}; }
    Aabb moved_by(const Transform& t) const;  // the box round the moved and turned box
};

struct Rect {
    float x = 0, y = 0, w = 0, h = 0;
    bool contains(Vec2 p) const { return p.x >= x && p.y >= y && p.x < x + w && p.y < y + h; }
    Rect grown(float by) const { return {x - by, y - by, w + 2 * by, h + 2 * by}; }
    Vec2 center() const { return {x + w / 2, y + h / 2}; }
    bool operator==(const Rect&) const = default;
};

// --- rotations ---------------------------------------------------------------------------------------------
// A rotation triple is (pitch, yaw, roll) with R = Ry * Rx * Rz. Keep the three numbers where there are any;
// to_euler is for placements that never had them.
Mat3 from_euler(Vec3 pitch_yaw_roll);
Vec3 to_euler(const Mat3& basis);
Mat3 from_yaw(float yaw);
Mat3 about_axis(Vec3 axis, float angle);
// Turns -z toward the target; uses another `up` where both are parallel.
Mat3 looking_along(Vec3 direction, Vec3 up = kUp);
Mat3 orthonormalised(const Mat3& basis);
Quat slerp(Quat a, Quat b, float t);  // along the shorter arc
// Positions and scales linearly, rotations on the sphere.
Transform blend(const Transform& a, const Transform& b, float t);

// Each convention of an angle has its name; game code calls no bare atan2.
float yaw_forward(Vec3 d);  // atan2(-d.x, -d.z): for what faces -z (fighters, vehicles, cameras)
Vec3 from_yaw_forward(float yaw);
float yaw_front(Vec3 d);  // atan2(d.x, d.z): for what has its front at +z (buildings, doors, chests, roads)
Vec3 from_yaw_front(float yaw);
float ground_angle(Vec3 d);  // atan2(d.z, d.x): for outlines of coasts and places
float compass(Vec3 d);       // 0 at north (-z), a quarter turn at +x; 0 to 2 pi

// --- scalars -----------------------------------------------------------------------------------------------
// Float, unless one of the arguments is a double: code that builds the world counts in doubles.
template <class T>
concept Number = std::is_arithmetic_v<T>;
template <Number... T>
using Real = std::common_type_t<float, T...>;

inline Vec3 normalise(Vec3 v) {
    float l = glm::length(v);
    return l > 0 ? v / l : Vec3(0);
}
inline Vec2 normalise(Vec2 v) {
    float l = glm::length(v);
    return l > 0 ? v / l : Vec2(0);
}
inline Vec3 flat(Vec3 v) { return {v.x, 0, v.z}; }
inline float flat_distance(Vec3 a, Vec3 b) { return glm::length(Vec2(a.x - b.x, a.z - b.z)); }
float distance_to_segment(Vec3 p, Vec3 a, Vec3 b);

template <class A, class B, class T>
constexpr Real<A, B, T> lerp(A a, B b, T t) {  // does not clamp
    using R = Real<A, B, T>;
    return R(a) + (R(b) - R(a)) * R(t);
}
inline Vec2 lerp(Vec2 a, Vec2 b, float t) { return a + (b - a) * t; }
inline Vec3 lerp(Vec3 a, Vec3 b, float t) { return a + (b - a) * t; }
template <class T>
constexpr Real<T> clamp01(T x) {
    return std::clamp<Real<T>>(x, 0, 1);
}
template <class A, class B, class T>
constexpr Real<A, B, T> smoothstep(A a, B b, T x) {  // clamps; a > b gives a falling ramp, a == b a step
    using R = Real<A, B, T>;
    if (R(a) == R(b)) return R(x) < R(a) ? 0 : 1;
    R t = std::clamp<R>((R(x) - R(a)) / (R(b) - R(a)), 0, 1);
    return t * t * (3 - 2 * t);
}
template <class A, class B, class T>
constexpr Real<A, B, T> toward(A from, B to, T step) {  // at most a step
    using R = Real<A, B, T>;
    R way = R(to) - R(from);
    if (way > R(step)) return R(from) + R(step);
    if (way < -R(step)) return R(from) - R(step);
    return R(to);
}
Vec3 toward(Vec3 from, Vec3 to, float step);

float ease(float k, float dt);                     // 1 - e^(-k dt): share of the way covered in dt
float angle_difference(float from, float to);      // -pi to pi
float angle_blend(float from, float to, float t);  // along the shorter arc
float in_out(float t, float exponent);             // 0 to 1, slow at both ends
float half_sine(float t);                          // 0, 1, 0 over t = 0 to 1

inline int trunc_i(double x) { return static_cast<int>(x); }  // toward zero: samples, counts
// Cells of a grid, negative ones too.
inline int floor_i(double x) { return static_cast<int>(std::floor(x)); }
inline int round_i(double x) { return static_cast<int>(std::round(x)); }         // halves away from zero
inline int round_up(double x) { return static_cast<int>(std::floor(x + 0.5)); }  // halves upward
constexpr int pos_mod(int a, int n) { return ((a % n) + n) % n; }
inline double pos_mod(double a, double n) { return a - n * std::floor(a / n); }

float to_db(float linear);  // 0 gives -80
float from_db(float db);

// A countdown in steps of 1/60 s ends at 1e-4: rounding would otherwise cost it a whole step.
inline constexpr float kCountdownEnd = 1e-4f;
inline bool countdown(float& left, float dt) {  // true in the step in which it ends
    if (left <= 0) return false;
    left -= dt;
    if (left > kCountdownEnd) return false;
    left = 0;
    return true;
}

// A damped spring that stays stable after a hitch: substeps of at most 1/120 s over at most 0.1 s.
struct Spring {
    float value = 0, speed = 0;
    void advance(float target, float stiffness, float damping, float dt);
};

}  // namespace engine
