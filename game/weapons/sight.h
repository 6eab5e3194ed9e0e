#pragma once
// What can be seen, and what hides: walls, closed doors, leaves, smoke, tall grass and the edge of a fire. Bots look at
// others this way, and whatever helps a player to aim finds nobody whom the player cannot see.
#include "game/shared/fighter.h"

namespace game {

struct Sight {
    static constexpr float HEAR_DISTANCE = 45.0f;  // [m] at which bots notice a shot
    static constexpr float SILENCED = 0.25f;       // share of the distances at which such a shot is noticed
    static constexpr float FLASH_SEEN = 1;  // [s] for which a shot shows its place among leaves and grass
    static constexpr float SMOKE_SEE_DIST = 2.0f;  // [m] nearer, smoke hides nobody
    static constexpr float FIRE_SEE_DIST = 12.0f;  // [m] farther, the edge of the fire hides fighters

    static bool sees(const Fighter& who, const Fighter& other);  // its chest, or its eyes over low cover
    // The same for that point of a fighter, a vehicle or whatever else can be shot at.
    static bool sees_at(const Fighter& who, const Placed& what, Vec3 at);
};

}  // namespace game
