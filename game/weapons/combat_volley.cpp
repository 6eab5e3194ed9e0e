// One pull of any fighter's trigger: the way of each bullet, and what is seen and heard of it.
#include "game/core/sound/sfx.h"
#include "game/shared/events.h"
#include "game/shared/luck.h"
#include "game/weapons/ball_shot.h"
#include "game/weapons/combat.h"

namespace game {
namespace {

void hit_sound(Object* world, Vec3 at, bool vehicle) {
    Sfx::play_at(world, at, Sfx::impact(vehicle ? "metal" : "carne"), -10, luck(0.9f, 1.1f), 40);
}

}  // namespace

std::vector<ShotResult> Combat::fire(const Volley& it, const Damage& damage) {
    const Ref<Object> world = it.shooter.parent();
    std::vector<ShotResult> shots;
    std::vector<Vec3> ends;
    for (Vec3 direction : it.directions) {
        const ShotResult& shot = shots.emplace_back(fire_bullet(it.shooter, it.eye, direction, damage));
        if (ends.size() < it.tracers) {
            ends.push_back(shot.end);
            if (it.muzzle) spawn_tracer(world.get(), *it.muzzle, shot.end, it.look);
        }
        if (&it.shooter != Fighter::local()) continue;  // others' bullets only trace
        if (shot.hit && !shot.target)
            spawn_impact(world.get(), shot.end, shot.normal);
        else if (shots.size() == 1 && (shot.result || shot.pierced))
            hit_sound(world.get(), shot.end, shot.result.vehicle);
    }
    Events::current().shot({it.shooter, ends});
    return shots;
}

void Combat::show_shot(Fighter& shooter, Vec3 muzzle, std::span<const Vec3> ends, std::string_view look) {
    Object* world = shooter.parent();
    Events::current().noise({muzzle});
    for (Vec3 end : ends.first(std::min(ends.size(), Volley::TRACERS))) {
        spawn_tracer(world, muzzle, end, look);
        const Vec3 way = normalise(end - muzzle) * 0.2f;
        const Hit hit = Combat::meet(
            end - way, end + way,
            {.mask = collision::world | collision::bullets | collision::doors, .self = &shooter});
        if (!hit) continue;
        if (auto* ball = dynamic_cast<BallBody*>(hit.body)) push_ball(*ball, normalise(way), hit.point);
    }
}

}  // namespace game
