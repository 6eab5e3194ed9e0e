/*
 * Turns a gait and a phase into the pose of a moving soldier; phase counts whole cycles, and one
 * cycle holds a step of each foot. walk, run and sneak only fill in a Gait. step then finds the
 * way of travel, places both feet half a cycle apart, sets the hips, lets the gait's hold place
 * gun and chest, and lays the swing of the body over that. step keeps nothing between calls, so
 * phases can be asked for in any order.
 */
#include "standin/soldiers/kit/gait.h"

#include "engine/base/exact.h"

namespace standin {
namespace {

constexpr double kTurn = 2 * 3.14159265358979;
float sine(float phase) { return static_cast<float>(exact::sin(phase * kTurn)); }
float cosine(float phase) { return static_cast<float>(exact::cos(phase * kTurn)); }

struct Way {
    Vec3 direction;
    float hips_yaw;  // toward the way, as far as a chest that stays with the gun allows
    float forward;   // 1 ahead, -1 backward
    float side;      // 1 to the left
};
Way way_of(const Gait& g) {
    float yaw = radians(g.toward);
    Way w;
    w.direction = {static_cast<float>(exact::sin(yaw)), 0, static_cast<float>(exact::cos(yaw))};
    // Beyond 100 degrees the legs step backward, and the yaw of the hips is measured from straight
    // back: 135 gives off = -45 and a yaw of -27.9.
    w.forward = std::abs(g.toward) > 100 ? -1.0f : 1.0f;
    w.side = w.direction.x;
    float off = w.forward < 0 ? (g.toward > 0 ? g.toward - 180 : g.toward + 180) : g.toward;
    w.hips_yaw = std::clamp(off * 0.62f, -56.0f, 56.0f);
    return w;
}

Pose::Foot foot_at(const Gait& g, const Way& way, float phase, float side) {
    // Wrapped to one cycle, so a negative phase works too: -0.25 becomes 0.75.
    phase -= std::floor(phase);
    // Feet land below the hips, nearer to the middle line the faster the gait.
    Vec3 under =
        about_axis({0, 1, 0}, radians(way.hips_yaw)) * Vec3(side * (g.runs ? 0.062f : 0.092f), 0, 0.055f);
    // `ahead`: the share of the way that lies ahead of the hips.
    float travel = g.speed * g.length * g.stance, ahead = g.runs ? 0.44f : 0.50f;
    float off = g.heel_off, on = g.heel_strike;
    if (way.forward < 0) off = -6, on = 0.8f * g.heel_off;  // going backward the toes come first
    Pose::Foot foot;
    foot.yaw = way.hips_yaw + side * (g.runs ? 4.0f : 9.0f);
    // The ball slides back evenly by travel during the stance, which cancels the body's own speed.
    // A straight walk covers 1.6 * 1.0 * 0.57 = 0.912 m, from 0.456 m ahead to 0.456 m behind.
    if (phase < g.stance) {
        float t = phase / g.stance;
        foot.ball = under + way.direction * (travel * (ahead - t));
        foot.heel = off * smoothstep(way.forward < 0 ? 0.85f : 0.50f, 1.0f, t) +
                    on * smoothstep(way.forward < 0 ? 0.45f : 0.13f, 0.0f, t);
        return foot;
    }
    // Through the air: it leaves and meets the ground at the ground's speed.
    float t = (phase - g.stance) / (1 - g.stance), t2 = t * t, t3 = t2 * t;
    // The slope for both ends of the cubic below. The flight takes 1 - stance of a cycle, so the
    // ground's speed is scaled by that; otherwise the foot would jerk as it leaves and lands.
    float speed = -g.speed * g.length * (1 - g.stance), from = travel * (ahead - 1), to = travel * ahead;
    float along = (2 * t3 - 3 * t2 + 1) * from + (t3 - 2 * t2 + t) * speed + (-2 * t3 + 3 * t2) * to +
                  (t3 - t2) * speed;
    foot.ball = under + way.direction * along;
    // Both curves peak at 1: early at a third of the flight, even at its middle.
    float early = 6.75f * t * (1 - t) * (1 - t), even = 4 * t * (1 - t);
    foot.ball.y = g.lift * lerp(even, early, way.forward > 0 ? 0.75f : 0.2f);
    // Starts at off and ends at on, the angles with which the stance ends and begins, so the heel
    // never jumps.
    foot.heel = lerp(off, on, smoothstep(0.15f, 0.95f, t)) + g.kick * std::max(0.0f, way.direction.z) * early;
    return foot;
}

}  // namespace

void hold_aimed(Pose& p) {
    p.chest_turn = {9, -26, 0};
    p.head_turn = {12, -5, 9};
    p.grip = {-0.085f, 0.005f, 0.250f};
    p.aim = {-8, 26, 0};
    p.fore = 0.33f, p.elbows = 0.35f;
}
void hold_low(Pose& p) {
    p.grip = {-0.125f, -0.290f, 0.195f};
    p.aim = {30, 50, 0};
    p.fore = 0.30f, p.elbows = 0.05f;
}
void hold_ready(Pose& p) {
    p.chest_turn = {5, -20, 0};
    p.grip = {-0.115f, -0.110f, 0.225f};
    p.aim = {16, 24, 0};
    p.fore = 0.32f, p.elbows = 0.15f;
}
void hold_across(Pose& p) {
    p.grip = {-0.115f, -0.255f, 0.215f};
    p.aim = {4, 48, 0};
    p.fore = 0.31f, p.elbows = 0.15f;
}

Gait walk(float toward, float strike) {
    Gait g{1.6f, 1.0f, toward, strike};
    g.hips = 0.885f, g.stance = 0.57f, g.heel_off = 48, g.heel_strike = -16;
    if (std::abs(toward) > 40) g.stance = 0.52f, g.hips = 0.868f;
    return g;
}

Gait run(float toward, float strike) {
    Gait g{3.9f, 0.7f, toward, strike};
    g.runs = true;
    g.stance = 0.26f, g.hips = 0.875f, g.bob = 0.024f, g.lift = 0.20f, g.kick = 40, g.heel_off = 56,
    g.heel_strike = -3;
    g.lean = 12, g.sway = 5, g.twist = 9;
    if (std::abs(toward) > 40) g.lift = 0.13f, g.kick = 24, g.lean = 8, g.stance = 0.22f, g.hips = 0.862f;
    return g;
}

Gait sneak(float toward, float strike) {
    Gait g{1.6f, 1.0f, toward, strike};
    g.hips = 0.54f, g.bob = 0.012f, g.lift = 0.09f, g.kick = 10, g.heel_off = 38, g.heel_strike = -8;
    g.lean = 68, g.sway = 3, g.twist = 4;
    return g;
}

Pose step(const Gait& g, float phase) {
    Way way = way_of(g);
    float t = phase - g.strike, middle = g.stance / 2;
    Pose p;
    p.left = foot_at(g, way, t, 1), p.right = foot_at(g, way, t + 0.5f, -1);
    // Walkers are highest over the standing leg, runners between two steps.
    float high = cosine(2 * (t - middle));
    p.hips = g.hips + g.bob * (g.runs ? -high : high);
    float swing = cosine(t - 0.02f) * way.forward;  // 1 as the left foot strikes
    float over = cosine(t - middle);                // 1 over the left foot
    // Only a deep lean, such as the 68 degrees of sneak, keeps its full pitch when going backward.
    const bool ducks = g.lean > 30;                 // backward too
    p.hips_turn = {g.lean * 0.6f * (ducks ? 1 : way.forward), way.hips_yaw - g.twist * swing,
                   -g.sway * over - 3 * way.side};
    p.knees_out = ducks ? 14.0f : 2.0f;
    // Called unchecked, so a gait needs a hold. It must run before the chest is set: step keeps
    // just a share of the chest turn it leaves, so the -20 degrees of hold_ready become -14. The
    // head turn is replaced altogether.
    g.hold(p);
    Vec3 held = p.chest_turn;
    p.chest_turn = {g.lean * (ducks || way.forward > 0 ? 1.0f : 0.4f) + held.x * 0.3f + 1.2f * high,
                    held.y * 0.7f + g.twist * 0.55f * swing, g.sway * 0.35f * over - 3.5f * way.side};
    p.head_turn = {2.0f, p.chest_turn.y * 0.15f, -1.5f * way.side};
    // Takes back part of the chest's pitch, so that a leaning body doesn't push the muzzle down as
    // far.
    p.aim.x -= p.chest_turn.x * 0.6f;
    // The gun comes after the chest.
    float late = cosine(2 * (t - middle) - 0.16f), much = g.runs ? 1.4f : 0.7f;
    p.grip += Vec3(0.010f * sine(t - middle + 0.18f), (g.runs ? -0.014f : -0.006f) * late, 0.004f * late);
    p.aim += Vec3(1.8f * late, -g.twist * 0.5f * swing, 1.5f * over) * much;
    return p;
}

}  // namespace standin
