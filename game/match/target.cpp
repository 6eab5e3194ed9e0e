#include "game/match/target.h"

#include "engine/tree/timing.h"
#include "game/core/soft_circle.h"
#include "game/shared/luck.h"
#include "game/weapons/combat.h"

namespace game {

void Target::enter() {
    AnimatedBody::enter();
    join(Group::damageable);
    origin_ = position();
    phase_ = luck(0, 2 * kPi);
    set_blended(move_range > 0);
    add_shape(capsule_shape(0.32f, 1.85f), {Mat3(1), {0, 1.85f / 2, 0}});
    build_look();
}

void Target::build_look() {
    static const MeshPtr torso = make_mesh(capsule_surface(0.3f, 1.45f, 32, 12)),
                         head = make_mesh(sphere_surface(0.18f, 32, 16));
    static const MaterialPtr foam = make_material(BASE_COLOR, 0.75f),
                             face = make_material({0.95f, 0.8f, 0.6f}, 0.75f);
    MeshObject& body = add<MeshObject>(torso);
    body.change().material = foam;
    body.set_position({0, 1.45f / 2, 0});
    body_ = &body;
    add_ground_spot(*this);
    MeshObject& top = add<MeshObject>(head);
    top.change().material = face;
    top.set_position({0, HEAD_CENTER, 0});
}

void Target::step(float dt) {
    if (move_range <= 0 || dead) return;
    phase_ = std::remainder(phase_ + dt * move_speed / move_range, 2 * kPi);
    set_position(origin_ + local().basis[0] * (std::sin(phase_) * move_range));
}

DamageResult Target::take_damage(float amount, Vec3 at, Object*, const Damage& damage) {
    constexpr float kHips = 0.8f;  // [m] above its base
    if (dead) return {};
    DamageResult result;
    result.hurt = true;
    Vec3 feet = world_position();
    result.zone = Combat::hit_zone(at, feet + Vec3(0, HEAD_CENTER, 0), feet, feet.y + kHips);
    result.headshot = result.zone == Zone::cabeca;
    ArmorSplit split = Combat::split_damage(amount, result.zone, damage, 0, MAX_HP);
    hp -= split.health;
    if (damage.non_lethal) hp = std::max(hp, 1.0f);
    Combat::damage_popup(parent(), std::min(split.total, MAX_HP), result.headshot, at);
    flash();
    result.killed = hp <= 0;
    if (result.killed) die();
    return result;
}

void Target::flash() {
    constexpr float kFade = 0.12f;  // [s]
    flashing_.stop();
    flashing_ = Tween(*this)
                    .run(kFade, Curve::linear,
                         [this](float t) {
                             if (!body_) return;
                             if (t < 1)
                                 body_->change().params["albedo_color"] = lerp(Color{}, BASE_COLOR, t).rgba();
                             else
                                 body_->change().params.clear();
                         })
                    .running();
}

void Target::die() {
    dead = true;
    set_visible(false);
    set_collides(false);
    after(*this, RESPAWN_TIME, [this] { revive(); });
}

void Target::revive() {
    dead = false;
    hp = MAX_HP;
    set_visible(true);
    set_collides(true);
}

}  // namespace game
