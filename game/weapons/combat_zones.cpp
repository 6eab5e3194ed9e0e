// Where on the body a hit was, and how much armour and health it takes.
#include <algorithm>

#include "game/shared/mode.h"
#include "game/weapons/combat.h"
#include "game/weapons/shot_line.h"

namespace game {

Vec3 Combat::shot_dir() { return ShotLine::current(); }

// Colliders are wider than bodies. With a bullet the line of its flight decides, not the point where it met
// the collider; everything else has only its point.
bool Combat::is_head_hit(Vec3 hit, Vec3 head) {
    Vec3 dir = shot_dir();
    if (dir == Vec3(0)) return hit.y > head.y - HEAD_RADIUS;
    return glm::length(glm::cross(head - hit, dir)) < HEAD_RADIUS;
}

Zone Combat::hit_zone(Vec3 hit, Vec3 head, Vec3 feet, float hips) {
    constexpr float kHalfWidth = 0.2f;  // [m] of the trunk: what is hit further out is an arm
    if (is_head_hit(hit, head)) return Zone::cabeca;
    const Vec3 dir = shot_dir(), level = flat(dir);
    const float length_squared = glm::dot(level, level);
    Vec3 nearest = hit;  // of the line to the axis of the body
    if (length_squared > 1e-6f) nearest += dir * (glm::dot(flat(feet - hit), level) / length_squared);
    if (nearest.y < hips) return Zone::pernas;
    if (dir != Vec3(0) && flat_distance(nearest, feet) > kHalfWidth) return Zone::bracos;
    return Zone::peito;
}

Zone Combat::bent_zone(Vec3 hit, Vec3 head, const Fighter& body) {
    if (shot_dir() != Vec3(0) && is_head_hit(hit, head)) return Zone::cabeca;
    const Vec3 at = body.world().inverse()(hit);
    const Shape shape = shape_of(body);
    const auto away = [at](const Limb& limb) { return distance_to_segment(at, limb.from, limb.to); };
    return away(shape.trunk) <= away(shape.legs) ? Zone::peito : Zone::pernas;
}

bool Combat::wear_down(Fighter& victim, const ArmorSplit& split, const Damage& damage) {
    const bool breaks = victim.armor > 0 && victim.armor <= split.armor;
    victim.armor -= split.armor;
    victim.health -= split.health;
    if (damage.non_lethal)
        victim.health = std::max(victim.health, 1.0f);
    else if (victim.downed && split.total > 0)  // a fighter who lies wounded dies of any hit
        victim.health = 0;
    return breaks;
}

float Combat::base_damage(const Damage& damage) { return damage.dmg ? damage.dmg->peito : damage.damage; }

float Combat::zone_mult(const Damage& damage, Zone zone) {
    if (!damage.dmg) return zone == Zone::cabeca ? damage.head_mult : 1;
    const ZoneDamage& by = *damage.dmg;
    const float chest = by.peito == 0 ? 0.001f : by.peito;
    switch (zone) {
        case Zone::cabeca: return by.cabeca / chest;
        case Zone::bracos: return by.bracos / chest;
        case Zone::pernas: return by.pernas / chest;
        default: return by.peito / chest;
    }
}

float Combat::damage_at(const Damage& damage, float distance) {
    const float near = damage.range_near, far = damage.range_far;
    float factor = distance >= far    ? damage.min_mult
                   : distance <= near ? 1
                                      : lerp(1, damage.min_mult, (distance - near) / (far - near));
    return base_damage(damage) * factor;
}

ArmorSplit Combat::split_damage(float amount, Zone zone, const Damage& damage, float armor,
                                float max_health) {
    constexpr float kDeadly = 99999;
    const bool head = zone == Zone::cabeca;
    if (damage.storm) return {0, amount, amount};
    if (damage.sniper_bomb && !head && zone != Zone::peito)
        return {armor, max_health - 1, max_health - 1 + armor};
    if (damage.sniper_bomb || (damage.head_kill && head)) return {armor, kDeadly, max_health + armor};
    amount *= zone_mult(damage, zone);
    const float absorbed = damage.ignore_armor ? 0 : std::min(armor, amount);
    return {absorbed, amount - absorbed, amount};
}

Placed& Combat::owner_of(Body& body) { return body.owner_body ? *body.owner_body : body; }

bool Combat::is_ally(const Object& a, const Object& b) {
    auto* one = dynamic_cast<const Damageable*>(&a);
    auto* other = dynamic_cast<const Damageable*>(&b);
    return one && other && game::is_ally(*one, *other);
}

float Combat::mode_damage_scale() { return Mode::current().damage_scale; }

}  // namespace game
