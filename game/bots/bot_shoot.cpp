// When a bot pulls the trigger, and how well it aims: badly at first, better the longer it follows one enemy.
#include <algorithm>

#include "game/bots/bot.h"
#include "game/shared/events.h"
#include "game/shared/luck.h"
#include "game/weapons/combat.h"
#include "game/weapons/fire_rate.h"
#include "game/weapons/grenade.h"
#include "game/weapons/sight.h"

namespace game {

// --- the magazine ------------------------------------------------------------------------------------------

void Bot::reload() { gun_.reload = def->reload; }

// In its cover a bot fills the magazine, but not for a few rounds while the enemy may come round the corner.
void Bot::fill_up() {
    constexpr float kCloseBy = 4;  // [s] since the bot last knew of the enemy
    const int enough = _target ? def->mag / 5 : since_threat() < kCloseBy ? def->mag / 2 : def->mag;
    if (gun_.reload <= 0 && ammo < enough) reload();
}

// An enemy comes into sight: whoever has rounds left lets the magazine be and takes the gun up again.
void Bot::drop_reload() {
    constexpr float kTakesUp = 0.6f;  // [s]
    if (gun_.reload <= kTakesUp || ammo <= def->mag / 3) return;
    gun_.reload = 0;
    eyes_.reaction += kTakesUp;
}

// --- the trigger -------------------------------------------------------------------------------------------

// Far bots take fewer, longer steps. Fire every shot due in one, or only bots near a camera would shoot at full
// rate.
void Bot::_combat(float dt, float distance) {
    constexpr float kPart = 1.0f / 30;  // [s]
    for (float left = dt; left > kCountdownEnd && _target && alive; left -= kPart)
        take_shot(std::min(left, kPart), distance);
}

void Bot::take_shot(float dt, float distance) {
    eyes_.track_time += dt;
    gun_.fire_cd -= dt;
    const bool ready = eyes_.track_time >= eyes_.reaction;
    if (!gg_special.empty()) {
        if (ready) _combat_special(distance);
        return;
    }
    if (gun_.reload > 0 || !ready) return;
    if (gun_.burst_pause > 0) {
        gun_.burst_pause -= dt;
        return;
    }
    if (gun_.fire_cd > kCountdownEnd) return;
    if (ammo <= 0) return reload();
    if (may_shoot(distance) && faces(_target->world_position())) _shoot(distance);
}

bool Bot::in_reach(float distance) const {
    return is_sniper() || distance <= std::max(1.6f * def->range_far, habits().reach);
}

bool Bot::may_shoot(float distance) const {
    return gun_.reload <= 0 && eyes_.track_time >= eyes_.reaction && in_reach(distance);
}

// No bullet leaves before the body has turned.
bool Bot::faces(Vec3 place) const {
    constexpr float kAim = 0.9f;  // cosine
    const Vec3 way = _flat_to(place);
    return way == Vec3(0) || glm::dot(forward(), way) > kAim;
}

void Bot::_shoot(float distance) {
    --ammo;
    gun_.fire_cd = next_shot(gun_.fire_cd, shot_interval(*def) * (def->automatic ? 1 : 1.5f));
    burst_rhythm();
    last_shot_time = time;
    drop_spawn_shield();
    const Vec3 aim = aimed_at(*_target, distance);
    gun_.flash = BotBody::FLASH_TIME;
    body->shot(def->recoil, look_tiro, luck(-kPi, kPi));
    _play_shot();
    // Last, since a kill may end the round and give the bot another gun.
    def->rocket ? fire_rocket(aim) : fire_bullets(aim);
}

// The machine that plays the fighter has fired; here its shot is only seen and heard.
void Bot::puppet_fire(std::span<const Vec3> ends) {
    if (!alive) return;
    last_shot_time = time;
    drop_spawn_shield();
    if (!ends.empty()) replica.shoots_at(ends.front());
    _play_shot();
    gun_.flash = BotBody::FLASH_TIME;
    body->shot(def->recoil, look_tiro, luck(-kPi, kPi));
    after(*this, 0.05f, [this] { body->hide_flash(); });
    Combat::show_shot(*this, body->muzzle(), ends, look_tiro);
    if (!ends.empty()) _near_miss(eye_point(), ends.front());
}

void Bot::burst_rhythm() {
    constexpr float kTame = 0.03f;  // recoil below which bursts are longer
    ++gun_.burst_shots;
    if (--gun_.burst_left > 0) return;
    gun_.burst_left = game().fx_rng.whole(3, def->recoil < kTame ? 9 : 6);
    gun_.burst_pause = luck(0.25f, 0.6f);
    gun_.burst_shots = 0;
}

Vec3 Bot::aimed_at(const Fighter& it, float distance) {
    const Vec3 chest = *it.get_aim_point();
    // Over low cover the head is all there is to hit.
    const bool at_head = chance(0.12f + 0.15f * skill) || !Sight::sees_at(*this, it, chest);
    const Vec3 aim = at_head ? *it.get_head_point() : chest;

    const float settled = clamp01(eyes_.track_time / 1.5f);
    float error =
        lerp(1.1f, 0.22f, settled) * std::clamp(distance / 20, 0.4f, 3.0f) * lerp(1.4f, 0.6f, skill);
    error += 0.06f * glm::length(flat(it.velocity));
    error += float(gun_.burst_shots) * def->recoil * distance * 0.19f * lerp(1.3f, 0.6f, skill);
    if (distance > 30) error /= 1 + 0.12f * float(std::max(WeaponData::optic_zoom(optic) - 1, 0));

    Rng& rng = game().fx_rng;
    const float x = float(rng.normal()), y = 0.7f * float(rng.normal()), z = float(rng.normal());
    return aim + Vec3(x, y, z) * (error / 2) + Vec3(0, Combat::drop_at(damage_, distance), 0);
}

// Aims at the feet: a rocket that misses still bursts beside its target.
void Bot::fire_rocket(Vec3 aim) {
    const Vec3 chest = *_target->get_aim_point();
    const Vec3 at = _target->world_position() + Vec3(0, 0.2f, 0) + (aim - chest);
    const Vec3 way = normalise(at - eye_point());
    Grenade::rocket(*this, eye_point() + way * 0.9f, way);
    Events::current().shot({*this, {}});
}

void Bot::fire_bullets(Vec3 aim) {
    constexpr size_t kTracers = 2;
    const Vec3 eye = eye_point(), way = normalise(aim - eye), across = right();
    std::vector<Vec3> directions;
    for (int pellet = 0; pellet < def->pellets; ++pellet) {
        Vec3 direction = way;
        if (def->pellets > 1) {
            const float turn = luck(-def->ads_spread, def->ads_spread);
            const float up = luck(-def->ads_spread, def->ads_spread);
            direction = about_axis(across, up) * (from_yaw(turn) * way);
        }
        directions.push_back(direction);
    }
    const auto shots = Combat::fire({*this, eye, directions, body->muzzle(), look_tiro, kTracers}, damage_);
    _near_miss(eye, shots.front().end);
}

}  // namespace game
