// The trigger, the shot, its spread and its kick.
#include <algorithm>

#include "engine/input/input.h"
#include "game/core/career/battle_pass.h"
#include "game/core/input_setup.h"
#include "game/core/sound/sfx.h"
#include "game/shared/bodies.h"
#include "game/shared/events.h"
#include "game/shared/fighter.h"
#include "game/shared/luck.h"
#include "game/shared/touch.h"
#include "game/weapons/combat.h"
#include "game/weapons/fire_rate.h"
#include "game/weapons/grenade.h"
#include "game/weapons/weapon.h"

namespace game {
namespace {

constexpr float kCrouched = 0.65f, kProne = 0.4f;  // stance: factors on recoil
constexpr float kAimed = 0.9f, kTouch = 0.45f;
constexpr int kFreeShots = 3, kFullShots = 12;  // of a burst: no extra spread yet, then until it is full
constexpr float kBurstSpread = 0.014f;          // [rad]
constexpr float kMostKick = 0.16f;
constexpr float kFlashTime = 0.04f, kRackAfter = 0.38f;  // [s]

}  // namespace

// A click counts for a moment: it may come while the weapon is still on its way up, or its last shot not over. The
// button of a grenade counts as long as it is down. What was meant for another weapon, or before the hands were full,
// is forgotten.
void Weapon::mind_buttons(bool may_attack, float dt) {
    constexpr float kCounts = 0.25f, kSpare = 0.05f;  // [s]; after the weapon is up
    const Input& input = Input::of_current();
    const int64_t step = game().step_number();
    const bool was_paused = step != pull_.step + 1,
               takes = may_attack && !reloading && _throw_pending.empty();
    const bool stays = is_holding_grenade() && input.pressed(pull_.button);
    if (!takes || was_paused || (!stays && countdown(pull_.counts, dt))) forget_pull();
    pull_.step = step;
    for (std::string_view button : {"ads", "fire"})
        if (takes && input.just_pressed(button) && (button == "fire" || !is_gun()))
            pull_ = {std::max(kCounts, ready_in() + kSpare), true, step, button};
}

float Weapon::ready_in() const {
    if (is_gun()) return std::max(swap_timer, sprint_block);
    // The next grenade comes up after the throw.
    return throw_timer > 0 ? throw_timer + SWAP_TIME : swap_timer;
}

void Weapon::process_gun(bool may_attack) {
    const Input& input = Input::of_current();
    if (input.just_pressed("fire_mode") && def.automatic) {
        GunSlot& gun = *gun_in(current);
        gun.semi = !gun.semi;
        _play_fx(Sfx::stream("recarga/seco"), -10);
    }
    if (std::exchange(reload_due_, false)) return start_reload();
    const bool held = may_attack && is_auto() && input.pressed("fire");
    if ((!held && !pull_.due) || fire_cooldown > kCountdownEnd || sprint_block > 0) return;
    const bool pulled = std::exchange(pull_.due, false);
    if (ammo > 0) return fire();
    if (pulled && reserve() == 0) _play_fx(Sfx::stream("recarga/seco"), -6);
    start_reload();
}

void Weapon::fire() {
    --ammo;
    fire_cooldown = next_shot(fire_cooldown, shot_interval(def));
    ++shots_fired;
    holder().last_shot_time = holder().time;
    holder().drop_spawn_shield();
    GameInputSounds::vibrate(0.25f, 0.1f + def.recoil, 0.07f);
    _barrel_glow = std::min(_barrel_glow + 0.035f, 1.0f);
    const Transform eye = camera.world();  // the kick must not move this shot
    const float spread = current_spread();
    flash();
    shot_player_->pitch = luck(0.95f, 1.05f);
    shot_player_->play();
    rack_later();
    kick_back();
    // Last, since a kill may put another weapon into the hand.
    def.rocket ? fire_rocket(eye, spread) : fire_bullets(eye, spread);
}

Vec3 Weapon::scattered(const Transform& eye, float spread) {
    const float up = luck(-spread, spread);
    const float side = luck(-spread, spread);
    const Vec3 right = normalise(eye.basis[0]), above = normalise(eye.basis[1]);
    return normalise(about_axis(above, side) * about_axis(right, up) * -eye.basis[2]);
}

void Weapon::fire_rocket(const Transform& eye, float spread) {
    const Vec3 direction = scattered(eye, spread),
               start = before_walls(eye.origin, eye.origin + direction * 0.9f, ~collision::cover);
    Grenade::rocket(holder(), start, direction);
    Events::current().shot({holder(), {}});
}

// Close to a wall the muzzle would stand behind it.
Vec3 Weapon::before_walls(Vec3 eye, Vec3 start, BodyLayers solid) const {
    constexpr float kRadius = 0.08f;
    return lerp(
        eye, start,
        PhysicsWorld::of_current().sweep_sphere(eye, start, kRadius, {.mask = solid, .self = &holder()}));
}

void Weapon::fire_bullets(const Transform& eye, float spread) {
    std::vector<Vec3> directions;
    for (int pellet = 0; pellet < def.pellets; ++pellet) directions.push_back(scattered(eye, spread));
    const Damage damage = damage_;
    bool told = false;
    const std::vector<ShotResult> shots =
        Combat::fire({.shooter = holder(), .eye = eye.origin, .directions = directions}, damage);
    if (model && !is_scoped()) {
        std::vector<Vec3> ends;
        for (size_t i = 0; i < std::min(shots.size(), Volley::TRACERS); ++i) ends.push_back(shots[i].end);
        model->trace(std::move(ends), BattlePass::gear("tiro"));
    }
    for (const ShotResult& shot : shots) {
        const DamageResult& result = shot.result ? shot.result : shot.pierced;
        if (!result) continue;
        if (!std::exchange(told, true) && !result.downed) hit_player_->play();
        hit_confirmed(result.killed, result.headshot);
    }
}

void Weapon::flash() {
    if (!def.silenced) _flash_timer = kFlashTime;
    if (model) model->shot();
}

// A pump or bolt brings up the next round.
void Weapon::rack_later() {
    const bool pump = def.model == "shotgun";
    if (ammo == 0 || def.semi || (!pump && def.model != "sniper")) return;
    after(*this, kRackAfter, [this, pump, gun = def.id] {
        if (reloading || def.id != gun) return;
        _play_fx(pump ? _reload_sfx("bomba") : Sfx::stream("recarga/bomba"), -7, pump ? 1 : 1.2f);
    });
}

// --- spread and recoil -------------------------------------------------------------------------------------

float Weapon::stance_recoil() const {
    return holder().is_prone ? kProne : holder().is_crouching ? kCrouched : 1;
}

float Weapon::current_spread() const {
    const Fighter& f = holder();
    const float stance = stance_recoil();
    float spread = (lerp(def.hip_spread, def.ads_spread, ads) + bloom) * lerp(1, stance, 0.6f);
    spread += glm::length(flat(f.velocity)) * 0.002f * (1 - 0.8f * ads);
    if (!f.is_on_floor()) spread += 0.03f * (1 - 0.5f * ads);
    if (def.automatic)
        spread +=
            clamp01(float(shots_fired - kFreeShots) / kFullShots) * kBurstSpread * lerp(1, stance, 0.5f);
    return spread;
}

Weapon::Kick Weapon::recoil_step(const WeaponDef& def, int shot) {
    if (def.pattern.empty()) return {def.recoil, 0};
    const float floor = shot > 3 ? def.recoil_floor : 0, n = static_cast<float>(shot);
    auto kick = [&](float up, float side) {
        return Kick{def.recoil * std::max(up, floor), def.recoil_h * side};
    };
    if (n >= def.pattern.back().shot) return kick(def.pattern.back().up, def.pattern.back().side);
    size_t next = 0;
    while (def.pattern[next].shot < n) ++next;
    const SprayPoint &b = def.pattern[next], &a = def.pattern[next ? next - 1 : 0];
    const float t = b.shot > a.shot ? (n - a.shot) / (b.shot - a.shot) : 0;
    return kick(lerp(a.up, b.up, t), lerp(a.side, b.side, t));
}

void Weapon::kick_back() {
    const Kick step = recoil_step(def, shots_fired);
    const float up = step.up * luck(0.86f, 1.16f);
    const float wild = def.pattern.empty() ? 0.5f : 0.3f + 0.85f * clamp01(float(shots_fired - 2) / 10);
    const float left = -step.right + luck(-def.recoil_h, def.recoil_h) * wild;
    const float factor = lerp(1, kAimed, ads) * stance_recoil() * (touch_wanted() ? kTouch : 1);
    player.add_recoil(up * factor, left * factor, def.recoil_keep);

    kick.value = std::min(kick.value + 0.03f + 1.2f * up, kMostKick);
    kick.speed = std::max(kick.speed, 0.0f);
    _heat = std::min(_heat + 1, 30.0f);
    bloom = std::min(bloom + 0.3f * up * (1 - 0.8f * ads), 0.05f);
}

void Weapon::puppet_shot() {
    if (!gun_in_hand()) return;
    fire_cooldown = 60 / def.rpm;
    ++shots_fired;
    ammo = std::max(ammo - 1, 0);
    flash();
    kick.value = std::min(kick.value + 0.03f + 1.2f * recoil_step(def, shots_fired).up, kMostKick);
    kick.speed = std::max(kick.speed, 0.0f);
    _heat = std::min(_heat + 1, 30.0f);
}

}  // namespace game
