#include "standin/soldier_clips.h"

#include "engine/base/exact.h"
#include "standin/soldier_pose.h"

namespace standin {
namespace {

float wave(float phase) { return static_cast<float>(exact::sin(phase * 2 * 3.14159265358979)); }

// --- how the gun is held
void aiming(Pose& p) {  // left foot forward, the stock in the shoulder
    p.chest_turn = {9, -26, 0};
    p.head_turn = {12, -5, 9};
    p.grip = {-0.085f, 0.035f, 0.250f};
    p.aim = {-8, 26, 0};
    p.fore = 0.33f, p.elbows = 0.35f;
}
void ready(Pose& p) {  // low before the belly, the muzzle toward the ground at his left
    p.grip = {-0.125f, -0.290f, 0.195f};
    p.aim = {30, 50, 0};
    p.fore = 0.30f, p.elbows = 0.05f;
}
void across(Pose& p) {  // held close while he runs
    p.grip = {-0.115f, -0.255f, 0.215f};
    p.aim = {4, 48, 0};
    p.fore = 0.31f, p.elbows = 0.15f;
}

Pose standing() {
    Pose p;
    p.hips = 0.938f;
    p.left = {{0.125f, 0, 0.155f}, 0, 14};
    p.right = {{-0.130f, 0, 0.040f}, 0, -24};
    p.hips_turn = {2, -8, 0};
    p.knees_out = 4;
    return p;
}
Pose braced() {  // wider and lower, weight on the front foot
    Pose p = standing();
    p.hips = 0.905f;
    p.left.ball = {0.130f, 0, 0.265f};
    p.right.ball = {-0.150f, 0, -0.105f};
    p.right.heel = 10, p.right.yaw = -32;
    p.hips_turn = {6, -18, 0};
    aiming(p);
    return p;
}

// --- walking and running
struct Gait {
    float speed, length;  // m/s, seconds for both steps
    float toward = 0;     // degrees to the left of straight ahead
    float strike = 0;     // phase at which the left foot strikes
    float stance = 0.6f;  // share of the time that a foot is on the ground
    float hips = 0.92f, bob = 0.016f;
    float lift = 0.10f, kick = 20;  // of the foot in the air: metres, degrees
    float heel_off = 32, heel_strike = -14;
    float lean = 5, sway = 4, twist = 6;
    bool runs = false;
    std::function<void(Pose&)> hold = ready;
};

Pose::Foot foot_at(const Gait& g, float phase, float side, float hips_yaw) {
    phase -= std::floor(phase);
    float yaw = radians(g.toward);
    Vec3 way{static_cast<float>(exact::sin(yaw)), 0, static_cast<float>(exact::cos(yaw))};
    Mat3 hips = about_axis({0, 1, 0}, radians(hips_yaw));
    // Feet land below the hips, nearer to the middle line the faster he is.
    Vec3 under = hips * Vec3(side * (g.runs ? 0.060f : 0.088f), 0, 0.075f);
    float travel = g.speed * g.length * g.stance,
          ahead = g.runs ? 0.42f : 0.50f;  // of the way lies before him
    Pose::Foot foot;
    foot.yaw = hips_yaw + side * (g.runs ? 4.0f : 9.0f);
    float forward = static_cast<float>(exact::cos(radians(g.toward - hips_yaw)));  // below 0 he goes backward
    if (phase < g.stance) {
        float t = phase / g.stance;
        foot.ball = under + way * (travel * (ahead - t));
        float off = smoothstep(0.52f, 1.0f, t), on = smoothstep(0.20f, 0.0f, t);
        if (forward < -0.2f) std::swap(off, on), off *= 0.8f;
        foot.heel = g.heel_off * off + (forward < -0.2f ? 0.4f : 1.0f) * g.heel_strike * on;
        return foot;
    }
    // Through the air: leaves and meets the ground at the ground's speed.
    float t = (phase - g.stance) / (1 - g.stance), air = g.length * (1 - g.stance);
    float from = travel * (ahead - 1), to = travel * ahead, speed = -g.speed * air;
    float t2 = t * t, t3 = t2 * t;
    float along = (2 * t3 - 3 * t2 + 1) * from + (t3 - 2 * t2 + t) * speed + (-2 * t3 + 3 * t2) * to +
                  (t3 - t2) * speed;
    foot.ball = under + way * along;
    float rise = 6.75f * t * (1 - t) * (1 - t);  // highest early on
    foot.ball.y = g.lift * (rise * 0.8f + 0.2f * 4 * t * (1 - t));
    float start = forward < -0.2f ? g.heel_strike * 0.4f : g.heel_off,
          end = forward < -0.2f ? g.heel_off * 0.8f : g.heel_strike;
    foot.heel = lerp(start, end, smoothstep(0.15f, 0.95f, t)) + g.kick * std::max(0.0f, forward) * rise;
    return foot;
}

Pose step(const Gait& g, float phase) {
    float t = phase - g.strike;
    // The hips turn into the way he goes, the chest stays with the gun.
    float toward = g.toward,
          back = std::abs(toward) > 100 ? (toward > 0 ? toward - 180 : toward + 180) : toward;
    float yaw = std::clamp(back * 0.62f, -58.0f, 58.0f);
    Pose p;
    p.left = foot_at(g, t, 1, yaw);
    p.right = foot_at(g, t + 0.5f, -1, yaw);
    // Walkers are highest over the standing leg, runners between two steps.
    float middle = g.stance / 2, both = 2 * (t - middle);
    float high = static_cast<float>(exact::cos(both * 2 * 3.14159265358979));
    p.hips = g.hips + g.bob * (g.runs ? -high : high);
    float forward = std::abs(toward) > 100 ? -1.0f : 1.0f,
          side = static_cast<float>(exact::sin(radians(toward)));
    float swing =
        static_cast<float>(exact::cos((t - 0.02f) * 2 * 3.14159265358979));  // 1 as the left foot strikes
    float over = static_cast<float>(exact::cos((t - middle) * 2 * 3.14159265358979));  // 1 over the left foot
    p.hips_turn = {g.lean * 0.6f * forward, yaw - g.twist * swing * forward, -g.sway * over + side * -3.0f};
    g.hold(p);
    Vec3 held = p.chest_turn;
    p.chest_turn = {g.lean * (forward > 0 ? 1.0f : 0.25f) + held.x * 0.3f + 1.2f * high,
                    held.y * 0.6f + g.twist * 0.55f * swing * forward, g.sway * 0.35f * over - side * 3.5f};
    p.head_turn = {2.0f, p.chest_turn.y * 0.15f, -side * 1.5f};
    // The gun comes after the chest.
    float late = static_cast<float>(exact::cos((both - 0.16f) * 2 * 3.14159265358979));
    p.grip += Vec3(0.010f * wave(t - middle + 0.18f), (g.runs ? 0.014f : 0.006f) * -late, 0.004f * late);
    p.aim += Vec3(1.8f * late, -g.twist * 0.5f * swing * forward, 1.5f * over) * (g.runs ? 1.4f : 0.7f);
    return p;
}

Gait walk(float toward, float strike) {
    Gait g{1.6f, 1.0f, toward, strike};
    g.hips = 0.915f;
    return g;
}
Gait run(float toward, float strike) {
    Gait g{3.9f, 0.7f, toward, strike};
    g.runs = true;
    g.stance = 0.28f, g.hips = 0.885f, g.bob = 0.026f, g.lift = 0.20f, g.kick = 40, g.heel_off = 56,
    g.heel_strike = -3;
    g.lean = 12, g.sway = 5, g.twist = 9;
    if (std::abs(toward) > 40) g.lift = 0.13f, g.kick = 24, g.lean = 8;
    return g;
}

}  // namespace

std::vector<ClipPtr> make_clips(const Figure& figure) {
    std::vector<ClipPtr> clips;
    auto add = [&](const std::string& name, float length, bool loop, const std::function<Pose(float)>& at) {
        clips.push_back(bake(figure, name, length, loop, at));
    };
    add("Idle", 4, true, [](float t) {
        Pose p = standing();
        float breath = wave(t * 2), shift = wave(t);  // two breaths, once from one leg to the other
        ready(p);
        p.grip += Vec3(0, 0.006f * breath, 0.004f * breath);
        p.chest_turn = {3 - 1.3f * breath, -10 + 1.5f * shift, 0.8f * shift};
        p.head_turn = {4 + 0.8f * breath, -4 + 5 * wave(t + 0.1f), 0};
        p.hips_turn += Vec3(0, 1.5f * shift, 1.6f * shift);
        p.hips += 0.002f * breath;
        p.aim.x += 1.5f * wave(t * 2 - 0.1f);
        return p;
    });
    Gait dash = run(0, 0.15f);
    dash.speed = 5.5f, dash.length = 0.65f, dash.stance = 0.21f, dash.lift = 0.25f, dash.kick = 46,
    dash.lean = 15;
    dash.hold = across;
    add("Run_Gun", dash.length, true, [&](float t) { return step(dash, t); });
    add("Idle_Shoot", 1, true, [](float t) {
        Pose p = braced();
        p.chest_turn.x += 0.5f * wave(t);
        p.grip.y += 0.0025f * wave(t + 0.1f);
        p.aim.x += 0.4f * wave(t + 0.2f);
        return p;
    });
    // Eight ways to go, with the moments at which feet are heard.
    struct Way {
        const char* name;
        float toward, walk, run;  // degrees, phases
    };
    for (const Way& way : {Way{"F", 0, 0.38f, 0.15f},
                           {"FL", 45, 0.38f, 0.47f},
                           {"L", 90, 0.48f, 0.08f},
                           {"BL", 135, 0.2f, 0.13f},
                           {"B", 180, 0.2f, 0.13f},
                           {"BR", -135, 0.2f, 0.47f},
                           {"R", -90, 0.25f, 0.05f},
                           {"FR", -45, 0.38f, 0.43f}}) {
        Gait slow = walk(way.toward, way.walk), fast = run(way.toward, way.run);
        add(std::string("Walk_") + way.name, slow.length, true, [&](float t) { return step(slow, t); });
        add(std::string("Run_") + way.name, fast.length, true, [&](float t) { return step(fast, t); });
    }
    return clips;
}

}  // namespace standin
