// What a bot throws, and the weapons of gun game that are no guns.
#include "game/bots/bot.h"
#include "game/core/tables/weapon_data.h"
#include "game/shared/bodies.h"
#include "game/shared/luck.h"
#include "game/shared/mode.h"
#include "game/weapons/combat.h"
#include "game/weapons/grenade.h"

namespace game {

void Bot::_try_frag(Vec3 at) {
    constexpr float kNear = 7, kFar = 35, kAllies = 6;  // [m]
    const float distance = glm::distance(feet(), at);
    if ((frags <= 0 && molotovs <= 0) || gun_.nade_cd > 0 || distance < kNear || distance > kFar) return;
    if (time < gun_.frag_idea_at) return;
    gun_.frag_idea_at = time + luck(8, 16);  // the idea comes once a fight, not at every thought
    if (!chance(0.35f + 0.4f * skill)) return;
    for (const Ref<Fighter>& it : Mode::current().combatants)
        if (it && it != this && it->alive && it->team == team &&
            glm::distance(it->world_position(), at) < kAllies)
            return;
    const Vec3 from = eye_point() + _flat_to(at) * 0.5f, to = at + Vec3(0, 0.3f, 0);
    if (!flies_clear(from, to)) return;
    const bool fire = molotovs > 0 && (frags <= 0 || chance(0.5f));
    --(fire ? molotovs : frags);
    gun_.nade_cd = 12;
    throw_grenade(fire ? fire_kind : blast_kind, from, to);
}

// Whether nothing throws the grenade back before it is far enough from the bot.
bool Bot::flies_clear(Vec3 from, Vec3 at) const {
    constexpr float kPiece = 0.12f, kThere = 1.5f;  // [s], [m]
    PhysicsWorld& world = PhysicsWorld::of_current();
    Vec3 velocity = Grenade::aim_velocity(from, at);
    while (glm::distance(from, feet()) < Grenade::FRAG_RADIUS + kThere && glm::distance(from, at) > kThere) {
        velocity.y -= world.gravity() * kPiece;
        const Vec3 next = from + velocity * kPiece;
        if (next.y < at.y - kThere) break;
        if (const Hit hit =
                world.ray(from, next, {.mask = collision::world | collision::doors, .self = this}))
            return glm::distance(hit.point, at) < kThere;
        from = next;
    }
    return true;
}

void Bot::throw_grenade(std::string_view kind, Vec3 from, Vec3 at) {
    const bool hides = Grenade::row_of(kind).work == GrenadeKind::Work::smoke;
    if (!hides) {  // the hand errs as the gun does: a share of the way, by skill
        const float most = glm::distance(from, at) * lerp(0.18f, 0.06f, skill);
        const Vec3 way = from_yaw_forward(luck(0, 2 * kPi));
        at += way * luck(0, most);
    }
    Grenade& it = Grenade::throw_from(*this, kind, from, Grenade::aim_velocity(from, at));
    it.add_trail(look_nade);
    if (hides) return;
    flee_.own = &it, flee_.own_at = at;
    last_shot_time = time - 0.2f;  // the throw is heard
}

void Bot::_try_smoke() {
    if (chance(0.5f + 0.3f * skill)) smoke_at(feet() + _flat_to(threat_.pos) * 4.0f);
}

bool Bot::smoke_at(Vec3 place) {
    constexpr float kApart = 14;  // [m]: one cloud is enough, or a hall would be full of it
    if (!alive || smokes <= 0 || gun_.nade_cd > 0 || Grenade::smoke_near(place, kApart)) return false;
    --smokes;
    gun_.nade_cd = 8;
    throw_grenade(smoke_kind, eye_point(), place);
    return true;
}

void Bot::_combat_special(float distance) {
    constexpr float kReach = 2, kBetweenStrokes = 0.7f, kNear = 5, kFar = 32, kBetweenThrows = 3.5f;
    const Vec3 at = _target->world_position();
    if (gg_special == "faca") {
        if (distance > kReach || time < gun_.special_at) return;
        gun_.special_at = time + kBetweenStrokes;
        last_shot_time = time;
        drop_spawn_shield();
        body->stroke();
        _play_shot();
        const WeaponDef& knife = WeaponData::get_def("faca");
        const Vec3 way = normalise(*_target->get_aim_point() - eye_point());
        Combat::melee(*this, eye_point(), way, knife.reach, knife.damage, 2 * knife.damage, damage_of(knife));
        return;
    }
    if (gun_.nade_cd > 0 || distance < kNear || distance > kFar) return;
    gun_.nade_cd = kBetweenThrows;
    throw_grenade(gg_special == "molotov" ? "molotov" : "frag", eye_point() + _flat_to(at) * 0.5f,
                  at + Vec3(0, 0.3f, 0));
}

}  // namespace game
