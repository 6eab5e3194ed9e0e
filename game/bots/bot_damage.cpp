// Wounds, the syringe, death and the return to life.
#include <algorithm>

#include "engine/base/prof.h"
#include "engine/scene/graphics.h"
#include "game/bots/bot.h"
#include "game/core/tables/weapon_data.h"
#include "game/player/body/player_rules.h"
#include "game/shared/events.h"
#include "game/shared/mode.h"
#include "game/shared/network.h"
#include "game/shared/replication.h"
#include "game/shared/water.h"
#include "game/weapons/combat.h"

namespace game {

using P = PlayerRules;

// --- where it is hit ---------------------------------------------------------------------------------------

Vec3 Bot::head_center() const { return body->head().value_or(eye_point()); }

Zone Bot::body_zone(Vec3 hit) const {
    const Shape shape = shape_of(*this);
    if (!shape.upright()) return Combat::bent_zone(hit, head_center(), *this);
    return Combat::hit_zone(hit, head_center(), feet(), body->hips().value_or(feet().y + shape.hips));
}

// --- wounds ------------------------------------------------------------------------------------------------

DamageResult Bot::take_damage(float amount, Vec3 at, Object* attacker, const Damage& damage) {
    const bool just_fell = downed && wounds_.downed_left > P::SYRINGE_TIME - P::DOWNED_GRACE;
    if (!alive || (!puppet && (is_shielded() || just_fell))) return {};
    const Zone zone = damage.force_zone != Zone::none ? damage.force_zone : body_zone(at);
    DamageResult result{.hurt = true, .headshot = zone == Zone::cabeca, .zone = zone};
    auto* local = Fighter::local();
    const bool mine = attacker && attacker == local;
    auto show = [&](float dealt) {
        if (!mine) return;
        Combat::damage_popup(parent(), dealt, result.headshot, at);
        local->dealt[this] += dealt;
    };
    if (puppet) {  // the machine that plays it decides
        Replication::current().forward_damage(*this, amount, at, zone, attacker, damage);
        show(amount * Combat::zone_mult(damage, zone));
        return result;
    }

    const ArmorSplit split = Combat::split_damage(amount, zone, damage, armor, max_health);
    // a car does more damage than there is health
    const float had = health + armor, lost = std::min(split.total, had);
    const bool breaks = Combat::wear_down(*this, split, damage);
    if (breaks) Events::current().armor_broken({*this, attacker, split.total});
    since_damage = 0;
    wounds_.recent += split.total;
    dance_.dodge = dance_.dodge || chance(0.45f + 0.4f * skill);
    show(lost);
    feel_hit(attacker, lost);
    if (health > 0) return result;

    if (_try_go_down(damage)) {
        Events::current().downed({*this, attacker, split.total});
        result.downed = true;
    } else {
        ProfScope prof("bots_morte");
        result.killed = true;
        wounds_.push = death_push(at, attacker, amount, damage);
        wounds_.hit = at;
        _die(attacker, result.headshot, damage);
    }
    return result;
}

// The bot knows now where the shot came from, and turns on the attacker if that one is nearer than its target.
void Bot::feel_hit(Object* attacker, float amount) {
    auto* by = dynamic_cast<Placed*>(attacker);
    if (!by || by == this || Combat::is_ally(*this, *by)) return;
    Events::current().hurt({*this, attacker, amount});
    taken[attacker] += amount;
    const Vec3 there = by->world_position();
    threat_ = {there, time};
    auto* enemy = dynamic_cast<Fighter*>(by);
    if (!enemy || !enemy->alive || enemy == _target.get() || health <= 0) return;
    if (clearly_nearer(glm::distance(there, feet())) && _can_see(*enemy))
        aim_at(*enemy, _target ? 0.25f : 0.35f);
}

// --- down ... ----------------------------------------------------------------------------------------------

bool Bot::_try_go_down(const Damage& damage) {
    if (downed || !has_syringe || damage.storm || is_skydiving()) return false;
    exit_vehicle(true);
    if (swimming || Water::in_water(feet() + Vec3(0, P::SWIM_DEPTH, 0))) return false;
    has_syringe = false;
    downed = true;
    wounds_.downed_left = P::SYRINGE_TIME;
    wounds_.heal_t = 0;
    health = 1;
    _target = nullptr;
    body->hide_flash();
    _set_crouch(true);
    return true;
}

void Bot::_downed_tick(float dt) {
    const Vec3 away = since_threat() < 8 ? -_flat_to(threat_.pos) : Vec3(0);
    velocity.x = away.x * P::DOWNED_SPEED, velocity.z = away.z * P::DOWNED_SPEED;
    if (away != Vec3(0)) set_yaw(angle_blend(rotation().y, yaw_forward(away), ease(10, dt)));
    slide(dt);
    animate(dt);
    if (!countdown(wounds_.downed_left, dt)) return;
    downed = false;
    health = P::SYRINGE_HP;
    _set_crouch(false);
    _set_tactic(Tactic::ADVANCE);
}

// --- ... and out -------------------------------------------------------------------------------------------

void Bot::drop_everything() {
    _target = nullptr;
    eyes_ = {};
    flee_ = {};
    dance_ = {};
    threat_ = {};
    mind_ = {};
    mind_.last_pos = feet();
    wounds_.heal_t = wounds_.recent = wounds_.downed_left = 0;
    busy_until_ = -100;
    _clear_path();
}

void Bot::set_inactive() {
    exit_vehicle(true);
    if (is_skydiving()) sky_drop.fall_to_ground();
    alive = downed = has_syringe = false;
    _target = nullptr;
    _set_crouch(false);
    set_collides(false);
    set_light(false);
    velocity = Vec3(0);
    _name_label->set_visible(false);
    body->set_visible(false);
    driving.forget_vehicle();
    _clear_path();
}

Vec3 Bot::death_push(Vec3 at, Object* attacker, float amount, const Damage& damage) const {
    if (damage.fling != Vec3(0)) return damage.fling;
    const auto* by = dynamic_cast<Placed*>(attacker);
    const Vec3 from = by ? by->world_position() : at + Vec3(0, 0, 1);
    Vec3 way = flat(at - from);
    way = glm::length(way) < 0.01f ? from_yaw_forward(rotation().y) : normalise(way);
    if (damage.blast) return way * 6.0f + Vec3(0, 4.5f, 0);
    return way * (1.5f + 0.01f * std::min(amount, 120.0f)) + Vec3(0, 0.6f, 0);
}

void Bot::_die(Object* attacker, bool headshot, const Damage& damage) {
    const bool crouched = is_crouching;
    health = 0;
    exit_vehicle(true);
    const bool limp = collapse();
    set_inactive();
    fall(limp, crouched, headshot);
    Mode::current().on_kill(attacker, *this, headshot, damage.name);
}

void Bot::puppet_die(bool instant) {
    if (instant) replica.forget_states();  // they may be about to bring the dead back
    if (!alive) return;
    const bool crouched = is_crouching, in_air = is_skydiving();
    replica.died();
    const bool limp = !instant && collapse();
    sky_state = SkyState::NONE;
    set_inactive();
    if (limp || !(instant || in_air)) fall(limp, crouched, false);
}

bool Bot::collapse() {
    constexpr float kSeen = 70;  // [m]
    const Ref<Camera>& camera = Graphics::of_current().camera;
    sky_drop.lose_canopy(true);
    if (Network::current().dedicated()) return false;  // nobody sees it here
    if (swimming || !camera || glm::distance(camera->world_position(), feet()) > kSeen) return false;
    return body->collapse(wounds_.push, wounds_.hit, velocity);
}

void Bot::fall(bool limp, bool crouched, bool headshot) {
    const float lies = limp ? 9 : 2.5f;  // [s] that the body is still to be seen
    body->set_visible(true);
    if (!limp) body->fall(crouched, headshot, game().fx_rng.whole(0, 2));
    after(*this, lies, [this, death = ++wounds_.death] {
        if (!alive && death == wounds_.death) body->set_visible(false);
    });
}

void Bot::respawn_at(Vec3 place, float with_armor) {
    ++wounds_.death;
    alive = true, downed = false;
    sky_state = SkyState::NONE;
    health = max_health, armor = with_armor;
    ammo = def->mag;
    frags = smokes = 1;
    if (habits().molotovs >= 0) molotovs = habits().molotovs;
    gun_ = {};
    dealt.clear(), taken.clear();
    since_damage = 99;
    teleport_to(place);
    drop_everything();
    _set_crouch(false);
    set_collides(true);
    body->stand_up_at_once();
    body->set_visible(true);
    body->set_gun_shown(true);
    body->_play("Idle", 0);
    const Fighter* local = Fighter::local();
    show_name(local && local->team == team && habits().marks_allies);
}

void Bot::go_on_at(Vec3 place) {
    health = max_health;
    since_damage = 99;
    dealt.clear(), taken.clear();
    teleport_to(place);
    drop_everything();
    _set_crouch(false);
}

void Bot::teleport_to(Vec3 place) {
    set_position(place);
    velocity = Vec3(0);
    leave_floor();
    cut();
}

void Bot::cut() {
    snap();
    if (body) body->snap();
}

}  // namespace game
