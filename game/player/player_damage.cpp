// Harm, death, and the ways out of play and back.
#include <algorithm>

#include "game/core/input_setup.h"
#include "game/player/player.h"
#include "game/shared/match.h"

namespace game {

bool Player::is_shielded() const {
    return alive && time < shield_end_ && last_shot_time < shield_end_ - SPAWN_SHIELD;
}

DamageResult Player::take_damage(float amount, Vec3, Object* attacker, const Damage& damage) {
    if (!alive || is_shielded()) return {};
    float from_armor = damage.ignore_armor || damage.storm ? 0 : std::min(armor, amount);
    armor -= from_armor;
    health -= amount - from_armor;
    if (damage.non_lethal) health = std::max(health, 1.0f);
    since_damage = 0;
    bool killed = health <= 0;
    if (killed) die(attacker, false, damage);
    return {.hurt = true, .killed = killed, .zone = Zone::peito};
}

void Player::update_health(float dt) {
    const ModeHooks& mode = Match::mode();
    since_damage += dt;
    if (since_damage > HEALTH_REGEN_DELAY + mode.regen_extra_delay() && mode.health_regen())
        health = std::max(health, std::min(health + HEALTH_REGEN_RATE * dt, max_health));
}

void Player::end_activity() {
    state = State::NORMAL;
    is_sprinting = is_tac_sprinting = false;
    ground_ = {.air_top = feet().y, .step_n = ground_.step_n};
    sky_state = SkyState::NONE;
    velocity = Vec3(0);
    leave_floor();
}

void Player::die(Object* attacker, bool headshot, const Damage& damage) {
    constexpr float kFall = 0.5f, kBackAfter = 1.5f;  // s
    health = 0;
    set_inactive();
    death_fall_ = Tween(*this)
                      .run(kFall, Curve::linear,
                           [this, from = head_->position().y](float t) {
                               head_->set_position({head_->position().x, lerp(from, 0.35f, t), 0});
                               death_roll = 0.5f * t;
                           })
                      .running();
    if (Match::mode().exists())
        Match::mode().on_kill(attacker, *this, headshot, damage.name);
    else
        respawn_ = after(*this, kBackAfter, [this] { respawn(); });
}

void Player::set_inactive() {
    end_activity();
    alive = downed = false;
    is_prone = false;
    _reset_lean();
    set_collides(false);
}

void Player::respawn_at(Vec3 place) {
    death_fall_.stop();
    respawn_.stop();
    end_activity();
    dealt.clear();
    taken.clear();
    set_position(place);
    ground_.air_top = place.y;
    health = max_health;
    is_crouching = is_prone = downed = false;
    alive = true;
    since_damage = 99;
    set_height(STAND_HEIGHT);
    head_->set_position({0, EYE_STAND, 0});
    look_ = {};
    recoil_offset = Vec2(0);
    death_roll = 0;
    _snap_view();
    set_collides(true);
}

void Player::teleport_to(Vec3 place) {
    end_activity();
    set_position(place);
    ground_.air_top = place.y;
    _snap_view();
}

}  // namespace game
