// The parts that move against the weapon, and what the hands do with it: reloads, bolts and pumps, the
// knife's strokes, throws. `p` is the share of an action that is done.
#include <algorithm>

#include "game/weapons/viewmodel.h"

namespace game {
namespace {

float ramp(float from, float to, float p) { return smoothstep(from, to, p); }
float hump(float from, float to, float p) { return half_sine(clamp01((p - from) / (to - from))); }
float there_and_back(float from, float to, float back_from, float back_to, float p) {
    return ramp(from, to, p) * (1 - ramp(back_from, back_to, p));
}
float fraction(float x) { return x - std::floor(x); }

constexpr Vec3 kOnKnob{0.02f, -0.03f, 0.02f};  // from it to the wrist's side of the palm
constexpr float kNewMagazine = 0.34f;          // of a reload: the hand comes up with it

}  // namespace

ViewPose Viewmodel::_animate_parts(float dt) {
    if (item_.kind == "knife") return _knife_anim();
    if (item_.kind == "grenade") return _nade_anim(dt);
    Motion m;
    if (weapon.reloading) item_.kind == "shotgun" ? reload_shells(m) : reload_magazine(m);
    check_magazine(m);
    work_action(m);
    item_.mag.put(m.mag);
    if (item_.mag) item_.mag.pivot->set_visible(shows_magazine(m));
    item_.lh.put(m.hand);
    item_.action.put(m.action);
    item_.rh.put(m.bolt_hand);
    if (item_.shell) {
        const float p = weapon.reload_progress();
        item_.shell->set_visible(p > 0.1f && p < 0.82f && push_of_shell() < 0.5f);
    }
    return m.gun;
}

// A reload does not end aiming: the gun sinks out of the line of sight, so that the enemy stays in view.
ViewPose Viewmodel::below_sight(const ViewPose& at_hip) const {
    constexpr ViewPose kAimed{{0.035f, -0.078f, 0}, {-0.02f, 0.12f, -0.35f}};
    return mix(at_hip, kAimed, smoothstep(0, 1, weapon.ads));
}

void Viewmodel::reload_magazine(Motion& m) const {
    const float p = weapon.reload_progress();
    const bool pistol = item_.kind == "pistol";
    const float tilt = there_and_back(0, 0.12f, 0.88f, 1, p);
    m.gun += below_sight({{-0.05f, 0.05f, 0.02f}, Vec3(0.12f, 0.2f, -0.5f) * (pistol ? 0.6f : 1.0f)}) * tilt;
    m.gun.at.y += 0.018f * hump(0.64f, 0.72f, p);

    const float out = ramp(0.12f, 0.24f, p), down = ramp(0.24f, 0.36f, p), back = ramp(0.46f, 0.66f, p);
    m.mag = Vec3(0, lerp(-0.09f * out, -0.32f, down), 0.03f + 0.03f * down) * (1 - back);
    m.mag_hidden = p >= Weapon::MAG_DROP_AT && p < kNewMagazine;
    m.hand = (item_.mag.rest - item_.lh.rest + item_.mag_hold + m.mag) *
             there_and_back(0.06f, 0.15f, 0.7f, 0.8f, p);

    if (item_.kind == "sniper") {
        m.action.z = 0.1f * hump(0.76f, 0.92f, p);
        take_bolt(m, there_and_back(0.68f, 0.76f, 0.92f, 0.99f, p));
    } else if (pistol)
        m.action.z = 0.035f * hump(0.78f, 0.86f, p);
    else
        m.action.z = 0.07f * hump(0.76f, 0.88f, p);
}

// One push for each shell.
void Viewmodel::reload_shells(Motion& m) const {
    const float p = weapon.reload_progress();
    m.gun +=
        below_sight({{-0.02f, 0.01f, 0.03f}, {0.15f, -0.25f, 0.75f}}) * there_and_back(0, 0.12f, 0.88f, 1, p);
    const float push = half_sine(push_of_shell());
    m.hand = Vec3(0.04f, -0.13f + 0.11f * push, 0.2f - 0.06f * push) *
             there_and_back(0.05f, 0.14f, 0.82f, 0.88f, p);
    m.action.z = 0.09f * hump(0.86f, 0.98f, p);
}

// Share of the present push; the shell is home at half of it.
float Viewmodel::push_of_shell() const {
    constexpr float kFirst = 0.14f, kLast = 0.82f;
    const float p = weapon.reload_progress();
    if (p <= kFirst || p >= kLast) return 0;
    return fraction((p - kFirst) / (kLast - kFirst) * float(std::max(weapon._shells_to_load, 1)));
}

void Viewmodel::check_magazine(Motion& m) const {
    if (weapon.inspect_t <= 0 || weapon.reloading || !item_.mag) return;
    const float u = 1 - weapon.inspect_t / Handling::INSPECT_TIME;
    m.mag += Vec3(0, -0.035f, 0.006f) * hump(0.76f, 0.87f, u);
    m.hand += (item_.mag.rest - item_.lh.rest + item_.mag_hold + m.mag) *
              there_and_back(0.67f, 0.74f, 0.9f, 0.96f, u);
}

void Viewmodel::work_action(Motion& m) const {
    const WeaponDef& def = weapon.def;
    const bool shotgun = item_.kind == "shotgun", by_hand = (shotgun || item_.kind == "sniper") && !def.semi;
    if (by_hand && !weapon.reloading && weapon.fire_cooldown > 0 && weapon.ammo > 0) {
        const float p = 1 - weapon.fire_cooldown * def.rpm / 60;
        m.action.z += 0.09f * hump(0.2f, 0.8f, p);
        m.gun.turn.z += 0.12f * hump(0.15f, 0.85f, p);
        take_bolt(m, there_and_back(0.04f, 0.2f, 0.8f, 0.96f, p));
    }
    if (item_.kind == "pistol" || def.semi) m.action.z += 0.35f * weapon.kick.value;
    if (shotgun && !def.semi) m.hand += m.action;
    // Aimed along the barrel from above the pump, the hand below it would stand in the view.
    constexpr float kSinks = 0.08f;  // [m]
    if (aims_from_halfway() && !weapon.reloading) m.hand.y -= kSinks * weapon.ads;
}

// The right hand leaves the trigger for the bolt and comes back.
void Viewmodel::take_bolt(Motion& m, float share) const {
    if (item_.rh)
        m.bolt_hand = (item_.action.rest + m.action + item_.bolt_knob - item_.rh.rest + kOnKnob) * share;
}

bool Viewmodel::shows_magazine(const Motion& m) const {
    if (weapon.def.rocket)  // the rocket in the barrel
        return weapon.reloading ? weapon.reload_progress() >= kNewMagazine : weapon.ammo > 0;
    if (item_.mag_spare) return !m.mag_hidden && glm::length(m.mag) > 0.01f;
    return !m.mag_hidden;
}

// --- knife -------------------------------------------------------------------------------------------------

ViewPose Viewmodel::_knife_anim() const {
    if (weapon._melee_t <= 0) return {};
    const float p = 1 - weapon._melee_t / weapon._melee_total;
    if (weapon._melee_heavy) {
        const float back = there_and_back(0, 0.36f, 0.38f, 0.47f, p),
                    stab = there_and_back(0.37f, 0.47f, 0.62f, 1, p);
        return ViewPose{{0.04f, 0.05f, 0.13f}, {0.45f, -0.25f, 0.35f}} * back +
               ViewPose{{-0.1f, 0.06f, -0.3f}, {-0.1f, 0.3f, -0.1f}} * stab;
    }
    const float k = float(weapon._slash_dir);
    const ViewPose from{{0.1f * k, 0.11f, 0.05f}, {0.25f, -0.7f * k, -1.05f * k}};
    const ViewPose to{{-0.3f * k, -0.1f, -0.2f}, {-0.45f, 1.05f * k, 0.75f * k}};
    return mix(from, to, ramp(0.16f, 0.38f, p)) * there_and_back(0, 0.16f, 0.55f, 1, p);
}

// --- grenades ----------------------------------------------------------------------------------------------

ViewPose Viewmodel::_nade_anim(float dt) {
    auto overhand = [](float power) { return power > 0.7f; };
    if (item_.grenade) item_.grenade->set_visible(!weapon.hand_empty);
    gait_.cook = toward(gait_.cook, weapon._cook_on ? 1 : 0, 6 * dt);
    if (weapon.throw_timer <= 0) {
        const ViewPose above{{0, 0.03f, -0.01f}, {0.2f, 0.03f, -0.1f}},
            below{{-0.02f, -0.03f, 0}, {-0.2f, 0, 0.04f}};
        return (overhand(weapon._cook_power) ? above : below) * gait_.cook;
    }
    const float p = 1 - weapon.throw_timer / Handling::THROW_TIME;
    const float back = there_and_back(0, 0.32f, 0.32f, 0.42f, p),
                ahead = there_and_back(0.26f, 0.4f, 0.45f, 0.8f, p);
    ViewPose it;
    if (overhand(weapon._throw_power))
        it = ViewPose{{0.06f, 0.13f, 0.17f}, {0.95f, 0.1f, -0.35f}} * back +
             ViewPose{{-0.1f, -0.02f, -0.32f}, {-0.8f, 0.15f, 0.25f}} * ahead;
    else
        it = ViewPose{{0.02f, -0.12f, 0.12f}, {-0.7f, 0, 0.1f}} * back +
             ViewPose{{-0.06f, 0.05f, -0.28f}, {0.55f, 0.1f, -0.1f}} * ahead;
    it.at.y -= 0.3f * ramp(0.4f, 0.55f, p);  // the empty hand sinks
    return it;
}

}  // namespace game
