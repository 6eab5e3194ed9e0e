// Aiming: how long it takes, how near it brings things, and the breath that moves a scope.
#include <algorithm>

#include "game/core/settings.h"
#include "game/shared/luck.h"
#include "game/weapons/combat.h"
#include "game/weapons/weapon.h"

namespace game {
namespace {
constexpr float kRested = 2.4f;    // [s] of breath that end being out of it
constexpr int kZoomingOptic = 2;   // from here on it magnifies
constexpr float kScopedBase = 70;  // degrees that a scope divides, at the default setting
constexpr float kDefaultFov = 80;  // of the setting
}  // namespace

// --- aiming ------------------------------------------------------------------------------------------------

void Weapon::aim(float target, bool wanted, float dt) {
    const float before = ads;
    // The step is a share of the whole way, so going from 0 to 1 takes ads_time() seconds.
    ads = toward(ads, target, dt / ads_time());
    // Sounds on the way up through 0.3 only, once per crossing, and not while the sights are being
    // lowered.
    if (wanted && before <= 0.3f && ads > 0.3f && WeaponData::optic_zoom(optic) >= kZoomingOptic)
        _scope_audio();
}

void Weapon::_scope_audio() {
    if (!zoom_player_->sound) return;
    zoom_player_->pitch = luck(0.95f, 1.05f);
    zoom_player_->play();
}

float Weapon::ads_time() const {
    // Each step of zoom above 1 adds 4 %: a zoom of 4 takes 12 % longer. The max keeps lower
    // values from shortening it.
    return def.ads_time * (1 + 0.04f * float(std::max(WeaponData::optic_zoom(optic) - 1, 0)));
}

float Weapon::ads_fov() const {
    const float wide = GameSettings::cam_fov() / GameSettings::cam_fov(kDefaultFov);
    // The 8x is the one whose zoom the player steps; the others have a fixed one.
    const int zoom = optic == "8x" ? scope_zoom : WeaponData::optic_zoom(optic);
    if (!is_gun() || zoom < kZoomingOptic) return (def.model == "sniper" ? 55 : def.ads_fov) * wide;
    // Divides the tangent of the half angle, not the angle, so that things grow by the zoom on the
    // screen. At 70 degrees and zoom 4, tan 35 = 0.70 becomes 0.175, which gives about 19.9
    // degrees and not 17.5.
    return degrees(2 * std::atan(std::tan(radians(kScopedBase * wide) / 2) / float(zoom)));
}

bool Weapon::can_scope_zoom() const { return is_gun() && optic == "8x" && ads > 0.5f; }

void Weapon::scope_zoom_step(int direction, bool round) {
    int next = scope_zoom + direction;
    // Wraps upward only; a step below the least is held there by the clamp, and a step that
    // changes nothing makes no tick.
    if (round && next > SCOPE_ZOOM_MAX) next = SCOPE_ZOOM_MIN;
    const int before = std::exchange(scope_zoom, std::clamp(next, SCOPE_ZOOM_MIN, SCOPE_ZOOM_MAX));
    if (scope_zoom != before) _play_fx(Combat::tick_sound(), -20, 1.5f);
}

// --- breath ------------------------------------------------------------------------------------------------

bool Weapon::uses_breath() const { return is_scoped() && def.model == "sniper"; }

void Weapon::_update_breath(float dt) {
    const bool applies = uses_breath() && holder().alive, wants = player._pressed("sprint");
    holding_breath = applies && wants && !breath_tired && breath > 0;
    if (holding_breath) {
        breath = std::max(breath - dt, 0.0f);
        // Running out sets a lock: holding is refused until the breath is back at kRested and the
        // key has been let go. At 0.6 a second that takes 4 s from nothing. kRested must not
        // exceed BREATH_HOLD, or the lock would never open.
        breath_tired = breath == 0;
    } else {
        breath = std::min(breath + dt * (breath_tired ? 0.6f : 1), BREATH_HOLD);
        if (breath >= kRested && !wants) breath_tired = false;
    }

    // The clock is summed up step by step, so a change of pace bends the curve without a jump.
    sway_.clock += dt * (breath_tired ? 1.6f : 1);
    float amplitude = 0;  // [rad]
    if (applies && !holding_breath)
        amplitude = (0.0018f + 0.0009f * float(WeaponData::optic_zoom(optic))) *
                    lerp(1, stance_recoil(), 0.7f) * (breath_tired ? 1.7f : 1);
    const float t = sway_.clock;
    const Vec2 target = Vec2(std::sin(0.8f * t) + 0.35f * std::sin(2.1f * t + 0.7f),
                             0.8f * std::sin(1.25f * t + 1) + 0.3f * std::cos(2.6f * t)) *
                        amplitude;
    // Only the change of the sway is added to the aim, so the player's own turning is kept. With
    // the amplitude at 0 the offset eases back, faster while the breath is held, and takes its
    // share out of the aim again.
    const Vec2 moved = (target - sway_.now) * ease(holding_breath ? 12 : 5, dt);
    if (amplitude == 0 && glm::length(sway_.now) < 1e-6f) return;
    sway_.now += moved;

    // It moves the aim itself, not just the picture.
    constexpr float kSteepest = radians(89);
    Placed& head = player.head();
    head.set_pitch(std::clamp(head.rotation().x + moved.y, -kSteepest, kSteepest));
    holder().set_yaw(holder().rotation().y + moved.x);
}

}  // namespace game
