/*
 * Works out who is hurt when a charge goes off, and how badly. _explode() takes name, radius and
 * lift from charge_of(), looks for living targets in reach with an open line to them, and asks
 * damage_at() for the harm at that distance. _direct_hit() instead deals one fixed damage to those
 * whose body is close to the point of impact. Both pass over allies through spares(), and
 * _explode() frees the grenade as its last step, after its parent has been used for the effects.
 */
#include <cmath>

#include "game/shared/bodies.h"
#include "game/shared/causes.h"
#include "game/shared/events.h"
#include "game/shared/fighter.h"
#include "game/shared/network.h"
#include "game/shared/weapon_holder.h"
#include "game/weapons/combat.h"
#include "game/weapons/grenade.h"
#include "game/worldkit/post_fx.h"

namespace game {
namespace {

struct Charge {
    std::string_view name;
    float radius, lift;
};
// Rockets and air bombs must be caught before row_of(), which would give them a frag's row.
Charge charge_of(std::string_view kind) {
    if (kind == "air_bomb") return {cause::air_raid, Grenade::BOMB_RADIUS, 0.15f};
    if (kind == "rocket") return {"RPG-7", Grenade::ROCKET_RADIUS, 0.05f};
    const GrenadeKind& row = Grenade::row_of(kind);
    return {row.name, row.radius, 0.15f};
}

// Needs a distance within the radius: beyond it the powers would get a negative base and give NaN.
// An air bomb at 5 of its 10 m has k = 0.5 and does 25 + 145 * 0.25 = 61.25. A rocket does its
// full 130 up to 1 m, then falls to 25 at the edge.
float damage_at(std::string_view kind, float distance, float radius) {
    const float k = 1 - distance / radius;
    if (kind == "air_bomb") return 25 + (Grenade::BOMB_DAMAGE - 25) * k * k;
    if (kind == "rocket")
        return distance < 1
                   ? Grenade::ROCKET_DAMAGE
                   : 25 + (Grenade::ROCKET_DAMAGE - 25) * std::pow((radius - distance) / (radius - 1), 0.9f);
    return Grenade::row_of(kind).damage * std::pow(k, 1.3f) + 15;
}

}  // namespace

// Without a thrower nobody is spared.
bool Grenade::spares(const Object& body) const {
    return thrower && thrower.get() != &body && Combat::is_ally(*thrower, body);
}

// Looks past one see-through body only: a second one behind it blocks like a wall.
bool Grenade::is_open(Vec3 from, Vec3 to, const Body* struck) {
    PhysicsWorld& world = PhysicsWorld::of_current();
    const Hit hit = world.ray(from, to, {.mask = collision::world, .self = struck});
    if (!hit || !hit.body->see_through) return !hit;
    const Body* bars[] = {hit.body};
    return !world.ray(from, to, {.mask = collision::world, .self = struck, .without = bars});
}

float Grenade::height_of(const Object& body) {
    const auto* fighter = dynamic_cast<const Fighter*>(&body);
    return (fighter ? shape_of(*fighter) : shape_of(Posture::stands)).height;
}

// Measures from the line between feet and top, so a hit at the shins counts like one at the chest.
// The thrower is left out here, though _explode() can hurt him.
void Grenade::_direct_hit(float damage, float reach) {
    Damage hit;
    hit.name = charge_of(kind).name;
    hit.blast = kind == "rocket";
    hit.ignore_armor = true;
    hit.force_zone = Zone::peito;
    const Vec3 here = world_position();
    for (Object* it : game().group(Group::damageable)) {
        auto* body = dynamic_cast<Placed*>(it);
        auto* target = dynamic_cast<Damageable*>(it);
        if (!body || !target || thrower.get() == it || it->freed() || !target->is_alive() ||
            dynamic_cast<VehicleBody*>(it) || !Network::current().owns(*it) || spares(*it))
            continue;
        const Vec3 feet = body->world_position(), top = feet + height_of(*it) * kUp;
        if (distance_to_segment(here, feet, top) > reach) continue;
        target->take_damage(damage, (feet + top) / 2.0f, thrower.get(), hit);
    }
}

void Grenade::_explode() {
    constexpr float kEnd = 0.3f;  // [m] between the ends of a body and where a rocket's blast is felt
    _done = true;
    const Charge charge = charge_of(kind);
    const Vec3 from = world_position() + Vec3(0, charge.lift, 0);
    Events::current().blast({from, charge.radius, thrower.get()});
    Damage hit;
    hit.name = charge.name;
    hit.blast = kind != "air_bomb";
    for (Object* it : game().group(Group::damageable)) {
        auto* body = dynamic_cast<Placed*>(it);
        auto* target = dynamic_cast<Damageable*>(it);
        if (!body || !target || it->freed() || !target->is_alive() || !Network::current().owns(*it) ||
            spares(*it))
            continue;
        const Vec3 feet = body->world_position();
        const Vec3 aim = target->get_aim_point().value_or(feet + Vec3(0, 1, 0));
        float distance = glm::distance(from, aim);
        // A rocket that bursts on the ground 1 m away is about 1.38 m from an aim point 1 m up,
        // but 1.03 m from the point near the feet; the nearest counts.
        if (kind == "rocket")
            for (float height : {kEnd, height_of(*it) - kEnd})
                distance = std::min(distance, glm::distance(from, feet + Vec3(0, height, 0)));
        if (distance > charge.radius) continue;
        if (!is_open(from, aim, dynamic_cast<Body*>(it))) continue;
        target->take_damage(damage_at(kind, distance, charge.radius), feet + Vec3(0, 0.4f, 0), thrower.get(),
                            hit);
    }

    if (Fighter* me = Fighter::local()) {
        const float near = 1 - glm::distance(me->world_position(), from) / 25;
        if (near > 0) {
            if (auto* eyes = dynamic_cast<WeaponHolder*>(me)) eyes->shake(0.07f * near);
            PostFX::suppress(0.9f * near);
        }
    }
    Events::current().noise({from, 70});
    _explosion_effects(*parent(), from, kind);
    free();
}

}  // namespace game
