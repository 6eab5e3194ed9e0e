#pragma once
#include "game/shared/fighter.h"

namespace game {

// Where a driver gets out: beside the door, else where there is room to stand; on the roof if there is none.
Vec3 exit_spot(const VehicleBody& car, const Fighter& who);

}  // namespace game
