// Where the weapon is held, every frame: a target from the legs and the hands, a damped spring toward it, and
// the kick on top.
#include <algorithm>

#include "game/player/body/player_rules.h"
#include "game/weapons/viewmodel.h"

namespace game {

// A puppet's holder is carried along and never stands by itself.
static bool stands(const Weapon& weapon) {
    constexpr float kSteady = 2.5f;  // [m/s] up or down
    const Fighter& f = weapon.player.fighter();
    return weapon.puppet ? std::abs(f.velocity.y) < kSteady : f.is_on_floor();
}

void Viewmodel::_update_pose(float dt) {
    ViewPose target = carried(dt);
    jolts();
    target += busy();
    target += _animate_parts(dt);
    target += inspected();
    if (!ready_) {
        ready_ = true;
        now_ = target;
        speed_ = {};
    }
    if (weapon._melee_t > 0 || weapon.throw_timer > 0)
        _spring_pose(target, 34, 1, dt);
    else
        _spring_pose(target, lerp(16, 22, weapon.ads), lerp(0.72f, 0.95f, weapon.ads), dt);

    const float kick = weapon.kick.value, tip = 1.5f * kick * (1 - 0.8f * weapon.ads);
    const float sight = weapon.is_gun() ? item_.sight.z * weapon.ads : 0;  // aimed, the muzzle tips about it
    set_position(now_.at + Vec3(0, tip * sight, kick * lerp(1, 0.5f, weapon.ads)));
    set_rotation(now_.turn + Vec3(tip, 0, 0));
    // The shoulders are the body's: they stay while the hands follow the weapon. Behind the sights of a long gun they
    // sink, or the right elbow would stand in a corner of the view.
    constexpr float kElbow = 0.16f;  // [m] lower
    Transform arms = item_.arms_base;
    if (weapon.is_gun() && item_.kind != "pistol") arms.origin.y -= kElbow * weapon.ads;
    if (item_.arms) FPArms::place(*item_.arms, local().inverse() * arms);
}

// The rate is that of the spring's swing in rad/s; damping 1 just doesn't overshoot.
void Viewmodel::_spring_pose(const ViewPose& target, float rate, float damping, float dt) {
    constexpr float kMost = 0.1f, kSubstep = 1 / 120.0f;  // [s]
    dt = std::min(dt, kMost);
    const int steps = std::max(int(std::ceil(dt / kSubstep - 1e-3f)), 1);
    const float h = dt / float(steps), pull = rate * rate, drag = 2 * damping * rate;
    for (int i = 0; i < steps; ++i) {
        speed_ += ((target + now_ * -1) * pull + speed_ * -drag) * h;
        now_ += speed_ * h;
    }
}

// --- carried along -----------------------------------------------------------------------------------------

ViewPose Viewmodel::carried(float dt) {
    const Fighter& f = holder();
    const WeaponHolder& legs = weapon.player;
    const float ads = weapon.ads, aim_hump = std::sin(kPi * ads);
    const bool on_floor = stands(weapon);
    const Vec3 speed = glm::transpose(f.world().basis) * f.velocity;
    const float sine = std::sin(0.5f * legs.bob_t), cosine = std::cos(0.5f * legs.bob_t),
                step = cosine * cosine;

    gait_.sprint = toward(gait_.sprint, legs.is_sprinting && !legs.is_tac_sprinting ? 1 : 0, 6 * dt);
    gait_.tac = toward(gait_.tac, legs.is_tac_sprinting ? 1 : 0, 6 * dt);
    gait_.slide = toward(gait_.slide, f.state == MoveState::SLIDING ? 1 : 0, 7 * dt);

    ViewPose it{lerp(item_.hip, item_.ads, smoothstep(0, 1, ads)), Vec3(0)};
    it += {{0, -0.012f * aim_hump, 0}, {0, 0, 0.035f * aim_hump}};

    if (on_floor && f.state == MoveState::NORMAL) {
        const float share =
            std::clamp(glm::length(flat(f.velocity)) / PlayerRules::SPRINT_SPEED, 0.0f, 1.2f) *
            (1 - 0.9f * ads);
        it += ViewPose{{0.012f * sine, -0.014f * step, 0}, {0, 0, 0.02f * sine}} * share;
    }

    gait_.strafe +=
        (std::clamp(speed.x / PlayerRules::SPRINT_SPEED, -1.0f, 1.0f) - gait_.strafe) * ease(8, dt);
    it.at.x -= 0.012f * gait_.strafe * (1 - 0.8f * ads);
    it.turn.z -= 0.09f * gait_.strafe * (1 - 0.75f * ads);
    it.at.z += std::clamp(-0.0035f * speed.z, -0.022f, 0.022f) * (1 - 0.85f * ads);

    const ViewPose sprint{SPRINT_POS + Vec3(0.05f * sine, -0.04f * step, 0),
                          {-0.32f + 0.12f * step, 0.5f + 0.12f * sine, 0.38f + 0.15f * sine}};
    const ViewPose tac{SPRINT_POS + Vec3(0.02f + 0.04f * sine, 0.06f - 0.05f * step, 0.05f),
                       {0.85f + 0.15f * step, 0.25f, 0.3f + 0.12f * sine}};
    it = mix(it, sprint, smoothstep(0, 1, gait_.sprint));
    it = mix(it, tac, smoothstep(0, 1, gait_.tac));
    it += ViewPose{{-0.035f, -0.015f, 0.035f}, {0.06f, 0.22f, 0.42f}} *
          (smoothstep(0, 1, gait_.slide) * (1 - 0.8f * ads));

    if (!on_floor) {
        const float rise = f.velocity.y, free = 1 - 0.8f * ads;
        it.at.y -= std::clamp(0.006f * rise, -0.05f, 0.05f) * free;
        it.turn.x += std::clamp(0.012f * rise, -0.11f, 0.11f) * free;
    }
    it.at.y += 0.003f * std::sin(1.6f * f.time) * (1 - ads);  // breath

    gait_.sway *= 1 - ease(9, dt);
    const Vec2 sway = gait_.sway;
    it += ViewPose{{-0.0005f * sway.x, 0.0005f * sway.y, 0},
                   {0.0015f * sway.y, -0.0018f * sway.x, -0.0012f * sway.x}} *
          (1 - 0.75f * ads);

    // Aimed, the gun points where the bullet goes, and its mark stays there.
    if (weapon.is_gun()) {
        const float aimed = smoothstep(0.7f, 1, ads);
        it.turn *= Vec3(1 - aimed, 1 - aimed, 1);
        const Vec3 off = it.at + from_euler(it.turn) * item_.sight;
        it.at -= Vec3(off.x, off.y, 0) * aimed;
    }
    return it;
}

void Viewmodel::jolts() {
    const Fighter& f = holder();
    const float free = 1 - weapon.ads;  // the eye stays behind the sight
    const bool on_floor = stands(weapon);
    if (on_floor && !gait_.on_floor) {
        const float fall = clamp01(-gait_.rise / 10);
        speed_ += ViewPose{{0, -0.95f, 0}, {-2.4f, 0, 0}} * (fall * free);
    } else if (!on_floor && gait_.on_floor && f.velocity.y > 1) {
        speed_ += ViewPose{{0, -0.4f, 0}, {-1, 0, 0}} * free;
    }
    gait_.on_floor = on_floor;
    gait_.rise = f.velocity.y;

    if (f.is_crouching != gait_.crouching) {
        const ViewPose down{{0, -0.35f, 0}, {0, 0, 0.7f}}, up{{0, 0.28f, 0}, {0, 0, -0.5f}};
        speed_ += (f.is_crouching ? down : up) * free;
    }
    gait_.crouching = f.is_crouching;
}

// --- out of the way ----------------------------------------------------------------------------------------

ViewPose Viewmodel::busy() {
    ViewPose it;
    const float left = weapon.swap_timer;
    if (left > gait_.swap + 0.001f && ready_) {  // another thing is in hand: it comes up from below
        now_ += {{0.04f, -0.26f, 0}, {-0.52f, 0, 0.2f}};
        speed_ = {};
    }
    gait_.swap = left;
    if (left > 0) {
        const float low = smoothstep(0, Handling::SWAP_TIME, left);
        it += ViewPose{{0.04f, -0.3f, 0}, {-0.6f, 0, 0.22f}} * low;
    }
    if (hands_.busy()) it += {{0, -0.6f, 0}, {-0.9f, 0, 0}};
    return it;
}

// Turned to the face, then over to its other side, then back for a look at the magazine.
ViewPose Viewmodel::inspected() const {
    if (weapon.inspect_t <= 0) return {};
    const float u = 1 - weapon.inspect_t / Handling::INSPECT_TIME;
    const float shown = smoothstep(0, 0.1f, u) * (1 - smoothstep(0.92f, 1, u));
    const float side = smoothstep(0.36f, 0.54f, u), check = smoothstep(0.64f, 0.74f, u);
    const Vec3 first{0.36f, 0.55f, 0.5f}, other{0.2f, -0.5f, -0.42f}, magazine{0.12f, 0.22f, -0.42f};
    const Vec3 idle{0.03f * std::sin(4 * kPi * u), 0.03f * std::cos(3 * kPi * u), 0};
    return ViewPose{lerp(Vec3(-0.08f, 0.075f, -0.07f), Vec3(-0.06f, 0.05f, -0.08f), check),
                    lerp(lerp(first, other, side), magazine, check) + idle} *
           shown;
}

}  // namespace game
