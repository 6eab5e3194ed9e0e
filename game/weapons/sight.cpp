#include "game/weapons/sight.h"

#include "game/shared/bodies.h"
#include "game/shared/mode.h"
#include "game/weapons/combat.h"
#include "game/weapons/grenade.h"
#include "game/worldkit/scene/built_map.h"

namespace game {
namespace {

// Leaves and grass hide nobody who shoots out of them.
bool shows_by_flash(const Fighter& other, float distance) {
    const float seen_within = other.silenced ? Sight::SILENCED * Sight::HEAR_DISTANCE : kInfinity;
    return other.time - other.last_shot_time < Sight::FLASH_SEEN && distance < seen_within;
}

// The edge of a fire and tall grass hide fighters that are far enough.
bool hidden_by_place(const Fighter& who, const Fighter& other, float distance) {
    const Vec3 there = other.world_position();
    const Mode& mode = Mode::current();
    if (distance > Sight::FIRE_SEE_DIST && mode.storm() &&
        mode.is_in_zone(who.world_position()) != mode.is_in_zone(there))
        return true;
    const float seen_within = other.is_prone ? 7.0f : other.is_crouching ? 22.0f : kInfinity;
    return distance > seen_within && BuiltMap::in_tall_grass(there) && !shows_by_flash(other, distance);
}

// One fence or net may be looked through, two not.
bool reaches(const Fighter& who, const Placed& what, Vec3 at, BodyLayers stops_sight) {
    const Vec3 eye = who.eye_point();
    const Body* left_out[] = {&who, nullptr};
    Hit hit = Combat::meet(eye, at, {.mask = stops_sight, .without = left_out});
    if (hit && hit.body->see_through) {
        left_out[1] = hit.body;
        hit = Combat::meet(eye, at, {.mask = stops_sight, .without = left_out});
    }
    if (!hit) return true;  // the body of a fighter who rides, lies or leans aside stops no glance
    const Placed& owner = Combat::owner_of(*hit.body);
    if (&owner == &what) return true;
    const auto* car = dynamic_cast<const VehicleBody*>(&owner);
    return car && car->driver.get() == &what;
}

}  // namespace

bool Sight::sees(const Fighter& who, const Fighter& other) {
    return sees_at(who, other, *other.get_aim_point()) || sees_at(who, other, other.eye_point());
}

bool Sight::sees_at(const Fighter& who, const Placed& what, Vec3 at) {
    const float distance = glm::distance(who.world_position(), what.world_position());
    const auto* fighter = dynamic_cast<const Fighter*>(&what);
    if (fighter && hidden_by_place(who, *fighter, distance)) return false;
    if (distance > SMOKE_SEE_DIST && Grenade::smoke_blocks(who.eye_point(), at)) return false;
    const BodyLayers leaves = fighter && shows_by_flash(*fighter, distance) ? 0 : collision::cover;
    return reaches(who, what, at, collision::world | collision::doors | leaves);
}

}  // namespace game
