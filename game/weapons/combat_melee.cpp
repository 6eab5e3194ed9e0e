// The stroke of a knife: a fan of five short rays, and a look at the victim's back.
#include "game/shared/bodies.h"
#include "game/shared/fighter.h"
#include "game/weapons/combat.h"

namespace game {

// A blade strikes what is solid, and whoever sits on a jet-ski.
static Hit touched(Vec3 from, Vec3 to, const Fighter& by) {
    const Hit hit =
        Combat::meet(from, to, {.mask = collision::world | collision::bullets, .self = &by}, true);
    const bool solid = !hit || (hit.body->layer() & collision::world) || hit.body->owner_body;
    return solid ? hit : Combat::meet(from, to, {.mask = collision::world, .self = &by}, true);
}

MeleeResult Combat::melee(Fighter& attacker, Vec3 from, Vec3 dir, float reach, float damage,
                          float back_damage, const Damage& def) {
    Vec3 side = normalise(glm::cross(dir, kUp));
    if (side == Vec3(0)) side = {1, 0, 0};
    const Vec3 up = glm::cross(side, dir);
    const Vec3 fan[] = {dir, about_axis(up, 0.2f) * dir, about_axis(up, -0.2f) * dir,
                        about_axis(side, -0.16f) * dir, about_axis(side, 0.12f) * dir};

    MeleeResult stroke;
    Damageable* victim = nullptr;
    for (Vec3 ray : fan) {
        Hit hit = touched(from, from + ray * reach, attacker);
        if (!hit) continue;
        Placed& struck = owner_of(*hit.body);
        auto* body = dynamic_cast<Damageable*>(&struck);
        if (body && !body->is_alive()) body = nullptr;
        if (stroke.hit && !body) continue;  // the first thing struck, unless a body follows
        stroke.hit = true;
        stroke.pos = hit.point;
        stroke.normal = hit.normal;
        stroke.body = &struck;
        victim = body;
        if (victim) break;
    }
    if (!victim || game::is_ally(attacker, *victim)) return stroke;

    stroke.target = true;
    const Vec3 way = normalise(flat(stroke.body->world_position() - attacker.world_position()));
    const bool car = dynamic_cast<VehicleBody*>(stroke.body.get());  // it has no back to stab, and no blood
    stroke.backstab = !car && glm::dot(normalise(flat(stroke.body->forward())), way) > 0.45f;
    const float amount =
        (stroke.backstab ? back_damage : damage) * mode_damage_scale() * attacker.damage_mult();
    stroke.result = victim->take_damage(amount, stroke.pos, &attacker, def);
    if (!car && stroke.result)
        spawn_blood(attacker.parent(), stroke.pos, dir, stroke.backstab ? 1.3f : 0.8f, stroke.body.get());
    return stroke;
}

}  // namespace game
