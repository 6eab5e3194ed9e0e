// Harm and death, and the ways out of play and back.
#include <algorithm>

#include "game/core/career/progress.h"
#include "game/core/input_setup.h"
#include "game/player/body/skin_model.h"
#include "game/player/player.h"
#include "game/player/player_sky.h"
#include "game/shared/cameras.h"
#include "game/shared/events.h"
#include "game/shared/luck.h"
#include "game/shared/mode.h"
#include "game/shared/network.h"
#include "game/weapons/combat.h"
#include "game/weapons/weapon.h"

namespace game {

// Nobody falls after the end: neither the sea nor fire takes a victory back.
static bool is_over() { return Mode::current().state == Mode::State::ENDED; }

// Takes harm, carries out death and brings the player back to life. A hit passes through zone,
// armour split and wear; if no health is left, the player goes down wounded or, where that is
// refused, dies. Players who are dead, shielded or in the first grace of a wound lose nothing, nor
// does anyone once the match has ended. Death and wounding share the clearing of activities, and a
// respawn must undo what death switched off: collisions, the visible body, the lowered head and
// the timers.
DamageResult Player::take_damage(float amount, Vec3 at, Object* attacker, const Damage& damage) {
    if (!alive || is_over() || is_shielded() || (downed && wounded_.grace > 0)) return {};

    const Shape shape = shape_of(*this);
    Zone zone = damage.force_zone;
    if (zone == Zone::none)
        zone = shape.upright() ? Combat::hit_zone(at, eye_point(), feet(), feet().y + shape.hips)
                               : Combat::bent_zone(at, eye_point(), *this);
    DamageResult result{.hurt = true, .headshot = zone == Zone::cabeca, .zone = zone};

    const ArmorSplit split = Combat::split_damage(amount, zone, damage, armor, max_health);
    // Reckoned before wear_down, while health and armour are still whole: with 30 and 20 left, a
    // blow of 9999 counts as 50 in the attacker's sum.
    const float lost = std::min(split.total, health + armor);  // a car takes more than there is
    const bool breaks = Combat::wear_down(*this, split, damage);
    since_damage = 0;
    if (auto* from = dynamic_cast<Placed*>(attacker); from && !damage.storm) feel_hit(*from, lost);
    if (breaks) Events::current().armor_broken({*this, attacker, split.total});
    if (health > 0) return result;

    wounded_.by = attacker;
    if (try_go_down(damage)) {
        Events::current().downed({*this, attacker, split.total});
        result.downed = true;
    } else {
        die(attacker, result.headshot, damage);
        result.killed = true;
    }
    return result;
}

void Player::feel_hit(Placed& attacker, float amount) {
    taken[&attacker] += amount;
    GameInputSounds::vibrate(0.4f, std::clamp(amount / 40, 0.25f, 1.0f), 0.18f);
    last_hit_from = attacker.world_position();
    last_hit_time = time;
    last_hit_amount = amount;
    Events::current().hurt({*this, &attacker, amount});

    // Hits below 5 jolt like 5 and those above 60 like 60; at an aim() of 1 only 0.6 of the jolt
    // is left.
    const float flinch = FLINCH * std::clamp(amount, 5.0f, 60.0f) * (1 - 0.4f * aim());
    const float pitch = flinch * luck(0.6f, 1);
    const float yaw = flinch * luck(-0.8f, 0.8f);
    add_recoil(pitch, yaw, 0.5f);
    shake(0.8f * flinch);
    // A weak hit never cuts short a stronger shake: 11 gives 0.55, 22 gives 1, and 33 stops at
    // 1.2.
    look_.hit_shake = std::max(look_.hit_shake, std::clamp(amount / 22, 0.55f, 1.2f));
}

void Player::update_health(float dt) {
    const Mode& mode = Mode::current();
    if (since_damage > HEALTH_REGEN_DELAY + mode.regen_extra_delay && mode.health_regen &&
        health < max_health)
        health = std::min(health + HEALTH_REGEN_RATE * dt, max_health);
}

// --- out of play -------------------------------------------------------------------------------------------

void Player::end_activity() {
    // This also resets state, so whoever starts something new, as get_in does, must call it before
    // setting a state of their own.
    for (const auto& it : activities_) it->end();
    state = MoveState::NORMAL;
    sky_state = SkyState::NONE;
    is_sprinting = is_tac_sprinting = false;
    wall_climbing = false;
    forget_fall();
    climb_ = {};
}

void Player::die(Object* attacker, bool headshot, const Damage& damage) {
    constexpr float kFallTime = 0.5f, kBackAfter = 1.5f;  // [s]
    health = 0;
    // Both are read before set_inactive, which clears them; fall_dead needs them to carry on the
    // fall.
    const SkyState sky = sky_state;
    const Vec3 speed = velocity;
    set_inactive();
    if (sky >= SkyState::FREEFALL) activity<SkyDrop>().fall_dead(speed, sky == SkyState::CHUTE);
    // Kept in a member so that respawn_at can stop it; otherwise it would go on lowering the head
    // of the new life.
    death_fall_ = Tween(*this)
                      .run(kFallTime, Curve::quad_in,
                           [this, from = head_->position()](float t) {
                               head_->set_position({0, lerp(from.y, 0.35f, t), 0});
                               death_roll = 0.5f * t;
                           })
                      .running();
    Mode& mode = Mode::current();
    // With no mode to bring players back, the player does it alone after 1.5 s, without kill
    // camera or score.
    if (!Mode::present()) {
        respawn_ = after(*this, kBackAfter, [this] { respawn(); });
        return;
    }
    Cameras::current().show_kill_cam(attacker, damage.name, headshot);
    if (!Network::current().dedicated()) Progress::on_death(mode.mode_id());
    mode.on_kill(attacker, *this, headshot, damage.name);
}

void Player::set_inactive() {
    // Must come first: getting out turns collisions on again while alive is still true, and the
    // last line here turns them off.
    exit_vehicle(true);
    end_activity();
    cancel_heal();
    alive = downed = is_prone = night_vision_on = false;
    show_lights();
    velocity = Vec3(0);
    weapon->ads = 0;
    _reset_lean();
    body->set_visible(false);
    set_collides(false);
}

// --- and back ----------------------------------------------------------------------------------------------

void Player::put_at(Vec3 place) {
    end_activity();
    velocity = Vec3(0);
    set_position(place);
    head_->set_pitch(0);  // not at the floor on which the last life ended
    leave_floor();
    ground_.air_top = place.y;
    _snap_view();
}

void Player::respawn_at(Vec3 place) {
    // The waiting timer stops too, or a player brought back earlier by other means would respawn
    // twice.
    death_fall_.stop();
    respawn_.stop();
    dealt.clear();
    taken.clear();
    health = max_health;
    oxygen = OXYGEN_MAX;
    is_crouching = is_prone = downed = false;
    alive = true;
    since_damage = 99;
    set_height(STAND_HEIGHT);
    head_->set_position({0, EYE_STAND, 0});
    look_ = {};
    recoil_offset = Vec2(0);
    death_roll = 0;
    // The move comes before collisions return, so the body touches nothing at the place of death.
    put_at(place);
    body->set_visible(true);
    set_collides(true);
}

// Unlike respawn_at this leaves health, oxygen and the sums of damage alone, but it ends what the
// player was doing.
void Player::teleport_to(Vec3 place) { put_at(place); }

}  // namespace game
